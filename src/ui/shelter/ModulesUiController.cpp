/*
 * Runs the tab bar at home and the screens behind its tabs. InjectFrom maps tab ids to the
 * controllers set in the template; InitializeFrom adds the tabs, hands the screens a shared
 * context and connects the TabBarChecker; Shutdown takes this down again. EnterShelterModule
 * checks a request and selects its tab, and the bar calls ProceedOpenModule, which records the
 * module and announces it. CloseShelterModule hides the screen, after which OnModuleExited clears
 * the record. That record, `_lastModuleEnteredTabData`, decides which screen counts as open.
 */
#include "ui/shelter/ModulesUiController.h"

#include <algorithm>
#include <stdexcept>

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/market/MarketManager.h"
#include "ui/screens/ShelterScreen.h"
#include "ui/screens/UiManager.h"
#include "ui/shelter/ShelterEvents.h"

namespace ui {

using meta::ShelterTabId;

static const engine::Logger kLog = engine::Logger::Get("ModulesUiController");

// --- The screens

struct ModulesUiController::Screen {
  meta::ShelterTabId TabId;
  const char* FieldName;  // of the reference in the template
  // A pointer to a member, so that one static table serves both Describe, which has no instance,
  // and InjectFrom.
  engine::Ref<AbstractController> ModulesUiController::*Controller;
};

// A new screen needs a row here, which registers its field and puts it in `_controllerMap`. It
// also needs a row in the template's `_shelterTabIdMap`, or its UI element id will be 0.
const std::vector<ModulesUiController::Screen>& ModulesUiController::Screens() {
  using Self = ModulesUiController;
  static const std::vector<Screen> screens = {
      {ShelterTabId::BattlePass, "_battlePassController", &Self::_battlePassController},
      {ShelterTabId::Inventory, "_inventoryController", &Self::_inventoryController},
      {ShelterTabId::Repair, "_characterStatusAndItemsController", &Self::_characterStatusAndItemsController},
      {ShelterTabId::System, "_skillHubController", &Self::_skillHubController},
      {ShelterTabId::Service, "_characterBodyPartReplacementController",
       &Self::_characterBodyPartReplacementController},
      {ShelterTabId::Customization, "_characterCustomizationController", &Self::_characterCustomizationController},
      {ShelterTabId::Workbench, "_weaponTuningController", &Self::_weaponTuningController},
      {ShelterTabId::BodyPartsTuning, "_bodyPartTuningController", &Self::_bodyPartTuningController},
      {ShelterTabId::Shop, "_shoppingController", &Self::_shoppingController},
      {ShelterTabId::Craft, "_craftHub", &Self::_craftHub},
      {ShelterTabId::AllCraft, "_craftHub", &Self::_craftHub},
      {ShelterTabId::Recon, "_missionsController", &Self::_missionsController},
      {ShelterTabId::Orders, "_lobbyQuestHubController", &Self::_lobbyQuestHubController},
      {ShelterTabId::Mailbox, "_mailboxController", &Self::_mailboxController},
      {ShelterTabId::Build, "_buildHubController", &Self::_buildHubController},
      {ShelterTabId::MoveItemsToStorage, "_moveItemsToInventoryAfterSessionController",
       &Self::_moveItemsToInventoryAfterSessionController},
      {ShelterTabId::Market, "_marketController", &Self::_marketController},
      {ShelterTabId::Social, "_leaderboardController", &Self::_leaderboardController},
      {ShelterTabId::Friends, "_friendsController", &Self::_friendsController},
      {ShelterTabId::Daily, "_dailyTab", &Self::_dailyTab},
      {ShelterTabId::Contracts, "_contractTab", &Self::_contractTab},
  };
  return screens;
}

void ModulesUiController::Describe(engine::TypeBuilder<ModulesUiController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ModulesUiController::_view);
  t.Field("_retrievingInformationView", &ModulesUiController::_retrievingInformationView);
  t.Field("_tabBarUiElementId", &ModulesUiController::_tabBarUiElementId);
  t.Field("_tabBarController", &ModulesUiController::_tabBarController);
  t.Field("_tabBarBackButton", &ModulesUiController::_tabBarBackButton);
  t.Field("_tabBarElementsCanvasGroups", &ModulesUiController::_tabBarElementsCanvasGroups);
  t.Field("_shelterTabIdMap", &ModulesUiController::_shelterTabIdMap);
  t.Field("_upgradeButtonController", &ModulesUiController::_upgradeButtonController);
  for (const Screen& screen : Screens())
    if (screen.TabId != ShelterTabId::AllCraft) t.Field(screen.FieldName, screen.Controller);  // uses Craft's field
}

void ModulesUiController::ShelterTabIdMap::Describe(engine::TypeBuilder<ShelterTabIdMap>& t) {
  t.Field("ShelterTabId", &ShelterTabIdMap::ShelterTabId);
  t.Field("TabUiElementId", &ShelterTabIdMap::TabUiElementId);
}

// Keyed by the screen, because two tabs can share one: Craft and AllCraft have the same
// controller. Controllers without an IShelterScreen are left out, so they get no context and no
// call on shutdown.
engine::OrderedMap<IShelterScreen*, ShelterTabId> ModulesUiController::ShelterScreens() const {
  engine::OrderedMap<IShelterScreen*, ShelterTabId> screens;
  for (const auto& [tab, controller] : _controllerMap)
    if (auto* screen = controller ? controller->Find<IShelterScreen>() : nullptr) screens.Add(screen, tab);
  return screens;
}

// Null while no module is open. The recorded tab must be in `_controllerMap`; EnterShelterModule
// sees to that with CanEnterModule before anything is recorded.
AbstractController* ModulesUiController::OpenController() const {
  return _lastModuleEnteredTabData ? _controllerMap.At(_lastModuleEnteredTabData->TabName).Get() : nullptr;
}

// --- Setup and shutdown

void ModulesUiController::OnCreate() {
  _tabBarController->SetVisible(false);
  _tabBarBackButton->OnClick().Add(this, [this] { CloseShelterModule(); });
}

void ModulesUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _eventManager, _shelterBlockDataRepository, _alertNotificationManager, _questGuidelineManager,
            _shelterModulesManager, _tabBarConfigurationDataRepository, _itemsManager, _localizationHelper);
  // Screens whose reference is empty in the template stay out of the map and so get no tab. This
  // has to run before InitializeFrom, which builds everything from the map.
  for (const Screen& screen : Screens())
    if (this->*screen.Controller) _controllerMap[screen.TabId] = this->*screen.Controller;
}

void ModulesUiController::InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider) {
  const core::ConnectionIdPtr player = dataProvider.GetLocalConnectionIdHackReplaceWithAccountContext();
  meta::AccountContext& accountContext = *dataProvider.GetAccountContext(player);
  items::Equipment* equipment = accountContext.Account().GetEquipment();
  // Both checks come before the first subscription. If one throws, `_itemsCache` is still empty
  // and Shutdown has nothing to undo.
  if (!equipment) throw std::invalid_argument("equipment");
  items::IItemsContainer* inventory = accountContext.GetInventoryContainer();
  if (!inventory) throw std::invalid_argument("inventory");

  AddTabs();
  // Created before the subscription that marks it dirty and before the context that refers to it.
  // Shutdown also takes its presence as the sign that the setup was done.
  _itemsCache.emplace(accountContext.Account().GetItemsProvider(), false, *_itemsManager);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>([this](const auto&) { _itemsCache->MarkAsDirty(); }, this);
  _eventManager->Subscribe<meta::ShelterModuleUpgradeEventArgs>([this](const auto&) { UpdateUpgradeButton(); }, this);
  _eventManager->Subscribe<meta::ShelterModuleChangedEventArgs>([this](const auto&) { UpdateUpgradeButton(); }, this);
  // The context lives only during this method. A screen has to copy what it needs later; the cache
  // it refers to lasts until the end of Shutdown.
  ShelterScreenContext context{
      .DataProvider = dataProvider,
      .AccountContext = accountContext,
      .Equipment = *equipment,
      .Inventory = *inventory,
      .ItemsCache = *_itemsCache,
      .TabBarCanvasGroups = _tabBarElementsCanvasGroups,
      .SetRetrievingInformation = [this](bool value) { SetRetrievingInformation(value); },
      .SetTabBarCloseButtonVisible = [this](bool value) { SetTabBarCloseButtonVisible(value); },
      .CloseShelterModule = [this] { CloseShelterModule(); }};
  for (const auto& [screen, tab] : ShelterScreens()) {
    // The one context is reused with another filter for each screen, so the filter is valid for
    // that screen's call only.
    context.InteractableItemsFilter = GetTabInteractableItemsFilter(tab);
    screen->InitializeFrom(context);
  }

  _tabBarChecker.emplace(accountContext, _tabBarUiElementId, *_tabBarConfigurationDataRepository, *_uiManager,
                         *_localizationHelper);
  // A second pass, so that no check can reach a screen before all of them are initialized.
  for (const auto& [screen, tab] : ShelterScreens())
    _tabBarChecker->AddAdditionalAvailabilityCheck(GetTabUiElementId(tab),
                                                   [screen] { return screen->CheckAvailability(); });
  // The checkers use `_tabBarChecker` without testing it, so it has to exist by now.
  SetTabBarCheckers();
  // Shutdown keeps the record of the open module, so a repeated setup returns to it. A copy is
  // passed because the member is replaced on the way.
  if (_lastModuleEnteredTabData) EnterShelterModule(meta::TabData(*_lastModuleEnteredTabData));
}

void ModulesUiController::AddTabs() {
  TabBarController& bar = *_tabBarController;
  bar.InitializeFrom(false);
  // A click on a tab passes only the tab id; ProceedOpenModule adds the header and the module ids
  // of the block.
  for (const auto& [tab, controller] : _controllerMap)
    bar.AddTab(*controller, GetTabUiElementId(tab),
               [this, tabId = tab](int32_t) { EnterShelterModule({.TabName = tabId}); });
}

void ModulesUiController::SetTabBarCheckers() {
  TabBarController& bar = *_tabBarController;
  // A tab shows an alert if its screen has one or if there is a notification for the tab itself.
  bar.SetCheckers(
      [this](std::optional<int32_t> selectedId, int32_t id) { return _tabBarChecker->IsVisible(selectedId, id); },
      [this](int32_t id, bool showMessage) { return _tabBarChecker->IsAvailable(id, showMessage); },
      [this](const AbstractController& screen) {
        return TabBarChecker::HasAlert(screen) || HasTabNotification(screen);
      },
      [this](int32_t id) { return _questGuidelineManager->HasUiElementsGuidelines(id); });
  // These three sources can change what the checkers answer, so the bar asks them again. The
  // handlers are registered under `this`, by which Shutdown removes them.
  _alertNotificationManager->Subscribe([&bar] { bar.RefreshTabs(); }, this, false);
  _eventManager->Subscribe<core::AccountHealthChangedEventArgs>([&bar](const auto&) { bar.RefreshTabs(); }, this);
  _eventManager->Subscribe<MarketConfigurationChangedEventArgs>([&bar](const auto&) { bar.RefreshTabs(); }, this);
}

void ModulesUiController::Shutdown() {
  // Without the cache, the setup never finished or was undone already, so a second call does
  // nothing.
  if (!_itemsCache) return;
  // Comes first, so that no event reaches the cache, the checker or a screen while they are taken
  // down.
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  for (const auto& [screen, tab] : ShelterScreens()) screen->Shutdown();
  _retrievingInformationTweener.Kill();
  // The bar drops its functions before the checker they use is destroyed.
  _tabBarController->SetCheckers({}, {}, {}, {});
  _tabBarChecker.reset();
  // Goes last, because the screens were given a reference to it and may need it in their Shutdown.
  _itemsCache.reset();
}

// --- Opening and closing

bool ModulesUiController::CanEnterModule(const meta::TabData& tabData, bool showError) const {
  return HasTab(tabData.TabName) && _tabBarController->CanSelectTabId(GetTabUiElementId(tabData.TabName), showError);
}

// Refuses a request while a required guideline points to another tab of the current group, and
// shows the player that guideline. If A is open and C is required, entering B is refused but
// entering C is allowed. With the bar hidden, or for a tab that isn't on it, nothing is blocked.
bool ModulesUiController::IsModuleBlockedByGuideline(const meta::TabData& tabData) const {
  const int32_t requestedId = GetTabUiElementId(tabData.TabName);
  if (!IsTabBarVisible() || !_tabBarController->TryGetIndex(requestedId)) return false;
  for (int32_t i = 0; i < GetTabsCount(); ++i) {
    const std::optional<int32_t> id = TryGetTabUiElementId(i);
    bool isRequired = false;
    // Skips the requested tab, the one already selected, and those that the bar doesn't show
    // beside the selected one.
    if (!id || id == requestedId || IsTabVisible(*id) || !IsTabVisibleInGroup(*id)) continue;
    // Guidelines that aren't required don't block.
    if (!_questGuidelineManager->HasUiElementsGuidelines(*id, &isRequired) || !isRequired) continue;
    _questGuidelineManager->ShowFollowGuidelineMessage(
        _questGuidelineManager->GetUiElementGuidelineNotification(*id).get());
    return true;
  }
  return false;
}

void ModulesUiController::EnterShelterModule(const meta::TabData& tabData, bool isForQuest) {
  const AbstractController* open = OpenController();
  // An open screen that can't be hidden now keeps its place, and the request is dropped without a
  // message.
  if (open && !open->CanBecomeInvisible()) return;
  meta::TabData request = tabData;
  // Entering Orders from outside leads to the battle pass instead, if that can be entered and no
  // guideline blocks Orders. From another open tab, or for a quest, Orders opens directly. The
  // battle pass is tested with `showError` off, as the player didn't ask for it.
  if (request.TabName == ShelterTabId::Orders && !open && !isForQuest) {
    const meta::TabData battlePass{.TabName = ShelterTabId::BattlePass};
    if (CanEnterModule(battlePass, false) && !IsModuleBlockedByGuideline(request)) request = battlePass;
  }
  if (!CanEnterModule(request, true) || IsModuleBlockedByGuideline(request)) return;
  TabBarController& bar = *_tabBarController;
  const std::optional<int32_t> index = bar.TryGetIndex(GetTabUiElementId(request.TabName));
  if (!index) return;
  kLog.Info("Enter shelter module (ShelterTabId={ShelterTabId})", request.TabName);
  bar.SetVisible(true);
  SetTabBarCloseButtonVisible(true);
  // The bar calls back once the tab is selected. The request is captured by copy, since the
  // caller's data may be gone by then.
  bar.SetSelected(*index, [this, request] { ProceedOpenModule(request); });
}

// Takes the data by value, because it fills the gaps in it before storing it.
void ModulesUiController::ProceedOpenModule(meta::TabData tabData) {
  // A transparent bar background means that the view doesn't count as full screen. The answer is
  // only right once the bar is visible, which EnterShelterModule has taken care of.
  _uiManager->SetFullScreenViewIsVisible(!IsTabBarBackgroundTransparent());
  if (const meta::ShelterBlockData* block = _shelterBlockDataRepository->TryGetFirstDataByTabName(tabData.TabName)) {
    // A header or module ids given by the caller win over those of the block.
    if (tabData.BlockHeader.IsEmpty()) tabData.BlockHeader = block->PanelHeader;
    if (tabData.ModuleUniqueIds.empty()) tabData.ModuleUniqueIds = block->GetModuleUniqueIds();
  }
  // Read before the record is replaced. It stays empty if no module was open.
  std::optional<ShelterTabId> origin;
  if (_lastModuleEnteredTabData) origin = _lastModuleEnteredTabData->TabName;
  _lastModuleEnteredTabData = std::move(tabData);
  // Both updates read the new record, and the event goes out after them, so its listeners find the
  // button and the screen up to date.
  UpdateUpgradeButton();
  UpdateOpenScreen();
  _eventManager->Publish(meta::ShelterModuleOpenedEventArgs(_lastModuleEnteredTabData->TabName,
                                                            _lastModuleEnteredTabData->ModuleUniqueIds, origin));
}

void ModulesUiController::UpdateOpenScreen() {
  const auto& [header, tab, moduleIds] = *_lastModuleEnteredTabData;
  if (auto* screen = OpenController()->Find<IShelterScreen>()) screen->UpdateWithDisplayList(moduleIds);
  if (tab == ShelterTabId::Build) return;  // marks each new level until the player has looked at it
  // Opening a screen counts as having seen the new levels of its own modules; notifications about
  // other modules stay.
  _alertNotificationManager->DeactivateAlert<meta::BuildShelterModuleNotification>(
      [&ids = moduleIds](const meta::BuildShelterModuleNotification& built) {
        return std::ranges::count(ids, built.ShelterModuleFoundationId) > 0;
      });
}

void ModulesUiController::UpdateUpgradeButton() {
  UpgradeButtonWidgetController* button = _upgradeButtonController.Get();
  // Upgrade events also arrive while nothing is open, and then there is no module to show.
  if (!button || !_lastModuleEnteredTabData) return;
  const auto& [header, tab, moduleIds] = *_lastModuleEnteredTabData;
  // The screen of the stash has an upgrade button of its own, beside the pages.
  const auto* inventory = tab == ShelterTabId::Inventory
                              ? engine::As<CharacterLootingItemsContainerController>(_inventoryController.Get())
                              : nullptr;
  const bool canHaveButton =
      inventory || tab == ShelterTabId::Repair || tab == ShelterTabId::Service || tab == ShelterTabId::Workbench;
  // The button stands for the first module of the block; further ones are ignored.
  const auto* foundation = canHaveButton && !moduleIds.empty()
                               ? _shelterModulesManager->TryGetShelterModuleFoundation(moduleIds[0])
                               : nullptr;
  const auto* module = foundation ? _shelterModulesManager->TryGetShelterModuleComponent(foundation->Id) : nullptr;
  // With a highest level of 3, a module at level 2 gets a button for level 3, and one at level 3
  // gets none.
  const bool hasNextLevel = module && module->CurrentLevel != foundation->GetMaxLevel();
  button->SetVisible(hasNextLevel && !inventory);
  // Cleared before the return below, so that a stash at its highest level doesn't keep the
  // callbacks of an earlier update.
  if (inventory) inventory->SetUpgradeButtonCallback({}, {});
  if (!hasNextLevel) return;
  button->SetCurrentTab(tab);
  button->SetModuleFoundationId(foundation->Id);
  button->SetWillBeReadyAtUtc(module->WillBeReadyAtUtc);
  button->SetModuleCanBeUpgraded(_shelterModulesManager->CanStartBuild(*module));
  button->SetupModuleLevel(module->CurrentLevel + 1);
  // The stash's own button passes its click to the shared one, which is why that one is filled in
  // above even though it stays hidden. The second callback asks anew on each call, as the answer
  // can change after this update.
  if (inventory)
    inventory->SetUpgradeButtonCallback(
        [button] { button->OnUpgradeButtonClicked(); },
        [this, foundationId = foundation->Id] { return _shelterModulesManager->CanStartBuild(foundationId); });
}

// With nothing open, the exit steps still run, which hides the bar. Otherwise they wait until the
// screen has been hidden, and a screen that refuses to be hidden stays open.
void ModulesUiController::CloseShelterModule() {
  AbstractController* open = OpenController();
  if (!open) return OnModuleExited();
  if (open->CanBecomeInvisible()) open->SetVisible(false, [this] { OnModuleExited(); });
}

void ModulesUiController::OnModuleExited() {
  // Published while the record is still set, so listeners can still ask which module is being
  // left.
  _eventManager->Publish(ExitShelterModuleEventArgs());
  _uiManager->SetFullScreenViewIsVisible(false);
  _tabBarController->SetVisible(false);
  _lastModuleEnteredTabData.reset();
}

void ModulesUiController::SetRetrievingInformation(bool retrieving) {
  constexpr float kDuration = 0.3f;  // seconds
  engine::CanvasGroup& cover = *_retrievingInformationView;
  // The cover has to be active before it can fade in, but is switched off only after it has faded
  // out.
  if (retrieving) cover.Object().SetActive(true);
  // Ends a running fade, so that two of them don't work against each other on the same cover.
  _retrievingInformationTweener.Kill();
  _retrievingInformationTweener = FadeTo(cover, retrieving ? 1.0f : 0.0f, kDuration).OnDone([&cover, retrieving] {
    if (!retrieving) cover.Object().SetActive(false);
  });
}

// --- The tabs

bool ModulesUiController::IsTabAvailable(ShelterTabId tabId) const {
  // Without a checker, before the setup and after Shutdown, tabs count as available.
  return !_tabBarChecker || _tabBarChecker->IsAvailable(GetTabUiElementId(tabId), false);
}

bool ModulesUiController::IsTabsInSameGroup(int32_t firstUiElementId, int32_t secondUiElementId) const {
  return _tabBarChecker && _tabBarChecker->IsInSameGroup(firstUiElementId, secondUiElementId);
}

bool ModulesUiController::IsTabsInSameGroup(ShelterTabId first, ShelterTabId second) const {
  return IsTabsInSameGroup(GetTabUiElementId(first), GetTabUiElementId(second));
}

// The bar knows only the controller, so its tab id is looked up in the map. A controller outside
// the map has no notification.
bool ModulesUiController::HasTabNotification(const AbstractController& controller) const {
  for (const auto& [tab, screen] : _controllerMap)
    if (screen.Get() == &controller) return _alertNotificationManager->HasAlert<meta::ShelterTabNotification>(tab);
  return false;
}

bool ModulesUiController::IsTabBarVisible() const {
  return _tabBarController->IsVisible();
}

bool ModulesUiController::IsTabBarBackgroundTransparent() const {
  return IsTabBarVisible() && _tabBarController->IsBackgroundTransparent();
}

// True for the selected tab only. If none is selected, the empty optional equals no id.
bool ModulesUiController::IsTabVisible(int32_t uiElementId) const {
  return IsTabBarVisible() && _tabBarController->TryGetSelectedTabUiElementId() == uiElementId;
}

// Unlike IsTabVisible, this asks whether the bar shows the tab next to the selected one. Without a
// selection or a checker, the answer is false.
bool ModulesUiController::IsTabVisibleInGroup(int32_t uiElementId) const {
  const std::optional<int32_t> selected = _tabBarController->TryGetSelectedTabUiElementId();
  return selected && _tabBarChecker && _tabBarChecker->IsVisible(selected, uiElementId);
}

int32_t ModulesUiController::GetTabsCount() const {
  return _tabBarController->TabsCount();
}

std::optional<int32_t> ModulesUiController::TryGetTabUiElementId(int32_t index) const {
  return _tabBarController->TryGetTabUiElementId(index);
}

// Gives 0 for a tab that has no row in the template's map.
int32_t ModulesUiController::GetTabUiElementId(ShelterTabId tabId) const {
  const auto row = std::ranges::find(_shelterTabIdMap, tabId, &ShelterTabIdMap::ShelterTabId);
  return row == _shelterTabIdMap.end() ? 0 : row->TabUiElementId;
}

// Goes from window to UI element to tab. Without a checker it searches for -1; an id without a row
// gives NullTab.
ShelterTabId ModulesUiController::GetShelterTabIdByWindowId(int32_t windowId) const {
  const int32_t id = _tabBarChecker ? _tabBarChecker->GetTabElementIdByWindowId(windowId) : -1;
  const auto row = std::ranges::find(_shelterTabIdMap, id, &ShelterTabIdMap::TabUiElementId);
  return row == _shelterTabIdMap.end() ? ShelterTabId::NullTab : row->ShelterTabId;
}

// Null if the bar or the tab has no configuration, or if the tab has no filter. The configuration
// keeps ownership of the filter.
const items::IItemsFilter* ModulesUiController::GetTabInteractableItemsFilter(ShelterTabId tabId) const {
  const TabBarConfigurationData* bar = _tabBarConfigurationDataRepository->TryGetData(_tabBarUiElementId);
  const auto* tab = bar ? bar->TryGetTabConfigurationData(GetTabUiElementId(tabId)) : nullptr;
  return tab ? tab->InteractableItemsFilter.get() : nullptr;
}

void ModulesUiController::SetTabBarCloseButtonVisible(bool visible) const {
  _tabBarBackButton->SetVisible(visible);
}

}  // namespace ui
