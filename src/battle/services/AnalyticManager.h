#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "meta/api/LoginApi.h"

namespace engine {
class IAnalytics;
}

namespace battle {

// Tells the makers what players do. Every event has its own function here. Times are in seconds.
class AnalyticManager {
 public:
  explicit AnalyticManager(engine::IAnalytics& analytics) : _analytics(analytics) {}

  void RepositoriesLoadingStarted();
  void RepositoriesLoadingFinished(double loadingTime);
  // Later events belong to that account.
  void LoginCompleted(double loginTime, meta::LoginStatus loginStatus, const core::UniqueId& accountId);
  void SceneLoadingStarted(std::string_view sceneName);
  void SceneLoaded(std::string_view sceneName, double loadingDuration);

 private:
  engine::IAnalytics& _analytics;
};

}  // namespace battle
