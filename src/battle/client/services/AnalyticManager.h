#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/prefs/PlayerSettings.h"
#include "core/values/UniqueId.h"
#include "engine/base/Clock.h"
#include "engine/services/Analytics.h"
#include "meta/api/LoginApi.h"
#include "meta/guidance/TutorialStage.h"
#include "meta/state/ShelterTabId.h"

namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAbstractHttpRequest;
}  // namespace meta
namespace net {
class AccountManager;
}

namespace battle {

class AppsFlyerManager;
class IFacebookManager;
class PerformanceManager;
struct BattleResults;

// Sends events about the player to the analytics services, with a function for each event. Times are in seconds. The
// social network and the service for installations get to know some of them, too.
class AnalyticManager {
 public:
  using FrameRateMode = core::GraphicsQualitySettings::FrameRateMode;

  // All services have to outlive the manager.
  AnalyticManager(engine::IAnalytics& analytics, core::EventManager& eventManager,
                  const net::AccountManager& accountManager, IFacebookManager& facebookManager,
                  AppsFlyerManager& appsFlyerManager);
  ~AnalyticManager();

  void RepositoriesLoadingStarted();
  void RepositoriesLoadingFinished(double loadingTime);
  void TermsAndPolicyAccepted();
  void LoginStarted();
  // Later events contain the account's id.
  void LoginCompleted(double loginTime, meta::LoginStatus loginStatus, const core::UniqueId& accountId);
  void SceneLoadingStarted(std::string_view sceneName);
  void SceneLoaded(std::string_view sceneName, double loadingDuration);
  // The player sees the own character for the first time in this scene.
  void PlayerAppearOnScreen(std::string_view sceneName, double loadingDuration);
  // The player's character has its clothes and weapons.
  void PlayerLoadingEquipmentInSession(double loadingDuration);

  // The change from one scene to another; it is finished when the player sees the new scene.
  void StartTransition(std::string fromScene, std::string toScene);
  void FinishTransition(std::string_view toScene);

  // Events about raids. Session numbers begin at 1.
  void SessionStarted(std::string_view sceneName, int64_t sessionNumber, std::string_view sessionId);
  void SessionFinished(std::string_view sceneName, const BattleResults& battleResults, int64_t sessionNumber,
                       std::string_view sessionId);
  // How the raid has run since the last sample. `sampleTime` is a time of the raid.
  void SessionInProgressStatistics(int32_t sampleTime, std::string_view sceneName, FrameRateMode frameRateMode,
                                   const PerformanceManager& performanceManager, int64_t sessionNumber,
                                   std::string_view sessionId);
  void SessionDisconnect(std::string_view sceneName, FrameRateMode frameRateMode,
                         const PerformanceManager& performanceManager, int64_t sessionNumber,
                         std::string_view sessionId);

  // --- What the player opens

  // The player wanted to enter a tab of the shelter.
  void LogUiAccess(meta::ShelterTabId tabId, bool locked, std::string_view sceneName);
  void OpenSettings(std::string_view sceneName);
  // The quests, in a raid or at home. `source` tells what the player has used: "tab_select", for example.
  void OpenMissions(std::string_view source, std::string_view sceneName);
  // The player has clicked a map on the global map; the map may be closed.
  void DeployLocationClicked(std::string_view mapName, bool isAvailable);
  // The tutorial, which isn't counted as a session.
  void TutorialLoadingStarted();
  void TutorialStarted(std::string_view sceneName);
  void TutorialStageCompleted(meta::TutorialStage tutorialStage);
  void TutorialFinished(std::string_view sceneName);

  void QuestCompleted(std::string_view questAlias, const core::UniqueId& questId);
  void QuestStageCompleted(std::string_view quest, std::string_view questStage);
  // The player has tapped the picture of an objective.
  void QuestIconClicked(std::string_view questAlias, const core::UniqueId& questId, std::string_view sceneName);
  // The player has watched an advertisement as payment for something on that tab.
  void RewardedAdWatched(meta::ShelterTabId shelterTabId);

  // Products that are paid outside the game. The price is a decimal number: "4.99".
  void InAppPurchaseClicked(const std::string& sku);
  void InAppPurchased(const std::string& sku, const std::string& price, const std::string& currencyCode, int quantity);
  void RewardedAdWatched(const std::string& sku);
  void ObtainedForFree(const std::string& sku);

 private:
  // The session's number, and the account's level, experience and credits.
  engine::AnalyticsParameters AccountParameters() const;
  static void AddPerformance(engine::AnalyticsParameters& parameters, FrameRateMode frameRateMode,
                             const PerformanceManager& performanceManager);
  void SendWithAccount(std::string_view eventName, std::pair<std::string, std::string> parameter);
  // Null until the account is initialized.
  const meta::Account* GetAccount() const;
  int64_t SessionNumber() const;
  int64_t AccountLevel() const;
  int64_t Credits() const;
  void RequestFailed(const meta::IAbstractHttpRequest* request);

  struct SceneTransition {
    std::string FromScene;
    std::string ToScene;
    engine::Stopwatch Stopwatch;
    std::optional<double> Duration;  // once it is finished
  };

  engine::IAnalytics& _analytics;
  core::EventManager& _eventManager;
  const net::AccountManager& _accountManager;
  IFacebookManager& _facebookManager;
  AppsFlyerManager& _appsFlyerManager;
  SceneTransition _sceneTransition;
  bool _accountInitialized = false;
};

}  // namespace battle
