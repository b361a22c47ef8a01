/*
 * Drives the shelter's HUD: it shows the button panel and the panel for the module in front of the
 * player, and turns clicks, keys and the action button into requests to open a screen. The
 * requests leave as events, while ModulesUiController answers questions about tabs. Alerts are
 * worked out anew on each query, and the events subscribed to in Initialize trigger the refresh of
 * buttons and guidelines. InjectFrom has to run before Initialize, which already uses the managers
 * it fetches; Shutdown ends the subscriptions.
 */
#include "ui/shelter/ShelterHudController.h"

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/input/InputActions.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ShelterComponents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/CraftBench.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/market/MarketManager.h"
#include "ui/screens/HintBoxManager.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/shelter/BlockInformationPanelView.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"

namespace ui {

using meta::ShelterTabId;

// No method here assigns these registered fields, yet InjectFrom already uses
// _interactivePanelView, so they have to be set before it runs.
void ShelterHudController::Describe(engine::TypeBuilder<ShelterHudController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ShelterHudController::_view);
  t.Field("_interactivePanelView", &ShelterHudController::_interactivePanelView);
  t.Field("_modulesUiController", &ShelterHudController::_modulesUiController);
  t.Field("_shelterPanelView", &ShelterHudController::_shelterPanelView);
  t.Field("_hintBoxController", &ShelterHudController::_hintBoxController);
  t.Field("_shelterPanelAnimation", &ShelterHudController::_shelterPanelAnimation);
  t.Field("_cursorStyleConfig", &ShelterHudController::_cursorStyleConfig);
  t.Field("_followGuidelineHelper", &ShelterHudController::_followGuidelineHelper);
}

void ShelterHudController::FollowGuidelineHelper::Describe(engine::TypeBuilder<FollowGuidelineHelper>& t) {
  t.Field("UiControlId", &FollowGuidelineHelper::UiControlId);
  t.Field("TabName", &FollowGuidelineHelper::TabName);
}

void ShelterHudController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _interactivePanelView->InjectFrom(scope);
  scope.Get(_uiManager, _eventManager, _alertNotificationManager, _questGuidelineManager, _modulesManager);
  const auto& blocks = scope.Get<meta::IShelterBlockDataRepository>();
  // Keeps the ids for HasAlertInBuild, which then needn't look up the block for each query.
  if (const auto* block = blocks.TryGetFirstDataByTabName(ShelterTabId::Build))
    _moduleIdsForBuildAlertCheck = block->GetModuleUniqueIds();
  // The first module of the inventory's block counts as the storage. A block without modules is
  // skipped, as index 0 would not exist.
  if (const auto* block = blocks.TryGetFirstDataByTabName(ShelterTabId::Inventory);
      block && !block->ModulesData.empty())
    _storageModuleId = block->ModulesData[0].ModuleFoundationId;
}

// Keeps a pointer to the account, so the account has to stay valid until Shutdown. The pointer
// also marks the controller as initialized.
void ShelterHudController::Initialize(const meta::Account& account) {
  _account = &account;
  View().InitializeFrom(*this);
  Settings().InitializeFrom(true, false);

  // Takes arguments of any type and number, so that one handler fits the alert manager and all
  // these events.
  const auto updateButtons = [this](const auto&...) { View().UpdateButtonStates(); };
  // Passing this as the key lets Shutdown remove the subscriptions without keeping a handle for
  // each.
  _alertNotificationManager->Subscribe(updateButtons, this, false);
  _eventManager->Subscribe<MarketConfigurationChangedEventArgs>(updateButtons, this);
  _eventManager->Subscribe<meta::UiWindowInteractEventArgs>(updateButtons, this);
  _eventManager->Subscribe<meta::AccountExperienceChangedEventArgs>(updateButtons, this);
  _eventManager->Subscribe<core::AccountHealthChangedEventArgs>(updateButtons, this);
  const auto updateGuidelines = [this](const auto&) { UpdateGuidelines(); };
  _eventManager->Subscribe<meta::UiWindowInteractEventArgs>(updateGuidelines, this);
  _eventManager->Subscribe<meta::AlertNotificationEventArgs>(updateGuidelines, this);
  _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>(updateGuidelines, this);
  _eventManager->Subscribe<ShowHintBoxEventArgs>([this](const auto& eventArgs) { HandleShowHintBoxEvent(eventArgs); },
                                                 this);
  _interactivePanelView->SetSelectModuleCallback([this] { OnActionButtonPressed(); });
  SetInteractivePanelVisible(false);
  // The events report only changes, so the first state of buttons and guidelines has to be set by
  // hand.
  updateButtons();
  UpdateGuidelines();
}

void ShelterHudController::Shutdown() {
  // Without an account, Initialize hasn't run or Shutdown already has, so a second call does
  // nothing.
  if (!_account) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*_modulesUiController);
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
  View().Shutdown();
  _account = nullptr;
  // From here on OnActionButtonPressed returns at once, because it needs the provider.
  _dataProvider = nullptr;
}

// --- The panel of buttons

void ShelterHudController::SetShelterPanelVisible(bool value) {
  // Guidelines are refreshed only when the panel goes from hidden to visible. The test needs the
  // old state and so comes before SetVisible.
  if (value && !IsPanelVisible()) UpdateGuidelines();
  _shelterPanelView->SetVisible(value);
}

bool ShelterHudController::IsInFront() const {
  return IsPanelVisible() && !Settings().IsVisible();
}

int32_t ShelterHudController::GetUiElementId() const {
  const auto* element = _shelterPanelView->Find<UiElementComponent>();
  return element ? element->Id() : -1;
}

void ShelterHudController::PlayStartupAnimation() const {
  if (engine::ClipPlayer* animation = _shelterPanelAnimation.Get()) animation->Play();
}

void ShelterHudController::HandleShowHintBoxEvent(const ShowHintBoxEventArgs& eventArgs) {
  HintBoxController& hintBox = *_hintBoxController;
  hintBox.ShowHint(eventArgs.Message, eventArgs.Configuration);
  _uiManager->ShowModal(hintBox, {}, true);
}

// --- The block in front of the player

bool ShelterHudController::HandleInput(const battle::InputActions& inputActions) {
  // While the settings are open, the keys below are ignored. This is the only case that returns
  // true; a key handled below still gives false.
  if (Settings().IsVisible()) return true;
  // Keys must open nothing behind other screens. The global map hides the whole HUD, others only its panel.
  if (!IsVisible() || !IsPanelVisible() || _uiManager->HasModal()) return false;
  const battle::GameplayUiActions& keys = inputActions.GameplayUI;
  if (keys.Action.TriggeredThisFrame()) OnActionButtonPressed();
  if (keys.OpenInventory.TriggeredThisFrame()) OnTabClick(ShelterTabId::Inventory);
  if (keys.OpenStatus.TriggeredThisFrame()) OnTabClick(ShelterTabId::Orders);
  return false;
}

// Stores the id even if it is empty, because OnActionButtonPressed acts on the stored one. An
// empty id hides the panel.
void ShelterHudController::SetInteractionPanel(const core::UniqueId& id) {
  _currentPanelModuleId = id;
  if (id.IsEmpty()) return SetInteractivePanelVisible(false);
  _interactivePanelView->InitializeFrom(id);
  const meta::IShelterBlock* block = _modulesManager->GetBlockFromModuleId(id);
  // A guideline for any module of the block marks the panel, not just one for this module. If a
  // block holds A and B and a quest asks for B, the panel of A is marked too. Without a block
  // there is no mark.
  _interactivePanelView->SetGuidelineVisible(
      block && std::ranges::any_of(block->GetModuleUniqueIds(), [this](const core::UniqueId& moduleId) {
        return _questGuidelineManager->HasShelterModuleGuidelineNotification(moduleId);
      }));
  SetInteractivePanelVisible(true);
}

bool ShelterHudController::IsInteractionPanelVisible() const {
  return _interactivePanelView->IsVisible();
}

// Switches the cursor style together with the panel, so both should be changed only through here.
void ShelterHudController::SetInteractivePanelVisible(bool value) const {
  _interactivePanelView->SetVisible(value);
  _cursorStyleConfig.SetValue(value);
}

void ShelterHudController::OnActionButtonPressed() const {
  const core::UniqueId& id = _currentPanelModuleId;
  // With a module set, the press counts only while the provider has an interactive object in view.
  // An empty id skips that test and goes on to the lookup.
  if (!_dataProvider || (!id.IsEmpty() && !_dataProvider->IsInteractiveObjectInView())) return;
  const auto* module = _modulesManager->TryGetShelterModuleComponent(id);
  if (!module) return;
  // Special blocks lead to the global map instead of a tab, so they leave before the tab data is
  // looked up.
  if (_modulesManager->IsSpecialBlockType(id)) return EnterGlobalMap();
  if (module->Status == items::ShelterModuleStatus::Building || !module->IsModuleBuilt())
    SetInteractivePanelVisible(false);
  auto tabData = _modulesManager->GetTabDataFromModuleId(id);
  if (!tabData) return;
  // The screen for crafting has nothing to show for a ruin.
  if (tabData->TabName == ShelterTabId::Craft && !module->IsModuleBuilt()) tabData->TabName = ShelterTabId::Build;
  EnterShelterModule(*tabData);
}

// --- Opening screens

bool ShelterHudController::HasTab(ShelterTabId tabId) const {
  return _modulesUiController->HasTab(tabId);
}

bool ShelterHudController::IsAvailable(ShelterTabId tabId) const {
  return _modulesUiController->IsTabAvailable(tabId);
}

void ShelterHudController::OnTabClick(ShelterTabId tabName) {
  EnterShelterModule({.TabName = tabName});
}

void ShelterHudController::OnSettingsClick() {
  Settings().SetVisible(true);
}

// Searches on each call instead of keeping a pointer. The settings controller has to exist below
// the UiManager's object, as the result is dereferenced directly.
GamePreferencesController& ShelterHudController::Settings() const {
  return *_uiManager->Object().FindBelow<GamePreferencesController>();
}

void ShelterHudController::EnterShelterModule(const meta::TabData& tabData) const {
  _eventManager->Publish(EnterShelterModuleEventArgs(tabData));
}

void ShelterHudController::EnterGlobalMap() const {
  // If the check returns true, it has already told the player where the guideline points, and the
  // map stays closed.
  if (!IsFollowGuidelineRequired({.TabName = ShelterTabId::GlobalMap}))
    _eventManager->Publish(GlobalMapOpenedEventArgs());
}

// --- Guidelines of quests

void ShelterHudController::UpdateGuidelines() const {
  const ModulesUiController& modules = *_modulesUiController;
  // Comes before the return below, so the followed guideline is cleared even while the tab bar is
  // visible.
  _questGuidelineManager->ClearActiveFollowingGuideline(modules);
  if (modules.IsTabBarVisible()) return;
  const auto& elements = View().QuestGuidelineUiElements();
  // Old marks go first; otherwise an element whose guideline has ended could keep its mark.
  QuestGuidelineManager::ClearUiElementsGuidelinesObsolete(elements);
  _questGuidelineManager->UpdateUiElementsGuidelinesObsolete(elements, modules);
}

// Returns true if the player has to follow a guideline that leads elsewhere, and then also shows
// the message. Callers should therefore ask only when the player really tries to open something.
bool ShelterHudController::IsFollowGuidelineRequired(const meta::TabData& tabData) const {
  const ModulesUiController& modules = *_modulesUiController;
  const auto guideline =
      _questGuidelineManager->GetActiveFollowingGuideline<meta::QuestUiElementGuidelineNotificationData>(modules);
  // Without an active guideline or without a table of controls, nothing is held back.
  if (!guideline || _followGuidelineHelper.empty()) return false;
  // A control matches if the guideline points at it and its tab is the wanted one or in the same
  // group. Say a row pairs control 7 with Craft and the guideline points at 7: Craft and the tabs
  // grouped with it match, while a GlobalMap outside that group doesn't, so the message appears.
  const auto leadsThere = [&](const FollowGuidelineHelper& control) {
    return control.UiControlId == guideline->UiElementId &&
           (control.TabName == tabData.TabName || modules.IsTabsInSameGroup(control.TabName, tabData.TabName));
  };
  const auto isAskedFor = [this](const core::UniqueId& moduleId) {
    return _questGuidelineManager->HasShelterModuleGuidelineNotification(moduleId);
  };
  // Tab data without module ids passes on the tab alone. With ids, a guideline also has to ask for
  // at least one of those modules.
  if (std::ranges::any_of(_followGuidelineHelper, leadsThere) &&
      (tabData.ModuleUniqueIds.empty() || std::ranges::any_of(tabData.ModuleUniqueIds, isAskedFor)))
    return false;
  _questGuidelineManager->ShowFollowGuidelineMessage(guideline.get());
  return true;
}

// --- Alerts

bool ShelterHudController::HasAlert(ShelterTabId tabId) const {
  const meta::IAlertNotificationManager& alerts = *_alertNotificationManager;
  // A notification for the tab itself counts for every tab, including those that the switch sends
  // to default.
  if (alerts.HasAlert<meta::ShelterTabNotification>(tabId)) return true;
  // A skill notification may remain with 0 points left, which is no reason for an alert.
  const auto hasPoints = [](const meta::SkillNotification& skills) { return skills.SkillPointsCount > 0; };
  switch (tabId) {
    case ShelterTabId::Inventory:
      return HasAlertInInventory();
    case ShelterTabId::System:
      // The account is null before Initialize and after Shutdown; then only the skill points
      // decide.
      return (_account && _account->HasUpdatePoint()) || alerts.HasAlert<meta::SkillNotification>(hasPoints);
    case ShelterTabId::Shop:
      return alerts.HasAlert<meta::UnlockShopNotification>() || alerts.HasAlert<meta::UnlockItemsInShopNotification>();
    case ShelterTabId::Orders:
      return alerts.HasAlert<meta::QuestNotification>();
    case ShelterTabId::Mailbox:
      return alerts.HasAlert<meta::MailboxNotification>();
    case ShelterTabId::Build:
      return HasAlertInBuild();
    case ShelterTabId::Recon:
      return alerts.HasAlert<meta::MissionNotification>();
    case ShelterTabId::AllCraft:
      return alerts.HasAlert<meta::CraftNotification>();
    default:
      return false;
  }
}

// The inventory's button also shows the alerts of the screens that are reached through the inventory.
bool ShelterHudController::HasAlertInInventory() const {
  // Calls HasAlert again for other tabs. This ends because none of them is Inventory, the only
  // case that leads back here. System counts even if locked, the tabs in the loop only if
  // available.
  if (HasTab(ShelterTabId::System) && HasAlert(ShelterTabId::System)) return true;
  for (const ShelterTabId tab :
       {ShelterTabId::Service, ShelterTabId::Repair, ShelterTabId::Workbench, ShelterTabId::BodyPartsTuning})
    if (HasTab(tab) && HasAlert(tab) && IsAvailable(tab)) return true;
  return _questGuidelineManager->HasUiElementsGuidelines(0) || _modulesManager->CanStartBuild(_storageModuleId);
}

bool ShelterHudController::HasAlertInBuild() const {
  const auto& ids = _moduleIdsForBuildAlertCheck;
  // Notifications about modules outside the Build tab's block don't count.
  const auto isOneOfThem = [&ids](const meta::BuildShelterModuleNotification& built) {
    return std::ranges::count(ids, built.ShelterModuleFoundationId) > 0;
  };
  // Even without a notification, the button shows an alert if resources can be sent to one of
  // these modules or a build can start.
  return _alertNotificationManager->HasAlert<meta::BuildShelterModuleNotification>(isOneOfThem) ||
         _modulesManager->CanSendResourcesToModules(ids) || _modulesManager->CanStartAnyBuild(ids);
}

}  // namespace ui
