#pragma once

#include <string>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/Clock.h"
#include "engine/services/Analytics.h"
#include "meta/api/LoginApi.h"
#include "meta/shelter/ShelterTabId.h"

namespace net {
class AccountManager;
}

namespace battle {

struct BattleResults;

// Tells the makers what players do. Every event has its own function here. Times are in seconds.
class AnalyticManager {
 public:
  AnalyticManager(engine::IAnalytics& analytics, const net::AccountManager& accountManager)
      : _analytics(analytics), _accountManager(accountManager) {}

  void RepositoriesLoadingStarted();
  void RepositoriesLoadingFinished(double loadingTime);
  // Later events belong to that account.
  void LoginCompleted(double loginTime, meta::LoginStatus loginStatus, const core::UniqueId& accountId);
  void SceneLoadingStarted(std::string_view sceneName);
  void SceneLoaded(std::string_view sceneName, double loadingDuration);

  // The way from one scene to another one, until the player sees himself there.
  void StartTransition(std::string fromScene, std::string toScene);
  void FinishTransition(std::string_view toScene);

  // Raids. The first one is number 1.
  void SessionStarted(std::string_view sceneName, int64_t sessionNumber, std::string_view sessionId);
  void SessionFinished(std::string_view sceneName, const BattleResults& battleResults, int64_t sessionNumber,
                       std::string_view sessionId);
  void SessionDisconnect(std::string_view sceneName, int64_t sessionNumber, std::string_view sessionId);

  void QuestCompleted(std::string_view questAlias, const core::UniqueId& questId);
  void QuestStageCompleted(std::string_view quest, std::string_view questStage);
  // To pay for something on that tab.
  void RewardedAdWatched(meta::ShelterTabId shelterTabId);

 private:
  int64_t AccountLevel() const;
  int64_t Credits() const;

  struct SceneTransition {
    std::string FromScene;
    std::string ToScene;
    engine::Stopwatch Stopwatch;
  };

  engine::IAnalytics& _analytics;
  const net::AccountManager& _accountManager;
  SceneTransition _sceneTransition;
};

}  // namespace battle
