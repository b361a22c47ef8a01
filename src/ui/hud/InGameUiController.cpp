/*
 * Runs the in-game screen for one player, linking the HUD, the character tabs, the menu, the
 * notifications and the end-of-game views. InjectFrom sets up services and subscriptions,
 * InitializeFrom ties the screen to a character, OnPlayerDespawned unties it, and Shutdown ends
 * the whole. _dataProvider is set while there is a character, and _finished marks a session that
 * is over. Updates and input do nothing unless IsRunning, and SetVisibleInGameHud combines the
 * wish to show the HUD with the flags for notifications and countdown.
 */
#include "ui/hud/InGameUiController.h"

#include "battle/raid/hud/CharacterHudDataProvider.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/input/InputActions.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/world/InteractionData.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/quests/QuestFactory.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/guidance/WaypointDirectionHintsController.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/ConnectionIssues.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/EndGame.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InGameMenuController.h"
#include "ui/hud/StatusEffects.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

void InGameUiController::Describe(engine::TypeBuilder<InGameUiController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &InGameUiController::_view);
  t.Field("_inGameHudController", &InGameUiController::_inGameHudController);
  t.Field("_customLayoutController", &InGameUiController::_customLayoutController);
  t.Field("_damageOverlayController", &InGameUiController::_damageOverlayController);
  t.Field("_characterStatusEffectController", &InGameUiController::_characterStatusEffectController);
  t.Field("_interactionProgressController", &InGameUiController::_interactionProgressController);
  t.Field("_interactionProgressRoot", &InGameUiController::_interactionProgressRoot);
  t.Field("_sessionCountdown", &InGameUiController::_sessionCountdown);
  t.Field("_endGameEarnedExperienceView", &InGameUiController::_endGameEarnedExperienceView);
  t.Field("_endGameTutorialController", &InGameUiController::_endGameTutorialController);
  t.Field("_menuController", &InGameUiController::_menuController);
  t.Field("_characterTabs", &InGameUiController::_characterTabs);
  t.Field("_menuButton", &InGameUiController::_menuButton);
  t.Field("_connectionLostView", &InGameUiController::_connectionLostView);
  t.Field("_connectionIssuesController", &InGameUiController::_connectionIssuesController);
  t.Field("_hudNotificationsController", &InGameUiController::_hudNotificationsController);
  t.Field("_tutorialHudController", &InGameUiController::_tutorialHudController);
  t.Field("_directionHintsController", &InGameUiController::_directionHintsController);
  t.Field("_touchControls", &InGameUiController::_touchControls);
  t.Field("_questGuidelineUiElements", &InGameUiController::_questGuidelineUiElements);
}

void InGameUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _npcMessageController, _popupNotificationController, _sparseUpdateManager, _cameraManager,
            _wallet, _questGuidelineManager, _alertNotificationManager, _notificationManager, _fingerHintManager,
            _mapSettings, _eventManager);
  // Built here and not in the constructor, because it needs the repository from the scope and the
  // controllers that the template supplies.
  _interactionTracker.emplace(*_inGameHudController, *_interactionProgressController,
                              scope.Get<battle::IInteractionDataRepository>(), [this] { OnInteractionCanceled(); });
  _eventManager->Subscribe<QuestNotificationClickedEvent>(
      [this](const auto& eventArgs) {
        // A notification can be clicked while no character is there, when the tabs have nothing to
        // show.
        if (IsRunning()) _characterTabs->ShowQuest(eventArgs.QuestId);
      },
      this);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  _customLayoutController->Apply(scope.Get<core::GamePreferences>().LayoutSettings);
  _directionHintsController->InitializeFrom(*_uiManager);
  // Hidden until InitializeFrom brings a character.
  SetVisibleInGameHud(false);
  // Both registrations hold until Shutdown removes them.
  _sparseUpdateManager->Add(*this);
  _sparseUpdateManager->Add(*_connectionIssuesController);
}

void InGameUiController::InitializeFrom(battle::BattleSession& battleSession,
                                        const battle::ClientSessionQuestManager& questManager, int32_t playerId,
                                        battle::CharacterHudDataProvider& dataProvider, const std::string& sessionId,
                                        bool isTutorial) {
  // Kept as a pointer, so the provider has to live until OnPlayerDespawned clears it.
  _dataProvider = &dataProvider;
  _wallet->InitializeFrom(battleSession);
  _inGameHudController->InitializeFrom(
      {.DataProvider = dataProvider,
       .NavigationDataProvider = dataProvider,
       .SoundVisualizationDataProvider = dataProvider,
       .NoiseIndicatorDataProvider = dataProvider,
       .Equipment = *battleSession.GetPlayerEquipment(playerId),
       .RepairScheduler =
           *battleSession.GetPlayerRepairScheduler(battleSession.GetLocalConnectionIdHackReplaceWithAccountContext()),
       .OnUiEvent = [this](const InGameUiEventArgs& eventArgs) { UiEvents.Raise(eventArgs); },
       .SessionId = sessionId,
       .IsTutorial = isTutorial});
  // The tabs hide the HUD and bring it back through SetHudVisible, which also looks at the cheat
  // flag; without that, closing a tab would show a HUD that the cheat has switched off.
  _characterTabs->InitializeFrom(
      {.Session = battleSession,
       .PlayerId = playerId,
       .DataProvider = dataProvider,
       .QuestManager = questManager,
       .Tracker = *_interactionTracker,
       .SetHudVisible = [this](bool value) { SetVisibleInGameHud(value && !_inGameHudDisabledByCheats); },
       .FinishAction = [this] { UiEvents.Raise({.Type = InGameUiEventArgs::EventType::ActionFinished}); }});
  _damageOverlayController->InitializeFrom(dataProvider, *_cameraManager);
  _damageOverlayController->SetVisible(false);
  if (isTutorial) _tutorialHudController->InitializeFrom(*_uiManager, *_inGameHudController);
  _characterStatusEffectController->InitializeFrom(dataProvider);
  _menuController->InitializeFrom(*_customLayoutController);
  _interactionProgressController->SetVisible(false);
  SetConnectionLost(false);
  SetVisibleInGameHud(!_inGameHudDisabledByCheats);
  _uiManager->SetFullScreenViewIsVisible(false);
  // Can be null. The finger hints then get an empty list, and the guideline manager isn't
  // initialized with quests at all.
  const meta::QuestInfo* quests = questManager.GetPlayerQuests();
  _fingerHintManager->InitializeFrom(quests ? quests->ActiveQuests : std::vector<meta::QuestPtr>(),
                                     battleSession.GetPlayerItemsProvider(playerId));
  _npcMessageController->InitializeFrom([this] { _fingerHintManager->SkipDelays(); });
  const auto* notifications = _notificationManager->GetNotifications();
  _popupNotificationController->InitializeFrom(notifications ? std::span(notifications->Notifications)
                                                             : std::span<const meta::Notification>());
  // OnPlayerDespawned stops the countdown but keeps _hasCountdown, so a new character gets it back
  // here.
  if (_hasCountdown) _sessionCountdown->StartCountdown();
  // Lets OnSessionFinished do its work again for this character.
  _finished = false;
  if (quests) _questGuidelineManager->InitializeFrom(quests->ActiveQuests);
  // Comes last, because it needs a running session and the quests that the guideline manager has
  // just been given.
  UpdateGuidelines();
}

// Limits the quests to the current map if its name is known; otherwise the filter pointer is null.
// The filter is a member because the notifications controller receives its address, which a local
// variable wouldn't outlive.
void InGameUiController::ShowNotifications(const meta::QuestInfo& quests, std::string_view mapName) {
  const meta::MapSettingsData* map = _mapSettings->TryGetDataByMapName(mapName);
  _questFilter.reset();
  if (map) _questFilter.emplace(map->MapId);
  _hudNotificationsController->SetVisible(true);
  _hudNotificationsController->InitializeFrom(quests, true, _questFilter ? &*_questFilter : nullptr);
  _hasNotifications = true;
}

void InGameUiController::SetVisibleInGameHud(bool value) const {
  _inGameHudController->SetVisible(value);
  _interactionProgressRoot->SetActive(value);
  _characterStatusEffectController->SetVisible(value);
  _menuButton->SetVisible(value);
  // Notifications and countdown need content as well as a visible HUD: with value true but no call
  // of ShowNotifications yet, the notifications stay hidden.
  _hudNotificationsController->SetVisible(value && _hasNotifications);
  _sessionCountdown->SetVisibleProgressBar(value && _hasCountdown);
}

void InGameUiController::StartSessionCountdown() {
  _hasCountdown = true;
  _sessionCountdown->StartCountdown();
  // The countdown may start before there is a character. The bar then stays hidden until
  // InitializeFrom shows the HUD.
  _sessionCountdown->SetVisibleProgressBar(IsRunning());
}

void InGameUiController::ShowLootingView(items::Item& item, bool autoInspect) {
  if (IsRunning()) _characterTabs->ShowLootingView(item, autoInspect);
}

void InGameUiController::ToggleGameHoodCheatVisibility() {
  // Flipped even when nothing is running; InitializeFrom then applies it to the next character.
  _inGameHudDisabledByCheats = !_inGameHudDisabledByCheats;
  if (IsRunning()) SetVisibleInGameHud(!_inGameHudDisabledByCheats);
}

// Points into the HUD controller, which keeps the timer; the caller must not delete it.
battle::IExitTimer* InGameUiController::ExitTimer() {
  return &_inGameHudController->ExitZoneTimerController();
}

void InGameUiController::SetTouchControlsVisible(bool value) const {
  _touchControls->SetActive(value);
}

// --- Updates and input

void InGameUiController::OnUpdate() {
  // IsRunning has to be tested first, as _dataProvider is null without a character. Death ends the
  // session here, before the character despawns.
  if (IsRunning() && _dataProvider->IsDead()) OnSessionFinished();
}

void InGameUiController::SparseTick(float) {
  if (!IsRunning()) return;
  _interactionTracker->Update(*_dataProvider);
  _characterTabs->Update();
}

// Returns true when the interface has taken the input. The layers are asked from front to back:
// message boxes, menu, tabs, a running interaction, the HUD. So one press of Close during an
// interaction cancels it and doesn't open the menu as well; the menu opens when no layer had a use
// for the press.
bool InGameUiController::HandleUserInput(const battle::InputActions& inputActions) {
  if (!IsRunning()) return false;
  // A press of Close doesn't count while the UI manager reports a pressed key button, so that one
  // key doesn't act twice.
  const bool isClosing = inputActions.GameplayUI.Close.TriggeredThisFrame() && !_uiManager->HasPressedKeyButton();
  if (_uiManager->HasModal()) return true;
  if (_menuController->IsVisible()) {
    if (isClosing) _menuController->GoBack();
    return true;
  }
  if (_characterTabs->HandleInput(inputActions)) return true;
  // With the map open, Close belongs to the HUD's own input handling, so it must not cancel an
  // interaction.
  const bool isForMap = _inGameHudController->IsMapOpen();
  if (isClosing && !isForMap && _interactionTracker->TryCancel(*_dataProvider)) return true;
  const bool isBlocking = _inGameHudController->HandleInput(inputActions);
  if (isClosing && !isBlocking) _menuController->SetVisible(true);
  return isBlocking || _menuController->IsVisible();
}

// Runs on refreshed quest elements, on alert changes and for a new character. The old marks are
// cleared before the new ones are set, so that guidelines which no longer apply don't stay behind.
void InGameUiController::UpdateGuidelines() {
  if (!IsRunning()) return;
  QuestGuidelineManager::ClearUiElementsGuidelinesObsolete(_questGuidelineUiElements);
  _questGuidelineManager->UpdateUiElementsGuidelinesObsolete(_questGuidelineUiElements, *this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, false);
}

// The tracker calls this through the callback from InjectFrom. It reports the same ActionFinished
// event as the tabs do, so listeners see a cancelled action as ended.
void InGameUiController::OnInteractionCanceled() {
  UiEvents.Raise({.Type = InGameUiEventArgs::EventType::ActionFinished});
  _inGameHudController->SetCancelDisabled();
}

// --- End of the session

void InGameUiController::OnSessionFinished() {
  // Death, the end-of-game views and Shutdown can each lead here, so the flag is set and tested in
  // one step and the rest runs once per character. _dataProvider stays set, which leaves
  // OnPlayerDespawned its own cleanup.
  if (std::exchange(_finished, true)) return;
  _characterTabs->Shutdown();
  _uiManager->CloseMessageBoxes();
  _uiManager->SetFullScreenViewIsVisible(false);
  SetVisibleInGameHud(false);
  _npcMessageController->Clear();
  _menuController->SetVisible(false);
  _interactionProgressController->SetVisible(false);
  _damageOverlayController->SetVisible(false);
  _directionHintsController->SetVisible(false);
}

// May be called twice. Without result data it shows that the results are being retrieved, and
// _hasResults stays false; a later call with data replaces that view, and further calls are
// ignored.
void InGameUiController::ShowEndGameView(const meta::Account& account, const battle::BattleResults& battleResults) {
  if (_hasResults) return;
  _hasResults = battleResults.ResultDataExists;
  OnSessionFinished();
  SetConnectionLost(false);
  // Has to follow OnSessionFinished, which sets the same flag to false on its first run.
  _uiManager->SetFullScreenViewIsVisible(true);
  _endGameEarnedExperienceView->InitializeFrom(account);
  const auto exit = [this] { ExitFromSession(); };
  if (_hasResults)
    _endGameEarnedExperienceView->DisplayNewExperienceReceived(account, battleResults, exit);
  else
    _endGameEarnedExperienceView->ShowRetrievingInformation(exit);
}

void InGameUiController::ShowTutorialEndGameView() {
  // Keeps a repeated call from adding the continue listener again.
  if (_endGameTutorialController->IsVisible()) return;
  OnSessionFinished();
  _endGameTutorialController->AddOnContinueListener([this] { ExitFromSession(); });
  _endGameTutorialController->SetVisible(true);
}

void InGameUiController::ExitFromSession() {
  _uiManager->SetFullScreenViewIsVisible(false);
  _endGameEarnedExperienceView->SetVisible(false);
  UiEvents.Raise({.Type = InGameUiEventArgs::EventType::ExitFromSession});
}

// Releases what InitializeFrom tied to the character. The pointer is cleared first, so a second
// call returns at once and IsRunning can't lead to the old provider.
void InGameUiController::OnPlayerDespawned(bool isConnected) {
  if (!_dataProvider) return;
  _dataProvider = nullptr;
  SetConnectionLost(!isConnected);
  SetVisibleInGameHud(false);
  _characterTabs->Shutdown();
  _interactionTracker->Reset();
  _inGameHudController->Shutdown();
  _damageOverlayController->Shutdown();
  _characterStatusEffectController->Shutdown();
  _hudNotificationsController->Shutdown();
  _hasNotifications = false;
  _sessionCountdown->StopCountdown();
  _npcMessageController->Shutdown();
}

void InGameUiController::Shutdown() {
  if (!_sparseUpdateManager) return;  // the raid has failed before its services existed
  _sparseUpdateManager->Remove(*this);
  _sparseUpdateManager->Remove(*_connectionIssuesController);
  // The subscribed callbacks hold a bare this, so they have to go before the controller does.
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _sessionCountdown->StopCountdown();  // the countdown may run without a character, too
  OnSessionFinished();
  // Passes true so that a deliberate shutdown doesn't show a lost connection. Without a character
  // the call returns at once.
  OnPlayerDespawned(true);
  _endGameEarnedExperienceView->Shutdown();
  _endGameTutorialController->AddOnContinueListener({});
  // OnPlayerDespawned does this too, but not if there was no character.
  _npcMessageController->Shutdown();
  _popupNotificationController->Shutdown();
}

}  // namespace ui
