/*
 * Runs the shelter screen where the player picks a module and looks at one of its levels. The
 * screen is in one of three states: the list of modules, the information on a built level, or the
 * requirements for a level not built yet. OnModuleSelected leads from the list to a level,
 * OnCloseModuleBuild leads back, and both switch the state in the callback of a fade.
 * InitializeFrom has to come first, as it stores the callback for the tab bar's close button and
 * connects the child controllers. While the screen is open, it also keeps the quest guidelines up
 * to date.
 */
#include "ui/construction/ModuleBuildHubController.h"

#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/ui/Canvas.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/construction/ShelterModuleBuildController.h"
#include "ui/construction/ShelterModuleView.h"
#include "ui/construction/ShelterModulesBuildListController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("ModuleBuildHubController");
// Null until RegisterConfigVars has run. CanView reads it without a check, so the registration has
// to come before the first selection of a module.
static core::ConfigVar* _disableModuleViewRestrictions = nullptr;

void ModuleBuildHubController::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_disableModuleViewRestrictions, {"ui.build_hub.disable_module_view_restrictions", "false",
                                                          "Allow user to view all modules ignoring restrictions"});
}

void Describe(engine::TypeBuilder<ModuleBuildHubController::State>& t) {
  using State = ModuleBuildHubController::State;
  t.Value("ModulesList", State::ModulesList).Value("Information", State::Information);
  t.Value("BuildingRequirements", State::BuildingRequirements);
}

void ModuleBuildHubController::Describe(engine::TypeBuilder<ModuleBuildHubController>& t) {
  using Self = ModuleBuildHubController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &Self::_view);
  t.Field("_stateSwitcher", &Self::_stateSwitcher);
  t.Field("_moduleView", &Self::_moduleView);
  t.Field("_moduleBuildController", &Self::_moduleBuildController);
  t.Field("_modulesListController", &Self::_modulesListController);
  t.Field("_infoCloseButton", &Self::_infoCloseButton);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_multipleItemsSelectionController", &Self::_multipleItemsSelectionController);
  t.Field("_fadeAnimation", &Self::_fadeAnimation);
  t.Field("_buildPreviousLevelMessage", &Self::_buildPreviousLevelMessage);
}

void ModuleBuildHubController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_shelterModulesManager, _uiManager, _uiItemsManager, _itemActionListController, _alertNotificationManager,
            _eventManager, _questGuidelineManager);
}

void ModuleBuildHubController::OnCreate() {
  _infoCloseButton->OnClick().Add(this, [this] { OnCloseModuleBuild(); });
}

void ModuleBuildHubController::InitializeFrom(const ShelterScreenContext& context) {
  _setCloseButtonVisibleCallback = context.SetTabBarCloseButtonVisible;
  _itemSelectionController->InitializeFrom(
      [this](const core::UniqueId& id) { return _uiItemsManager->GetTemplateAsItem(id).get(); }, nullptr,
      {.AutoExpand = ItemSelectionController::AutoExpandInfo::Always});
  // The list hands over the chosen module and level, and learns from the returned bool whether the
  // level was opened.
  _modulesListController->InitializeFrom(
      context.AccountContext, [this](const meta::ModuleLeveledId& module) { return OnModuleSelected(module); });
  ShelterModuleBuildController& build = *_moduleBuildController;
  build.InitializeFrom(context.AccountContext.Account().GetItemsProvider(), *_multipleItemsSelectionController,
                       *_itemSelectionController);
  // The build controller's close button and _infoCloseButton lead to the same method, so both
  // states return to the list in the same way.
  build.SetOnCloseButtonClickCallback([this] { OnCloseModuleBuild(); });
  build.CloseButtonAlwaysVisible(true);
  // The tab bar lies outside this view. Its canvas groups are added to the fade so that it fades
  // together with the screen; Shutdown takes them out again.
  std::vector<engine::CanvasGroup*> tabBarGroups;
  for (const auto& group : context.TabBarCanvasGroups) tabBarGroups.push_back(group.Get());
  _fadeAnimation.AddNestedCanvasGroups(tabBarGroups);
}

void ModuleBuildHubController::Shutdown() {
  // Also done in OnBeforeClose. Repeating it here removes the subscriptions, which capture this,
  // even if the screen is shut down without being closed.
  StopFollowingGuidelines();
  _modulesListController->Shutdown();
  _moduleBuildController->Shutdown();
  _fadeAnimation.Stop();
  _fadeAnimation.ClearNestedCanvasGroups();
}

void ModuleBuildHubController::UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) {
  // An empty list means no filter, not an empty screen.
  if (moduleIds.empty())
    _modulesListController->ShowAllModules();
  else
    _modulesListController->UpdateWithDisplayList(moduleIds);
}

void ModuleBuildHubController::SetModuleSelected(const core::UniqueId& moduleFoundationId) {
  _modulesListController->SelectModuleForBuildOrUpgrade(moduleFoundationId);
}

// --- Opening and closing

void ModuleBuildHubController::SetVisible(bool value, const std::function<void()>& successCallback) {
  // Captures by value, because on closing this runs at the end of the fade, when SetVisible has
  // long returned.
  const auto finish = [this, value, successCallback] {
    AbstractController::SetVisible(value);
    if (successCallback) successCallback();
  };
  if (value == IsVisible()) {
    if (successCallback) successCallback();
  } else if (value) {
    // Opening and closing run in opposite order. The screen has to be visible before it can fade
    // in, but it must stay visible until it has faded out, so closing leaves finish to the fade,
    // and successCallback comes after it.
    finish();
    _fadeAnimation.Play([this] { SetState(State::ModulesList); }, true);
  } else if (_fadeAnimation.CanAnimate()) {
    _modulesListController->SetVisible(false);
    _fadeAnimation.Play(finish);
  }
}

void ModuleBuildHubController::OnAfterOpen() {
  _itemActionListController->InitializeFrom(*_itemSelectionController,
                                            {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; }});
  _itemActionListController->SetVisible(false);
  // The action list is injected, not owned by this screen. It is attached while the screen is
  // open, and OnBeforeClose detaches it with a null.
  _itemSelectionController->SetItemActionList(_itemActionListController);
  // Both subscriptions use this as their key, by which StopFollowingGuidelines removes them.
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
}

void ModuleBuildHubController::OnBeforeClose() {
  StopFollowingGuidelines();
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

void ModuleBuildHubController::SetState(State state) {
  _state = state;
  _stateSwitcher.SetState(state);
  if (state == State::ModulesList) {
    // An override holds for one visit to a module. Back in the list it is dropped, so that the
    // next module closes in the normal way.
    _overrideCloseCallback = {};
    _modulesListController->SetVisible(true);
  }
  // Each state shows other elements, so the guidelines are worked out again after the switch.
  UpdateGuidelines();
}

bool ModuleBuildHubController::CanBecomeInvisible() const {
  // The screen may not be hidden while a quest guideline that has to be followed points to it.
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

void ModuleBuildHubController::StopFollowingGuidelines() {
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
}

void ModuleBuildHubController::UpdateGuidelines() {
  // The former guideline is cleared first, so that none stays behind when the update finds nothing
  // to follow.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, false);
}

// --- Selecting a module's level

bool ModuleBuildHubController::OnModuleSelected(const meta::ModuleLeveledId& selected) {
  // Each early return leaves the state and the close button as they are, so the player stays in
  // the list.
  if (selected.FoundationId.IsEmpty()) return false;
  const auto* foundation = _shelterModulesManager->TryGetShelterModuleFoundation(selected.FoundationId);
  if (!foundation) {
    kLog.Error("Can't find module foundation with id {FoundationId}", selected.FoundationId);
    return false;
  }
  const auto* module = _shelterModulesManager->TryGetShelterModuleComponent(selected.FoundationId);
  if (!module) {
    kLog.Error("Can't find module component for foundation {FoundationId}", selected.FoundationId);
    return false;
  }
  if (!CanView(*foundation, *module, selected.Level)) return false;
  // The data and the header are set before the fade starts, so they are in place when the callback
  // switches the state.
  _moduleBuildController->SetModuleFoundationData(*foundation, selected.Level);
  ShowHeader(*foundation, *module, selected.Level);
  // With a CurrentLevel of 2, levels 1 and 2 open as information and level 3 with its building
  // requirements.
  const State next = selected.Level <= module->CurrentLevel ? State::Information : State::BuildingRequirements;
  _fadeAnimation.Play([this, next] {
    // The tab bar's close button is hidden while a level is shown, as the level has close buttons
    // of its own. OnCloseModuleBuild brings it back on both of its paths.
    _setCloseButtonVisibleCallback(false);
    SetState(next);
  });
  return true;
}

bool ModuleBuildHubController::CanView(const meta::ShelterModuleFoundationData& foundation,
                                       const items::ShelterModuleComponent& module, int32_t level) {
  // Built levels and the next one may be viewed. With a CurrentLevel of 2, level 3 passes since 3
  // <= 3, but level 5 does not, unless the config variable lifts the restriction.
  if (_disableModuleViewRestrictions->BoolValue() || level <= module.CurrentLevel + 1) return true;
  battle::MessageBoxConfiguration configuration = _buildPreviousLevelMessage;
  engine::VariableList& variables = configuration.Message.Variables();
  variables.Set("module-name", std::make_shared<engine::LocalizedString>(
                                   core::LocalizationUtils::CreateLocalizedString(foundation.LocalizedName)));
  // Names the level just below the chosen one, not the next one to build: choosing level 5 at a
  // CurrentLevel of 2 gives 4.
  variables.Set("module-level", std::make_shared<engine::IntVariable>(level - 1));
  _uiManager->ShowMessageBox(configuration, {});
  return false;
}

void ModuleBuildHubController::ShowHeader(const meta::ShelterModuleFoundationData& foundation,
                                          const items::ShelterModuleComponent& module, int32_t level) const {
  const bool isBuilt = level <= module.CurrentLevel;
  // CurrentLevel takes the level being viewed, not the one the module has reached. The time when a
  // build ends is passed for levels that are not built yet, so a built level shows none.
  _moduleView->InitializeFrom({.ModuleNameTemplate = foundation.LocalizedUpgradeHeader,
                               .ModuleName = foundation.LocalizedName,
                               .ModuleDescription = foundation.GetDescriptionFor(level),
                               .CurrentLevel = level,
                               .WillBeReadyAtUtc = isBuilt ? std::nullopt : module.WillBeReadyAtUtc,
                               .IconAtlasName = foundation.IconAtlasName,
                               .IconSpriteName = foundation.IconSpriteName});
}

// Returns to the list of modules. Also called when a build ends, which the player may no longer be looking at.
void ModuleBuildHubController::OnCloseModuleBuild() {
  // A late call, after the player has gone back to the list or left the screen, must not start a
  // fade or change the close button.
  if (!IsVisible() || _state == State::ModulesList) return;
  _itemSelectionController->ResetSelection();
  // With an override, the callback decides where to go. There is no fade here and the state is not
  // changed, so the close button has to be restored before the call.
  if (_overrideCloseCallback) {
    _setCloseButtonVisibleCallback(true);
    const auto callback = _overrideCloseCallback;  // a copy: the call may clear it
    return callback();
  }
  _fadeAnimation.Play([this] {
    // The button returns together with the list, in the same callback, and not while the level is
    // still fading.
    _setCloseButtonVisibleCallback(true);
    SetState(State::ModulesList);
  });
}

}  // namespace ui
