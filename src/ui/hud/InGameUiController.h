#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/rules/modes/GameModeManager.h"
#include "core/time/SparseUpdateManager.h"
#include "engine/base/Event.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/availability/OnMapQuestFilter.h"
#include "ui/controllers/AbstractController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/hud/InGameUiEvents.h"
#include "ui/hud/InteractionTracker.h"

namespace battle {
class BattleSession;
class CharacterHudDataProvider;
struct BattleResults;
class ClientSessionQuestManager;
class ICameraManager;
class InputActions;
class SessionWallet;
}  // namespace battle
namespace core {
class EventManager;
}
namespace meta {
class Account;
class IAlertNotificationManager;
class IClientNotificationManager;
struct QuestInfo;
}  // namespace meta

namespace ui {

class CharacterStatusEffectController;
class CharacterTabsController;
class ConnectionIssuesController;
class CoreTutorialHudController;
class CustomLayoutController;
class DamageOverlayController;
class EndGameEarnedExperienceController;
class EndGameTutorialController;
class ExitTimerController;
class FingerHintManager;
class HudNotificationsController;
class InGameMenuController;
class NpcMessageController;
class PopupNotificationController;
class SessionTimerController;
class UiManager;
class WaypointDirectionHintsController;

// The root of a raid's screens, which lie below its object. The client's state of a raid tells it about the player's
// character, asks it each frame for whom the keys are, and hears through UiEvents what the player wants.
class InGameUiController final : public GenericController<BaseView>,
                                 public battle::IInGameUiController,
                                 private core::ISparseTickable {
 public:
  ENGINE_TYPE(InGameUiController)

  void InjectFrom(engine::Scope& scope) override;

  // Call it when the player's character has appeared, also anew. The arguments have to be valid until OnPlayerDespawned
  // or Shutdown.
  void InitializeFrom(battle::BattleSession& battleSession, const battle::ClientSessionQuestManager& questManager,
                      int32_t playerId, battle::CharacterHudDataProvider& dataProvider, const std::string& sessionId,
                      bool isTutorial);
  // Tells the player from now on about the quests that belong to the map.
  void ShowNotifications(const meta::QuestInfo& quests, std::string_view mapName);
  void OnPlayerDespawned(bool isConnected);
  void Shutdown();

  // Call it once a frame. Returns whether a screen uses the keys, so that they must not steer the character.
  bool HandleUserInput(const battle::InputActions& inputActions);
  // Shows the joystick and the area for looking around, on devices that have them.
  void SetTouchControlsVisible(bool value) const;

  void StartSessionCountdown() override;
  void ShowLootingView(items::Item& item, bool autoInspect) override;
  void ToggleGameHoodCheatVisibility() override;
  battle::IExitTimer* ExitTimer() override;
  void SetConnectionLost(bool connectionLost) const { _connectionLostView->SetVisible(connectionLost); }
  // Hides everything that belongs to a living character. Further calls do nothing until the next one appears.
  void OnSessionFinished();
  // Shows the results of the raid. Call it first without the result data, and again when the data has arrived. The
  // account has to be valid until Shutdown.
  void ShowEndGameView(const meta::Account& account, const battle::BattleResults& battleResults);
  void ShowTutorialEndGameView();

  engine::Event<const InGameUiEventArgs&> UiEvents;

  CoreTutorialHudController& TutorialHudController() const { return *_tutorialHudController; }
  WaypointDirectionHintsController& WaypointsHintsController() const { return *_directionHintsController; }

  void OnUpdate() override;

 private:
  int32_t GetUpdateFrequencyPerSecond() const override { return 10; }
  void SparseTick(float deltaTime) override;
  bool IsRunning() const { return _dataProvider && !_finished; }
  void SetVisibleInGameHud(bool value) const;
  // Marks what quests want the player to use.
  void UpdateGuidelines();
  void OnInteractionCanceled();
  void ExitFromSession();

  engine::Ref<InGameHudController> _inGameHudController;
  engine::Ref<CustomLayoutController> _customLayoutController;
  engine::Ref<DamageOverlayController> _damageOverlayController;
  engine::Ref<CharacterStatusEffectController> _characterStatusEffectController;
  engine::Ref<InteractionProgressController> _interactionProgressController;
  engine::Ref<engine::SceneObject> _interactionProgressRoot;  // hides the progress together with the HUD
  engine::Ref<SessionTimerController> _sessionCountdown;
  engine::Ref<EndGameEarnedExperienceController> _endGameEarnedExperienceView;
  engine::Ref<EndGameTutorialController> _endGameTutorialController;
  engine::Ref<InGameMenuController> _menuController;
  engine::Ref<CharacterTabsController> _characterTabs;
  engine::Ref<BaseView> _menuButton;
  engine::Ref<BaseView> _connectionLostView;
  engine::Ref<ConnectionIssuesController> _connectionIssuesController;
  engine::Ref<CoreTutorialHudController> _tutorialHudController;
  engine::Ref<WaypointDirectionHintsController> _directionHintsController;
  engine::Ref<engine::SceneObject> _touchControls;
  engine::Ref<HudNotificationsController> _hudNotificationsController;
  std::vector<QuestUiElementGuideline> _questGuidelineUiElements;  // elements without a number of their own

  UiManager* _uiManager = nullptr;
  NpcMessageController* _npcMessageController = nullptr;
  PopupNotificationController* _popupNotificationController = nullptr;
  core::SparseUpdateManager* _sparseUpdateManager = nullptr;
  const battle::ICameraManager* _cameraManager = nullptr;
  battle::SessionWallet* _wallet = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  const meta::IClientNotificationManager* _notificationManager = nullptr;
  FingerHintManager* _fingerHintManager = nullptr;
  const meta::IMapSettingsDataRepository* _mapSettings = nullptr;
  core::EventManager* _eventManager = nullptr;
  std::optional<meta::OnMapQuestFilter> _questFilter;     // absent for maps without settings
  std::optional<InteractionTracker> _interactionTracker;  // exists from InjectFrom on

  battle::CharacterHudDataProvider* _dataProvider = nullptr;  // null without a character
  bool _inGameHudDisabledByCheats = false;
  bool _hasCountdown = false;
  bool _hasNotifications = false;
  bool _finished = false;
  bool _hasResults = false;  // the results are complete
};

}  // namespace ui
