#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/services/Analytics.h"
#include "meta/api/LoginApi.h"
#include "meta/shelter/ShelterTabId.h"

namespace net {
class AccountManager;
}

namespace battle {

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

  void QuestCompleted(std::string_view questAlias, const core::UniqueId& questId);
  void QuestStageCompleted(std::string_view quest, std::string_view questStage);
  // To pay for something on that tab.
  void RewardedAdWatched(meta::ShelterTabId shelterTabId);

 private:
  int64_t AccountLevel() const;
  int64_t Credits() const;

  engine::IAnalytics& _analytics;
  const net::AccountManager& _accountManager;
};

}  // namespace battle
