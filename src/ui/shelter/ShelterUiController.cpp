/*
 * Runs the user interface of the shelter: the HUD, the full screens, the global map and the fades
 * between them. Initialize sets up the parts and subscribes to the events that drive most of the
 * changes, OnUpdate keeps the HUD in step with what the player looks at, and Shutdown undoes the
 * subscriptions. Full screens are opened through ShelterScreenRequests. Changes with a fade go
 * through Transit, which runs one at a time and drops requests made meanwhile. If the global map
 * is requested while a screen is open, _opensGlobalMapOnExit keeps the request until that screen
 * is left.
 */
#include "ui/shelter/ShelterUiController.h"

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/input/TouchControls.h"
#include "battle/stage/effects/LightingManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/input/Devices.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/UiTweens.h"
#include "meta/account/Account.h"
#include "meta/events/TrustedEvents.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/state/ShopComponent.h"
#include "net/account/AccountManager.h"
#include "ui/SharedControllers.h"
#include "ui/construction/ModuleBuildHubController.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/TransitionController.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/market/MarketManager.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/quests/QuestTimerController.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterScreenRequests.h"
#include "ui/shops/ShoppingController.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using meta::ShelterTabId;

static const engine::Logger kLog = engine::Logger::Get("ShelterUiController");

void ShelterUiController::Describe(engine::TypeBuilder<ShelterUiController>& t) {
  using Self = ShelterUiController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_shelterHudController", &Self::_shelterHudController);
  t.Field("_modulesUiController", &Self::_modulesUiController);
  t.Field("_sharedControllers", &Self::_sharedControllers);
  t.Field("_globalMapFakeController", &Self::_globalMapFakeController);
  t.Field("_transitionController", &Self::_transitionController);
  t.Field("_questTimerController", &Self::_questTimerController);
  t.Field("_newsController", &Self::_newsController);
  t.Field("_closeButtonController", &Self::_closeButtonController);
  t.Field("_merchantButton", &Self::_merchantButton);
  t.Field("_market", &Self::_market);
  t.Field("_joystickController", &Self::_joystickController);
  t.Field("_shelterGlobalMapTabId", &Self::_shelterGlobalMapTabId);
  t.Field("_shelterGlobalMapWindowId", &Self::_shelterGlobalMapWindowId);
  t.Field("_fadeDuration", &Self::_fadeDuration);
  t.Field("_imagesToFadeOut", &Self::_imagesToFadeOut);
  t.Field("_imagesToFadeAlphaRange", &Self::_imagesToFadeAlphaRange);
}

// Defined in this file, where ShelterScreenRequests is a complete type: deleting the object that
// _screenRequests owns needs its full definition.
ShelterUiController::ShelterUiController() = default;
ShelterUiController::~ShelterUiController() = default;

void ShelterUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _eventManager, _inputManager, _accountManager, _lightingManager, _alertNotificationManager,
            _npcMessageController, _questGuidelineManager, _fingerHintManager, _questManager, _lobbyShopManager,
            _shelterBlockDataRepository, _analyticManager, _sceneManager);
}

SharedControllers& ShelterUiController::SharedControllers() const {
  return *_sharedControllers;
}

ModulesUiController& ShelterUiController::ModulesUiController() const {
  return *_modulesUiController;
}

ShelterHudController& ShelterUiController::ShelterHudController() const {
  return *_shelterHudController;
}

// Until this is called there is no map: OnGlobalMapOpened ignores its event, and
// IsGlobalMapVisible returns false.
void ShelterUiController::SetGlobalMapManager(GlobalMapFakeManager& globalMapFakeManager) {
  _globalMapFakeManager = &globalMapFakeManager;
  globalMapFakeManager.SetExternalUiController(*_globalMapFakeController);
}

// Needs InjectFrom first, as it uses the injected managers throughout. The account is handed on to
// the HUD, which requires it to stay valid until Shutdown.
void ShelterUiController::Initialize(const meta::Account& account,
                                     const items::ItemsOperationContext::IDataProvider& dataProvider) {
  _questGuidelineManager->InitializeFrom(_questManager->GetQuestInfo());
  ModulesUiController().InitializeFrom(dataProvider);
  ShelterHudController().Initialize(account);
  ShelterHudController().SetVisible(true);
  _globalMapFakeController->SetHealthDataProvider(dataProvider);
  _fingerHintManager->InitializeFrom(_questManager->GetQuestInfo(), account.GetItemsProvider());
  _npcMessageController->InitializeFrom([this] { _fingerHintManager->SkipDelays(); });
  _questTimerController->InitializeFrom(_questManager->GetQuestInfo());
  _newsController->InitializeFrom(_questManager->GetQuestInfo(), false, nullptr);
  if (_joystickController) _joystickController->SetOverloadSwitchControllerActive(false);  // no sprinting at home
  if (_market && MarketManager::Disabled()) _market->SetVisible(false);
  // Comes after the setup of the controllers, because the event callbacks use them, and
  // UpdateMerchantButton is even called right away.
  SubscribeToEvents();
  ShowMovementHint();
}

void ShelterUiController::SubscribeToEvents() {
  core::EventManager& events = *_eventManager;
  events.Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>(
      [](const auto& eventArgs) { engine::OpenAddress(eventArgs.Url); }, this);
  // This object subscribes to the same event manager, but under its own key. The callback looks up
  // the scene's name at each report, so it names the scene in which the player tried to enter.
  _screenRequests = std::make_unique<ShelterScreenRequests>(
      ModulesUiController(), ShelterHudController(), events, *_shelterBlockDataRepository,
      [this](meta::ShelterTabId tabId, bool isLocked) {
        _analyticManager->LogUiAccess(tabId, isLocked, _sceneManager->CurrentSceneName());
      });
  events.Subscribe<ExitShelterModuleEventArgs>(
      [this](const auto&) {
        // Like ShelterScreenRequests::Open, derives the panel from the tab bar instead of assuming
        // that the bar is gone.
        ShelterHudController().SetShelterPanelVisible(!ModulesUiController().IsTabBarVisible());
        ShelterHudController().DropInteractionPanelCache();
        // Clears the flag while reading it, so that one request opens the map once and not again
        // at the next exit.
        if (std::exchange(_opensGlobalMapOnExit, false)) OpenGlobalMap();
      },
      this);
  // The id of the block in view stays the same when its module changes. Without dropping the
  // cache, OnUpdate would see no difference and leave the old description in the panel.
  events.Subscribe<meta::ShelterModuleChangedEventArgs>(
      [this](const auto&) { ShelterHudController().DropInteractionPanelCache(); }, this);
  events.Subscribe<UpgradeButtonClickedEventArgs>([this](const auto& eventArgs) { OpenUpgrade(eventArgs); }, this);
  events.Subscribe<meta::OpenUiWindowEventArgs>([this](const auto& eventArgs) { OpenWindow(eventArgs.WindowId); },
                                                this);
  events.Subscribe<meta::MoveItemsToInventoryAfterSessionEventArgs>(
      [this](const auto&) { ShowMoveItemsToInventoryAfterSession(true); }, this);
  events.Subscribe<meta::UiWindowInteractEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
  events.Subscribe<meta::ShopsUpdatedEventArgs>([this](const auto&) { UpdateMerchantButton(); }, this);
  if (const ButtonController* merchant = _merchantButton.Get())
    merchant->OnClick().Add(this, [this] { OpenActiveMerchant(); });
  // The event reports only later updates of the shops, so the button gets its first state here.
  UpdateMerchantButton();
  events.Subscribe<GlobalMapOpenedEventArgs>([this](const auto&) { OnGlobalMapOpened(); }, this);
  events.Subscribe<GlobalMapClosedEventArgs>([this](const auto&) { SetGlobalMapVisible(false); }, this);
}

void ShelterUiController::Shutdown() {
  // The event manager comes from InjectFrom. Without it, the calls below would have nothing to
  // work on.
  if (!_eventManager) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _npcMessageController->Shutdown();
  _questTimerController->Shutdown();
  _newsController->Shutdown();
  _imageFadeOutTween.Kill();
  _movements.clear();
  // Its destructor removes its own subscriptions, which UnsubscribeByKey(this) below doesn't
  // cover. It goes before the HUD and the modules are shut down, since it holds references to
  // both.
  _screenRequests.reset();
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  ShelterHudController().Shutdown();
  ModulesUiController().Shutdown();
  SharedControllers().Shutdown();
  // The global map has put out the lights of the scene, which stays when home is loaded anew.
  if (auto* lighting = _lightingManager->GetLightingRoot()) lighting->Object().SetActive(true);
}

// --- Full screens

void ShelterUiController::EnterShelterModuleWithFade(ShelterTabId shelterTabId,
                                                     std::function<void()> enterModuleCallback) {
  // If another transition is visible, Transit drops this request: the screen doesn't open, and the
  // callback is never called.
  Transit(1,
          [this, shelterTabId, enterModuleCallback = std::move(enterModuleCallback)] {
            EnterShelterModuleWithoutFade(shelterTabId, enterModuleCallback);
          },
          {});
}

void ShelterUiController::EnterShelterModuleWithoutFade(ShelterTabId shelterTabId,
                                                        const std::function<void()>& enterModuleCallback) {
  // Open skips the checks for guidelines and for the search of a raid. _screenRequests exists only
  // between SubscribeToEvents and Shutdown, so call this method only then.
  _screenRequests->Open({.TabName = shelterTabId});
  if (enterModuleCallback) enterModuleCallback();
}

// Opens the building screen with the module selected. Closing it leads back to the module's own screen.
void ShelterUiController::OpenUpgrade(const UpgradeButtonClickedEventArgs& request) {
  // Captures a copy of the request, because the callback runs during the fade, when the event's
  // arguments may be gone.
  EnterShelterModuleWithFade(ShelterTabId::Build, [this, request] {
    auto* buildHub = ModulesUiController().TryGetController<ModuleBuildHubController>();
    // Without the controller the building screen stays open, with no module selected and its usual
    // way of closing.
    if (!buildHub) return;
    buildHub->SetModuleSelected(request.ModuleFoundationId);
    buildHub->OverrideCloseCallback([this, tab = request.CalledFromTab] { EnterShelterModuleWithFade(tab, {}); });
  });
}

void ShelterUiController::SetSearchingRaid(bool value) {
  // The value isn't remembered here: without _screenRequests it is lost, and a new object starts
  // with false.
  if (_screenRequests) _screenRequests->SetSearchingRaid(value);
}

void ShelterUiController::ShowMoveItemsToInventoryAfterSession(bool withFade) {
  std::optional<net::AccountManager::DeclinedEvent> declined;
  // There are three outcomes: the screen opens if the move is enabled; otherwise the reason is
  // published if there is one, or nothing happens.
  if (!_accountManager->IsMoveItemsToInventoryAfterSessionEnabled(declined)) {
    if (declined) _eventManager->Publish(std::move(*declined));
  } else if (withFade) {
    EnterShelterModuleWithFade(ShelterTabId::MoveItemsToStorage, {});
  } else {
    EnterShelterModuleWithoutFade(ShelterTabId::MoveItemsToStorage, {});
  }
}

void ShelterUiController::OpenWindow(int32_t windowId) {
  if (windowId == _shelterGlobalMapWindowId) {
    // The event goes out before the screen is closed. While the tab bar is visible,
    // OnGlobalMapOpened only notes the request, and the handler of ExitShelterModuleEventArgs
    // opens the map later.
    if (_globalMapFakeManager && !IsGlobalMapVisible()) _eventManager->Publish(GlobalMapOpenedEventArgs());
    ModulesUiController().CloseShelterModule();
  } else if (IsGlobalMapVisible()) {
    // The tab has to wait until the map has faded out. If the map can't be hidden now, or another
    // transition is visible, the callback isn't called and the tab stays closed.
    SetGlobalMapVisible(false, [this, windowId] { OpenShelterTab(windowId); });
  } else {
    OpenShelterTab(windowId);
  }
}

void ShelterUiController::OpenShelterTab(int32_t windowId) const {
  const ShelterTabId tab = ModulesUiController().GetShelterTabIdByWindowId(windowId);
  // A window id without a tab closes the current screen instead of opening one.
  if (tab == ShelterTabId::NullTab) return ModulesUiController().CloseShelterModule();
  _screenRequests->Open({.TabName = tab});
}

// --- The merchant who stands in the shelter

void ShelterUiController::UpdateMerchantButton() {
  ButtonController* button = _merchantButton.Get();
  if (!button) return;
  // Kept in a field because OpenActiveMerchant needs the id at the click. The lookup below gives
  // null if there is no such shop.
  _activeMerchantShopId = _lobbyShopManager->GetShopIdWithActiveMerchant();
  const meta::ShopComponent* shop = _lobbyShopManager->TryGetShopDetailsWithoutUpdate(_activeMerchantShopId);
  // The button needs both a merchant's shop and a shop tab to lead to. Name and picture below are
  // set whenever there is a shop, even if the button is hidden.
  button->Object().SetActive(shop && ModulesUiController().HasTab(ShelterTabId::Shop));
  if (!shop) return;
  button->SetName(core::LocalizationUtils::CreateLocalizedString(shop->Npc->LocalizedName));
  button->SetSprite(shop->Npc->AvatarName, shop->Npc->AtlasName);
}

void ShelterUiController::OpenActiveMerchant() const {
  // The shop is set before the event is published, so that the screen finds it when it opens.
  if (auto* shopping = ModulesUiController().TryGetController<ShoppingController>())
    shopping->SetCurrentShopForOpen(_activeMerchantShopId);
  // Uses the event instead of calling Open, so that ShelterScreenRequests checks whether the
  // player may enter and reports the attempt.
  _eventManager->Publish(EnterShelterModuleEventArgs({.TabName = ShelterTabId::Shop}));
}

// --- The global map

bool ShelterUiController::IsGlobalMapVisible() const {
  return _globalMapFakeManager && _globalMapFakeManager->IsVisible();
}

void ShelterUiController::OnGlobalMapOpened() {
  if (!_globalMapFakeManager) return;
  if (ModulesUiController().IsTabBarVisible()) {
    // The map doesn't open over a full screen. The request waits for ExitShelterModuleEventArgs.
    _opensGlobalMapOnExit = true;
  } else {
    OpenGlobalMap();
  }
}

// Expects a map manager, which OnGlobalMapOpened checks before it calls this or sets the flag. The
// map appears in the continuation, once its initialization is over.
void ShelterUiController::OpenGlobalMap() {
  const engine::Task<>& initialization = _globalMapFakeManager->InitializationTask();
  if (!initialization.IsFinished()) ModulesUiController().SetRetrievingInformation(true);
  initialization.Then(*this, [this](const engine::Task<>& finished) {
    // Comes before the checks of the outcome, so the state of waiting ends on success, failure and
    // cancellation alike.
    ModulesUiController().SetRetrievingInformation(false);
    // Cancellation isn't treated as an error: no log entry and no message.
    if (finished.State() == engine::TaskState::Cancelled) return;
    try {
      // Called for its exception: if the initialization failed, this throws, and the player gets
      // the message below.
      finished.Result();
    } catch (const std::exception& failure) {
      constexpr const char* kMessage = "ERROR WHILE LOADING GLOBAL MAP";
      kLog.Error(failure, kMessage);
      return _uiManager->ShowMessageBox(std::string(kMessage), {}, false, {}, false, 0, 0);
    }
    // The player may have opened a screen while the map was loading. Then the map stays hidden,
    // and the request is not kept for later.
    if (!ModulesUiController().IsTabBarVisible()) SetGlobalMapVisible(true);
  });
}

void ShelterUiController::SetGlobalMapVisible(bool value, std::function<void()> afterTransition) {
  GlobalMapFakeManager* map = _globalMapFakeManager.Get();
  // Does nothing if there is no map, if it is already in the wanted state, or if it refuses to be
  // hidden. In these cases `afterTransition` isn't called either.
  if (!map || value == map->IsVisible() || (!value && !map->CanBecomeInvisible())) return;
  Transit(
      0,
      [this, value, map] {
        // The lights of the scene and the HUD are the reverse of the map: with the map shown both
        // are off, with it hidden both are on. All of it changes in one step between the fades.
        if (auto* lighting = _lightingManager->GetLightingRoot()) lighting->Object().SetActive(!value);
        // Reset before the map is shown, so that it doesn't appear at the position where the
        // player last left it.
        if (value) map->ResetCameraPosition();
        map->SetVisible(value);
        ShelterHudController().SetVisible(!value);
      },
      std::move(afterTransition));
}

void ShelterUiController::Transit(float backgroundOpacity, std::function<void()> change,
                                  std::function<void()> afterTransition) {
  TransitionController& transition = *_transitionController;
  // A second request is dropped, not queued, together with both of its callbacks.
  if (transition.IsVisible()) return;
  // Held in a field because the fades finish after this method has returned. The lock lasts
  // through both fades and `afterTransition`, and ends when an empty one replaces it.
  _transitionLock = InputLock(_uiManager);
  transition.FadeIn([this, &transition, change = std::move(change), afterTransition = std::move(afterTransition)] {
    change();
    transition.FadeOut([this, afterTransition] {
      if (afterTransition) afterTransition();
      _transitionLock = {};
    });
  });
  _uiManager->ShowModalWithFade(transition, backgroundOpacity);
}

// --- Guidelines of quests

void ShelterUiController::UpdateGuidelines() {
  // The close button is the way out of the current screen, so it gets the mark when the element of
  // the guideline can't be reached from here.
  if (!IsVisible()) return;
  ButtonController& closeButton = *_closeButtonController;
  const auto guideline = _questGuidelineManager->GetUiElementGuidelineNotification();
  const bool leadsOut = guideline && IsElementElsewhere(guideline->UiElementId);
  // Only a guideline that has to be followed marks the button. One that merely leads out is still
  // registered below as active, without the mark.
  const bool isMarked = leadsOut && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired;
  if (isMarked != closeButton.GetGuidelineVisible()) closeButton.SetGuidelineVisible(isMarked, guideline.get());
  // Cleared each time, so that a guideline that no longer leads out doesn't stay active.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  if (leadsOut) _questGuidelineManager->SetActiveFollowingGuideline(guideline, &closeButton.Object(), *this);
}

bool ShelterUiController::IsElementElsewhere(int32_t uiElementId) const {
  const ui::ModulesUiController& modules = ModulesUiController();
  // isTab tells whether the element is one of the tabs with a guideline, isSeen whether such a tab
  // is visible. The loop stops at the first visible one. For example, with guidelines on tabs 5
  // and 7 and element 7: if neither is visible and the tab bar is closed, the result is true; if
  // tab 5 is visible, the loop ends there and the result is false.
  bool isTab = false, isSeen = false;
  for (int32_t i = 0; i < modules.GetTabsCount() && !isSeen; ++i) {
    const std::optional<int32_t> id = modules.TryGetTabUiElementId(i);
    if (!id || !_questGuidelineManager->HasUiElementGuidelineNotification(id)) continue;
    isTab |= *id == uiElementId;
    isSeen = modules.IsTabVisible(*id);
    // With the tab bar open, a tab of the visible group can be reached without leaving the screen,
    // so the close button needs no mark.
    if (!isSeen && modules.IsTabBarVisible() && modules.IsTabVisibleInGroup(*id)) return false;
  }
  // The map has two ids, one as a window and one as a tab. Without a map manager they get no
  // special treatment and go through the checks below.
  if (_globalMapFakeManager && (uiElementId == _shelterGlobalMapWindowId || uiElementId == _shelterGlobalMapTabId))
    return !IsGlobalMapVisible();
  if (uiElementId == ShelterHudController().GetUiElementId()) return !ShelterHudController().IsPanelVisible();
  return isTab && !isSeen;
}

// --- Input in the shelter

void ShelterUiController::SetHudDataProvider(const battle::IShelterHudDataProvider* dataProvider) {
  // Kept here as well as in the HUD: null turns OnUpdate off and keeps HandleUserInput from asking
  // the HUD.
  _hudDataProvider = dataProvider;
  ShelterHudController().SetDataProvider(dataProvider);
}

bool ShelterUiController::HandleUserInput() const {
  const battle::InputActions& input = _inputManager->InputActions();
  // The modules stand first in the condition, so they handle their input even while the global map
  // is visible.
  const bool isScreenOpen = ModulesUiController().HandleUserInput() || IsGlobalMapVisible();
  // Asks the HUD also while a screen is open.
  const bool isUsedByHud = _hudDataProvider && ShelterHudController().HandleInput(input);
  return isScreenOpen || isUsedByHud || _uiManager->HasModal();
}

void ShelterUiController::SetMovementAllowed(bool allowed) const {
  if (_joystickController) _joystickController->SetVisible(allowed);
}

void ShelterUiController::OnUpdate() {
  if (!_hudDataProvider) return;
  _newsController->SetVisible(ShelterHudController().IsInFront() && !_uiManager->HasModal());  // else the news wait
  // Nothing in view gives an empty id, which SetInteractionPanel takes as the order to hide the
  // panel.
  const core::UniqueId inView =
      _hudDataProvider->IsInteractiveObjectInView() ? _hudDataProvider->GetShelterModuleUniqueId() : core::UniqueId();
  ui::ShelterHudController& hud = ShelterHudController();
  // After DropInteractionPanelCache, the panel can still show a block from which the player has turned away.
  const bool isLeftOver = inView.IsEmpty() && hud.IsInteractionPanelVisible();
  // Acts only on a difference. While the player looks at block A and the panel shows A, nothing
  // happens. After the cache is dropped, the current id is empty, so A is described anew. If he
  // has turned away by then, both ids are empty, and only isLeftOver gets the panel hidden.
  if (isLeftOver || inView != hud.CurrentPanelModuleId()) hud.SetInteractionPanel(inView);
}

bool ShelterUiController::IsPointerOverUiObject() {
  engine::InputDevices& devices = engine::InputDevices::Current();
  const auto touches = devices.Touches();
  const bool isMousePressed = devices.Find("<Mouse>/leftButton")->Value().x > 0;
  // A mouse button counts for as long as it is held, but a touch only in its phase Began. Only the
  // first touch is looked at.
  const bool isPressed = isMousePressed || (!touches.empty() && touches[0].phase == engine::TouchPhase::Began);
  if (!isPressed || !engine::SelectedObject()) return false;
  // With touches, the test has to be made for the id of the finger; the call without an id is used
  // when there are none.
  return touches.empty() ? engine::IsPointerOverUi() : engine::IsPointerOverUi(touches[0].id);
}

void ShelterUiController::PlayStartupAnimation() const {
  ShelterHudController().SetShelterPanelVisible(false);
  ShelterHudController().SetShelterPanelVisible(true);
  ShelterHudController().PlayStartupAnimation();
  _newsController->UnlockAnimation();
}

void ShelterUiController::SetMovementHintVisible(bool visible, float delay) {
  // Stores the new state and compares the old one. A repeated call ends here, so it neither
  // restarts the fade nor changes its delay.
  if (std::exchange(_hintImagesVisible, visible) == visible) return;
  // The handlers are kept only while the hint is visible. Clearing first also avoids adding them
  // twice.
  _movements.clear();
  if (visible) {
    const auto& gameplay = _inputManager->InputActions().Gameplay;
    for (engine::InputAction* action : {&gameplay.Move, &gameplay.Look})
      _movements.push_back(action->OnPerformed([this](const auto&) { HideMovementHint(0); }));
  }
  // The tween reads its starting value from the first image, so the list must not be empty.
  if (_imagesToFadeOut.empty()) return;
  _imageFadeOutTween.Kill();
  const auto alpha = [this] { return _imagesToFadeOut[0]->GetColor().a; };
  const auto setAlpha = [this](float value) {
    for (const auto& image : _imagesToFadeOut) image->SetAlpha(value);
  };
  const engine::Vec2 range = _imagesToFadeAlphaRange;
  // Fades from the current alpha, so a change of mind halfway causes no jump. The range holds the
  // hidden value in x and the visible one in y: with (0, 0.8), showing leads to 0.8 and hiding to
  // 0. All images get the same value.
  _imageFadeOutTween = engine::TweenTo<float>(this, alpha, setAlpha, visible ? range.y : range.x, _fadeDuration);
  _imageFadeOutTween.SetDelay(delay).SetRealTime();
}

}  // namespace ui
