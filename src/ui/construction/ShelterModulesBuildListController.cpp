/*
 * Runs the list of modules to build or upgrade, grouped by account level, with one row per
 * foundation and module level. InitializeFrom creates the list state and its subscriptions, an
 * Update or Show call fills it, and Shutdown takes it down; _list is null outside that span. A
 * choice, whether tapped or made in code, goes through the SelectedModule value into SelectModule,
 * which checks quest guidelines and the owner's callback before it publishes an event. Module
 * events refresh rows in place.
 */
#include "ui/construction/ShelterModulesBuildListController.h"

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/PlayerLevelView.h"

namespace ui {

using meta::ModuleLeveledId;

void ShelterModulesBuildListController::Describe(engine::TypeBuilder<ShelterModulesBuildListController>& t) {
  using Self = ShelterModulesBuildListController;
  t.Base<AbstractController>().Implements<battle::IQuestUiElementGuidelineController>();
  t.Field("_view", &Self::_view);
  t.Field("_modulesListView", &Self::_modulesListView);
  t.Field("_playerLevelView", &Self::_playerLevelView);
  t.Field("_maxItemsCount", &Self::_maxItemsCount);
}

// Must run before InitializeFrom, which already uses these services.
void ShelterModulesBuildListController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_shelterModulesManager, _eventManager, _alertNotificationManager, _shelterModuleFoundationDataRepository,
            _craftManager, _uiItemsManager, _photoStudioManager, _questGuidelineManager);
}

void ShelterModulesBuildListController::InitializeFrom(const meta::AccountContext& accountContext,
                                                       OnModuleSelected onModuleSelected) {
  // Makes repeated calls possible: the old list and its subscriptions go before new ones are made.
  Shutdown();
  // Kept as a plain pointer, so the account has to outlive this list, up to Shutdown.
  _account = &accountContext.Account();
  _onModuleSelected = std::move(onModuleSelected);
  // Has to exist before MakeModuleMapper, which stores its parts in it.
  _list = std::make_unique<List>();
  _list->ViewData.LevelsList.AddController(
      std::make_shared<BuildModuleLevelMapper>(*_account, MakeModuleMapper(accountContext)));
  // SelectModule sets the value back to empty when a choice is refused. That arrives here again,
  // and the check for a module stops it from going round.
  _list->Selections = _list->ViewData.SelectedModule.Subscribe([this](const std::optional<ModuleLeveledId>& module) {
    if (module) SelectModule(*module);
  });
  _modulesListView->Bind(_list->ViewData);
  // Both event handlers use _list without a check; this holds because Shutdown unsubscribes them
  // before it drops the list.
  _eventManager->Subscribe<meta::ShelterModuleUpgradeEventArgs>([this](const auto&) { RefreshAllModules(); }, this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const items::ItemChangedEventArgs& changed) {
        const auto* module = _shelterModulesManager->TryGetShelterModuleComponentByItemId(changed.ItemId);
        if (!module) return;
        // The row to refresh is the next level: a change to a module at level 2 affects the row
        // for level 3. Changes to items that aren't modules have already been left out, and a row
        // that isn't listed is skipped.
        const ModuleLeveledId next = {module->ShelterModuleFoundationId, module->CurrentLevel + 1};
        if (auto* entry = _list->ModulesMap->FindViewById(next)) _list->ModuleMapper->RefreshLockedState(next, *entry);
      },
      this);
}

std::shared_ptr<BuildModuleLevelMapper::ModuleMapper> ShelterModulesBuildListController::MakeModuleMapper(
    const meta::AccountContext& accountContext) {
  // The id and the data of a row are the same ModuleLeveledId, hence the function that returns its
  // argument.
  _list->ModulesMap = std::make_shared<KeyedMap<ModuleLeveledId, ModuleLeveledId, ModuleInListViewData>>(
      [](const ModuleLeveledId& module) { return module; });
  // The parts below take this map by reference, so it is owned by _list and must live as long as
  // they do.
  ModuleInListMap& map = *_list->ModulesMap;
  // Kept in _list as well as in the chain, because the guideline methods at the end call it
  // directly. The same goes for ModuleMapper and its locked state.
  _list->GuidelineMapper = std::make_shared<ModuleGuidelineMapper>(
      Object(), map,
      ModuleGuidelineMapper::Rules{
          .GetElementIdFromNotification = GetModuleFromNotification,
          .HasGuidelineCheck = [this](const ModuleLeveledId& module) { return HasModuleGuideline(module); }});
  _list->ModuleMapper = std::make_shared<ModuleInListMapper>(
      ModuleInListMapper::Services{.Repository = *_shelterModuleFoundationDataRepository,
                                   .ModuleProvider = *_shelterModulesManager,
                                   .CraftInfoProvider = *_craftManager,
                                   .AccountChecker = accountContext.Account(),
                                   .UiItemsManager = *_uiItemsManager,
                                   .PhotoStudio = *_photoStudioManager},
      _maxItemsCount);
  using Selection = SelectionController<ModuleLeveledId, ModuleLeveledId, ModuleInListViewData>;
  using Alerts = AlertMapper<ModuleLeveledId, ModuleLeveledId, ModuleInListViewData>;
  auto chain = std::make_shared<CompositeController<ModuleLeveledId, ModuleInListViewData>>();
  // The map goes in first, since the selection, guideline and alert parts are built on it and
  // HasModuleGuideline looks up rows there.
  chain->AddController(_list->ModulesMap)
      .AddController(
          std::make_shared<Selection>(map, _list->ViewData.SelectedModule, Selection::Options{.CanBeDeselected = true}))
      .AddController(_list->GuidelineMapper)
      .AddController(std::make_shared<Alerts>(
          map, *_alertNotificationManager,
          [this](const ModuleLeveledId& module) {
            // The same notification type that SelectModule deactivates, so opening a module clears
            // the mark on its row.
            return _alertNotificationManager->HasAlert<meta::BuildShelterModuleNotification>(module);
          }))
      .AddController(_list->ModuleMapper);
  return chain;
}

// Does nothing without a list, so it can be called twice. The order matters: events stop first,
// then the view lets go of ViewData, and then the list that owns ViewData is destroyed.
void ShelterModulesBuildListController::Shutdown() {
  if (!_list) return;
  _eventManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _modulesListView->Clear();
  _list.reset();
  _account = nullptr;
  _onModuleSelected = {};
}

// --- List of modules

void ShelterModulesBuildListController::UpdateWithDisplayList(std::span<const core::UniqueId> moduleDisplayList) {
  UpdateWithModules(_shelterModuleFoundationDataRepository->GetDataByIds(moduleDisplayList));
}

void ShelterModulesBuildListController::ShowAllModules() {
  UpdateWithModules(_shelterModuleFoundationDataRepository->GetAllData());
}

void ShelterModulesBuildListController::UpdateWithModules(
    const meta::IShelterModuleFoundationDataRepository::Rows& modules) {
  if (!_list) return;
  std::vector<core::UniqueId> ids;
  for (const auto& module : modules) ids.push_back(module->Id);
  // The same modules in the same order keep their rows, and just what depends on the account is
  // refreshed. The comparison includes order: A, B followed by B, A rebuilds the list.
  if (ids == _list->FoundationIds) {
    for (const auto& group : _list->ViewData.LevelsList.GetAll())
      group.View->Available.OnNext(_account->IsLevelReached(group.Data));
    for (const auto& [module, entry] : _list->ModulesMap->GetAll())
      _list->ModuleMapper->RefreshLockedState(module, *entry);
    return;
  }
  _list->FoundationIds = std::move(ids);
  // The view is cleared before its data and bound again after the list is filled, so it isn't
  // attached to a half-built list.
  _modulesListView->Clear();
  _list->ViewData.LevelsList.Clear();
  ListModulesByAccountLevel(modules, _list->ViewData.LevelsList);
  _modulesListView->Bind(_list->ViewData);
}

void ShelterModulesBuildListController::RefreshAllModules() {
  for (const auto& level : _list->ViewData.LevelsList.GetAll())
    for (const ModuleLeveledId& module : level.View->Modules.Map().GetAllIds()) level.View->Modules.Refresh(module);
}

// --- Selection

void ShelterModulesBuildListController::SelectModuleForBuildOrUpgrade(const core::UniqueId& moduleFoundationId) {
  if (!_list) return;
  const auto* module = _shelterModulesManager->TryGetShelterModuleComponent(moduleFoundationId);
  // A module that isn't built counts as level 0, so level 1 is selected; one at level 2 selects
  // level 3. Setting the value runs the same checks as a tap.
  _list->ViewData.SelectedModule.OnNext(ModuleLeveledId{moduleFoundationId, (module ? module->CurrentLevel : 0) + 1});
}

void ShelterModulesBuildListController::SelectModule(const ModuleLeveledId& module) {
  // Done before the checks, so the alert goes away even if opening is refused.
  _alertNotificationManager->DeactivateAlert<meta::BuildShelterModuleNotification>(module);
  if (TryOpen(module))
    _eventManager->Publish(meta::ShelterModuleInfoSelectedEventArgs(module.FoundationId, module.Level));
  else
    _list->ViewData.SelectedModule.OnNext(std::nullopt);
}

// Refuses when a required guideline points to another module, when the guideline manager rejects
// the element, or when the owner's callback returns false. The callback runs last, so it isn't
// called for a choice the guidelines have stopped.
bool ShelterModulesBuildListController::TryOpen(const ModuleLeveledId& module) {
  const auto guideline = _questGuidelineManager->GetShelterModuleGuidelineNotification();
  // HasModuleGuideline also activates a required guideline for its own module, so this has
  // happened before the element check below.
  if (guideline && !HasModuleGuideline(module) && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired) {
    _questGuidelineManager->ShowFollowGuidelineMessage(guideline.get());
    return false;
  }
  const ModuleInListViewData* entry = _list->ModulesMap->FindViewById(module);
  // A row without an element skips the check.
  const engine::SceneObject* element = entry ? entry->ElementObject.Get() : nullptr;
  if (element && !_questGuidelineManager->IsCorrectGuidelineUiElementInteraction(element, true)) return false;
  // No callback counts as consent.
  return !_onModuleSelected || _onModuleSelected(module);
}

void ShelterModulesBuildListController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  if (!value || !_list) return;
  _playerLevelView->SetLevel(_account->GetLevel(), false);
  // Each showing starts without a selection; the subscription ignores the empty value.
  _list->ViewData.SelectedModule.OnNext(std::nullopt);
  const auto guideline = _questGuidelineManager->GetShelterModuleGuidelineNotification();
  const auto module = guideline ? GetModuleFromNotification(*guideline) : std::nullopt;
  if (!module) return;
  if (const auto* entry = _list->ModulesMap->FindViewById(*module)) _modulesListView->ScrollTo(*entry);
}

// --- Guidelines

std::optional<ModuleLeveledId> ShelterModulesBuildListController::GetModuleFromNotification(
    const meta::AbstractQuestGuidelineNotificationData& notification) {
  // Other kinds of notification yield no module, which callers treat as no match.
  const auto* module = dynamic_cast<const meta::QuestShelterModuleGuidelineNotificationData*>(&notification);
  if (!module) return std::nullopt;
  return ModuleLeveledId{module->ShelterModuleFoundationId, module->ModuleLevel};
}

// More than a question: on a match with a required guideline it also makes the row's element the
// active one to follow. Shutdown withdraws that.
bool ShelterModulesBuildListController::HasModuleGuideline(const ModuleLeveledId& module) const {
  const auto guideline = _questGuidelineManager->GetShelterModuleGuidelineNotification();
  // An empty optional differs from every module, so an unsuitable notification ends here too.
  if (!guideline || GetModuleFromNotification(*guideline) != module) return false;
  const ModuleInListViewData* entry = _list->ModulesMap->FindViewById(module);
  // A match is still reported when the row isn't in the map; it just can't be made active.
  if (entry && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired)
    _questGuidelineManager->SetActiveFollowingGuideline(guideline, entry->ElementObject.Get(), *this);
  return true;
}

// May be asked before InitializeFrom or after Shutdown, and then gives null.
engine::SceneObject* ShelterModulesBuildListController::GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() {
  return _list ? _list->GuidelineMapper->GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() : nullptr;
}

void ShelterModulesBuildListController::SetGuidelineVisible(
    bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) {
  if (_list) _list->GuidelineMapper->SetGuidelineVisible(visible, notification);
}

}  // namespace ui
