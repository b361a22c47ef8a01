/*
 * Keeps a scrollable list of shelter modules with one selected module, and decides which rows are
 * shown, marked and pointed at. Opening the list subscribes to notifications and builds the rows;
 * a tap on a row goes through SelectModule, where a guideline or a callback can refuse it. Rows
 * are found by foundation id, and the selection, display list and sorting are kept apart from
 * them, so RefreshViews can rebuild the rows and apply this state again. InjectFrom has to run
 * before everything else, because the managers are used without null checks.
 */
#include "ui/construction/ShelterModulesListController.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/construction/ShelterModuleInListController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"

namespace ui {

void ShelterModulesListController::Describe(engine::TypeBuilder<ShelterModulesListController>& t) {
  using Self = ShelterModulesListController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_listController", &Self::_listController);
  t.Field("_scrollRect", &Self::_scrollRect);
  t.Field("_autoScrollTo", &Self::_autoScrollTo);
  t.Field("_questGuidelineUiElements", &Self::_questGuidelineUiElements);
}

void ShelterModulesListController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _listController.SetContainer(scope);
  scope.Get(_shelterModulesManager, _eventManager, _questGuidelineManager, _alertNotificationManager);
}

// Repeats the unsubscribing of OnAfterClose, because the list may still be open here and the
// subscribed lambdas hold a plain `this`.
void ShelterModulesListController::Shutdown() {
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _listController.Clear();
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
}

// --- Opening and closing

void ShelterModulesListController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  if (!value) return;
  UpdateAlerts();
  UpdateGuidelines();
}

// Subscribes with `this` as the key, which OnAfterClose and Shutdown use to remove all these
// subscriptions at once. A new subscription under another key would outlive the list.
void ShelterModulesListController::OnBeforeOpen() {
  _alertNotificationManager->Subscribe(
      [this] {
        UpdateAlerts();
        UpdateGuidelines();
      },
      this, false);
  _eventManager->Subscribe<meta::AlertNotificationEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  // Only sets the flag, so several such events before the next update cost one pass over the rows.
  _eventManager->Subscribe<core::OutOfFuelInGeneratorEventArgs>([this](const auto&) { SetSelectedModuleAsDirty(); },
                                                                this);
  InitializeViews();
  if (engine::ScrollView* scroll = _scrollRect.Get()) scroll->SetNormalizedPosition({0, 1});
}

void ShelterModulesListController::OnAfterClose() {
  _alertNotificationManager->UnsubscribeByKey(this);
  _eventManager->UnsubscribeByKey(this);
}

// Refuses to hide the list while it holds a guideline that the player must follow, as the element
// to tap would vanish.
bool ShelterModulesListController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

// --- List of modules

ShelterModuleInListController& ShelterModulesListController::Row(int32_t index) const {
  // Neither the entry nor its controller is checked, so the index has to be below Count().
  return *_listController.Get(index)->Find<ShelterModuleInListController>();
}

ShelterModuleInListController* ShelterModulesListController::FindRow(const core::UniqueId& foundationId) const {
  for (int32_t i = 0; i < _listController.Count(); ++i)
    if (Row(i).ModuleFoundationId() == foundationId) return &Row(i);
  return nullptr;
}

// Builds the rows anew and sets neither the selection mark nor the display list's filter.
// UpdateSelectedModule and UpdateWithDisplayList do that afterwards.
void ShelterModulesListController::InitializeViews() {
  _listController.Clear();
  for (const items::Item& item : _shelterModulesManager->GetAllShelterModules()) {
    const auto* module = item.GetComponent<items::ShelterModuleComponent>();
    // A module without a component or a known foundation gets no row, so FindRow returns null for
    // it.
    if (!module || !_shelterModulesManager->TryGetShelterModuleFoundation(module->ShelterModuleFoundationId)) continue;
    _listController.Add().Find<ShelterModuleInListController>()->InitializeFrom(
        item, [this](const core::UniqueId& foundationId) { SelectModule(foundationId); }, _options.ShowPowerSwitcher,
        _options.OnPowerSwitchCallback);
  }
}

// Forgets the display list, so that RefreshViews won't apply it again. The rows keep the order
// that the last display list gave them.
void ShelterModulesListController::ShowAllModules() {
  _moduleDisplayList.reset();
  for (int32_t i = 0; i < _listController.Count(); ++i) Row(i).View().SetVisible(true);
}

// Hides all rows, then shows and places the listed ones in sorted order. An empty list means all
// modules, and in that case nothing is selected automatically.
void ShelterModulesListController::UpdateWithDisplayList(std::vector<core::UniqueId> moduleDisplayList,
                                                         bool firstModuleAutoSelection) {
  if (moduleDisplayList.empty()) return ShowAllModules();
  // The default is stored, so it also holds for later calls until SetModuleSorting replaces it.
  if (!_moduleSorting) _moduleSorting = ModuleSorting{.SortBuild = true};
  _moduleDisplayList = _moduleSorting->SortModules(std::move(moduleDisplayList), *_shelterModulesManager);
  for (int32_t i = 0; i < _listController.Count(); ++i) Row(i).View().SetVisible(false);
  core::UniqueId firstShown;
  size_t place = 0;
  for (const core::UniqueId& foundationId : *_moduleDisplayList) {
    const ShelterModuleInListController* row = FindRow(foundationId);
    // An id without a row uses up no place: for A, B, C where B has no row, A gets index 0 and C
    // gets index 1.
    if (!row) continue;
    // Takes the first module that has a row, not the first in the list. If none has one, the id
    // stays empty and SelectModule below clears the selection.
    if (place == 0) firstShown = foundationId;
    row->View().SetVisible(true);
    row->Object().SetSiblingIndex(place++);
  }
  if (!firstModuleAutoSelection) return;
  // A selection that is still listed is kept. Its rows are updated all the same, because after
  // RefreshViews they are new and have no mark yet.
  if (std::ranges::find(*_moduleDisplayList, _selectedModuleFoundationId) == _moduleDisplayList->end())
    SelectModule(firstShown);
  else
    UpdateSelectedModule();
}

// Rebuilds the rows first, since alerts, guidelines and the display list all work on existing
// rows.
void ShelterModulesListController::RefreshViews(bool autoSelectModule, bool sendSelectedEvent) {
  const core::UniqueId formerSelection = _selectedModuleFoundationId;
  InitializeViews();
  UpdateAlerts();
  UpdateGuidelines();
  if (_moduleDisplayList) UpdateWithDisplayList(std::vector(*_moduleDisplayList), autoSelectModule);
  // If the selection has changed, SelectModule has already published the event, and a second one
  // would tell listeners twice.
  if (sendSelectedEvent && _selectedModuleFoundationId == formerSelection)
    _eventManager->Publish(meta::ShelterModuleInfoSelectedEventArgs(_selectedModuleFoundationId));
}

std::vector<core::UniqueId> ShelterModulesListController::ModuleSorting::SortModules(
    std::vector<core::UniqueId> modules, const meta::ShelterModulesManager& shelterModulesManager) const {
  // Each criterion weighs more than all after it together.
  const auto rank = [&](const core::UniqueId& foundationId) {
    const auto* module = shelterModulesManager.TryGetShelterModuleComponent(foundationId);
    // Below 0, the rank of a module that meets no criterion, so missing modules sort behind it.
    if (!module) return -1;
    // With all four fields set, a built module that meets nothing else gets 8 and still precedes
    // an unbuilt one with 4 + 2 + 1 = 7. A field that isn't set adds 0 for all modules.
    return (SortBuild && module->IsModuleBuilt() ? 8 : 0) +
           (SortCanBuild && shelterModulesManager.CanStartBuild(*module) ? 4 : 0) +
           (SortUnlockRequirementForBuild && shelterModulesManager.CheckUnlockRequirement(*module) ? 2 : 0) +
           (SortHasResourcesForBuild && shelterModulesManager.CheckRequiredItems(*module) ? 1 : 0);
  };
  // The rank is worked out again for each comparison, so the checks in it must not change their
  // results during the sort.
  std::ranges::stable_sort(modules, std::ranges::greater(), rank);
  return modules;
}

// --- Selected module

core::UniqueId ShelterModulesListController::FindModuleId(const core::UniqueId& foundationId) const {
  const items::Item* item = _shelterModulesManager->TryGetShelterModuleByFoundationId(foundationId);
  // Callbacks get an empty module id, with a valid foundation id, for a module that isn't in the
  // shelter.
  return item ? item->Id() : core::UniqueId::Empty;
}

// Selecting the current module again does nothing: no callback is asked and no event is published.
void ShelterModulesListController::SelectModule(const core::UniqueId& moduleFoundationId) {
  if (moduleFoundationId == _selectedModuleFoundationId) return;
  const auto guideline = _questGuidelineManager->GetShelterModuleGuidelineNotification();
  // A required guideline blocks each module but its own. Clearing the selection is blocked too, as
  // an empty id differs from the guideline's.
  if (guideline && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired &&
      guideline->ShelterModuleFoundationId != moduleFoundationId)
    return _questGuidelineManager->ShowFollowGuidelineMessage(guideline.get());

  // Set before the callback runs, so that code called from it already reads the new selection. A
  // refusal puts the former one back.
  const core::UniqueId formerSelection = std::exchange(_selectedModuleFoundationId, moduleFoundationId);
  // Clearing the selection doesn't ask the callback, so it can't be refused there.
  if (!_options.OnModuleSelected || moduleFoundationId.IsEmpty() ||
      _options.OnModuleSelected(FindModuleId(moduleFoundationId), moduleFoundationId)) {
    const auto* module = _shelterModulesManager->TryGetShelterModuleComponent(moduleFoundationId);
    _eventManager->Publish(
        meta::ShelterModuleInfoSelectedEventArgs(moduleFoundationId, module ? module->CurrentLevel : 1));
  } else {
    _selectedModuleFoundationId = formerSelection;
  }
  // Also needed after a refusal, so that the rows' marks match the restored selection.
  UpdateSelectedModule();
}

void ShelterModulesListController::UpdateSelectedModuleIfDirty() {
  // The flag is cleared before the update, so a request made during the update isn't lost but
  // leads to another pass.
  if (std::exchange(_isDirtySelectedModule, false)) UpdateSelectedModule();
}

// Updates the state of all rows, not just the selected one, which is why the dirty flag also
// serves for changes such as missing fuel.
void ShelterModulesListController::UpdateSelectedModule() {
  for (int32_t i = 0; i < _listController.Count(); ++i) {
    Row(i).SetSelected(Row(i).ModuleFoundationId() == _selectedModuleFoundationId);
    Row(i).UpdateCurrentState();
  }
  if (_selectedModuleFoundationId.IsEmpty()) return;
  // The callback returns true if it removed an alert, and only then do the rows' alert marks have
  // to be worked out again.
  if (_options.OnAlertDeactivation &&
      _options.OnAlertDeactivation(FindModuleId(_selectedModuleFoundationId), _selectedModuleFoundationId))
    UpdateAlerts();
  UpdateGuidelines();
}

// --- Alerts and guidelines

void ShelterModulesListController::UpdateAlerts() const {
  for (int32_t i = 0; i < _listController.Count(); ++i) {
    const ShelterModuleInListController& row = Row(i);
    // A hidden row keeps its former mark until this runs while the row is visible.
    if (!row.IsVisible()) continue;
    const bool hasAlert =
        _options.OnHasAlertCheck && _options.OnHasAlertCheck(row.ModuleId(), row.ModuleFoundationId());
    row.View().SetAlertVisible(hasAlert && _options.ShowAlerts);
    if (hasAlert) row.View().PlayAlertAnimation();
  }
}

// Points at rows only while the selected module has no guideline of its own. Once it has one, the
// player is at the right module, and the elements in _questGuidelineUiElements are used instead.
void ShelterModulesListController::UpdateGuidelines() {
  // Nothing is lost by leaving here, since SetVisible(true) calls this method again.
  if (!IsVisible()) return;
  const bool selectedHasGuideline =
      _questGuidelineManager->HasShelterModuleGuidelineNotification(_selectedModuleFoundationId);
  // Cleared before the loop, so that no guideline from an earlier state stays active if no row
  // sets one now.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  for (int32_t i = 0; i < _listController.Count(); ++i) {
    const ShelterModuleInListController& row = Row(i);
    const auto guideline = _questGuidelineManager->GetShelterModuleGuidelineNotification(row.ModuleFoundationId());
    row.View().SetGuidelineVisible(guideline && !selectedHasGuideline);
    if (!guideline) continue;
    if (ScrollViewAutoScrollTo* scroll = _autoScrollTo.Get())
      scroll->ScrollToWithDelay(*engine::RectTransform::Of(row.Object()),
                                {.Position = ScrollToOptions::ClampPosition::Center}, 1, 0);
    if (!selectedHasGuideline && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired)
      _questGuidelineManager->SetActiveFollowingGuideline(guideline, &row.Object(), *this);
  }
  // Cleared in both cases; otherwise the elements would keep their guidelines after the player
  // selects a module without one.
  QuestGuidelineManager::ClearUiElementsGuidelinesObsolete(_questGuidelineUiElements);
  if (selectedHasGuideline)
    _questGuidelineManager->UpdateUiElementsGuidelinesObsolete(_questGuidelineUiElements, *this);
}

}  // namespace ui
