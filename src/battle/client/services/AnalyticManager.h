#pragma once

#include <string>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/Clock.h"
#include "engine/services/Analytics.h"
#include "meta/api/LoginApi.h"
#include "meta/guidance/TutorialStage.h"
#include "meta/shelter/ShelterTabId.h"

namespace net {
class AccountManager;
}

namespace battle {

class AppsFlyerManager;
class IFacebookManager;
struct BattleResults;

// Tells the makers what players do. Every event has its own function here. Times are in seconds.
class AnalyticManager {
 public:
  // All of them outlive it.
  AnalyticManager(engine::IAnalytics& analytics, const net::AccountManager& accountManager,
                  IFacebookManager& facebookManager, AppsFlyerManager& appsFlyerManager)
      : _analytics(analytics),
        _accountManager(accountManager),
        _facebookManager(facebookManager),
        _appsFlyerManager(appsFlyerManager) {}

  void RepositoriesLoadingStarted();
  void RepositoriesLoadingFinished(double loadingTime);
  void TermsAndPolicyAccepted();
  void LoginStarted();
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

  // A map on the global map was tapped, open or not.
  void DeployLocationClicked(std::string_view mapName, bool isAvailable);
  // The first raid is the tutorial instead, which isn't one of those.
  void TutorialLoadingStarted();
  void TutorialStarted(std::string_view sceneName);
  void TutorialStageCompleted(meta::TutorialStage tutorialStage);
  void TutorialFinished(std::string_view sceneName);

  void QuestCompleted(std::string_view questAlias, const core::UniqueId& questId);
  void QuestStageCompleted(std::string_view quest, std::string_view questStage);
  // The picture of an objective was tapped.
  void QuestIconClicked(std::string_view questAlias, const core::UniqueId& questId, std::string_view sceneName);
  // To pay for something on that tab.
  void RewardedAdWatched(meta::ShelterTabId shelterTabId);

  // Products that are paid outside the game. The price is a decimal number: "4.99".
  void InAppPurchaseClicked(const std::string& sku);
  void InAppPurchased(const std::string& sku, const std::string& price, const std::string& currencyCode, int quantity);
  void RewardedAdWatched(const std::string& sku);
  void ObtainedForFree(const std::string& sku);

 private:
  // The session's number, the account's level, its experience and its credits.
  engine::AnalyticsParameters AccountParameters() const;
  void SendWithAccount(std::string_view eventName, std::pair<std::string, std::string> parameter);
  int64_t AccountLevel() const;
  int64_t Credits() const;

  struct SceneTransition {
    std::string FromScene;
    std::string ToScene;
    engine::Stopwatch Stopwatch;
  };

  engine::IAnalytics& _analytics;
  const net::AccountManager& _accountManager;
  IFacebookManager& _facebookManager;
  AppsFlyerManager& _appsFlyerManager;
  SceneTransition _sceneTransition;
};

}  // namespace battle
