/*
 * Passes moments of start-up, login and scene loading straight on to the analytics service, each
 * as a named event with its values.
 */
#include "battle/services/AnalyticManager.h"

#include "engine/services/Analytics.h"
#include "engine/types/EnumInfo.h"

namespace battle {

void AnalyticManager::RepositoriesLoadingStarted() {
  _analytics.Event("repositories_loading_started");
}

void AnalyticManager::RepositoriesLoadingFinished(double loadingTime) {
  _analytics.Event("repositories_loading_finished", {{"duration", loadingTime}});
}

void AnalyticManager::LoginCompleted(double loginTime, meta::LoginStatus loginStatus, const core::UniqueId& accountId) {
  _analytics.Event("login_completed", {{"login_duration", loginTime}, {"login_status", engine::EnumText(loginStatus)}});
  // The user id is set after the event, so login_completed itself is reported before it. With an
  // empty account id the user id isn't touched.
  if (!accountId.IsEmpty()) _analytics.SetUserId(accountId.ToString());
}

void AnalyticManager::SceneLoadingStarted(std::string_view sceneName) {
  _analytics.Event("scene_loading_started", {{"scene_name", std::string(sceneName)}});
}

void AnalyticManager::SceneLoaded(std::string_view sceneName, double loadingDuration) {
  _analytics.Event("scene_loaded", {{"scene_name", std::string(sceneName)}, {"loading_duration", loadingDuration}});
}

}  // namespace battle
