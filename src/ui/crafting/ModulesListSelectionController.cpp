/*
 * Fills the list of a block's built modules and turns the selected index into the id of that
 * module's present item. InitializeFrom subscribes to the selection and to upgrade events, and
 * both can lead to SelectedModuleIndexChanged, which alone publishes the item's id. The
 * subscriptions capture this, so Clear has to end them before the object goes.
 */
#include "ui/crafting/ModulesListSelectionController.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/shelter/ShelterEvents.h"

namespace ui {

void ModulesListSelectionController::InitializeFrom(std::span<const core::UniqueId> foundationIds) {
  // Ends the old subscriptions first, so that emptying and refilling the list can't run the
  // handlers halfway through.
  Clear();
  _foundationIds.assign(foundationIds.begin(), foundationIds.end());
  _modulesList.Modules.Clear();
  for (const core::UniqueId& foundationId : foundationIds) AddModuleItem(foundationId);
  _selections = _modulesList.SelectedModuleIndex.Subscribe(
      [this](const std::optional<int32_t>& index) { SelectedModuleIndexChanged(index); });
  _eventManager.Subscribe<meta::ShelterModuleUpgradeEventArgs>(
      [this](const meta::ShelterModuleUpgradeEventArgs& upgrade) {
        ShelterModuleChanged(upgrade.ShelterModuleFoundationId);
      },
      this);
  // The index may be the same as before although the list is new, so it is sent again to look up
  // the item anew.
  _modulesList.SelectedModuleIndex.OnNext(_modulesList.SelectedModuleIndex.Value());
}

void ModulesListSelectionController::Clear() {
  _eventManager.UnsubscribeByKey(this);
  _selections.End();
}

void ModulesListSelectionController::AddModuleItem(const core::UniqueId& foundationId) {
  const auto* module = _shelterModulesManager.TryGetShelterModuleComponent(foundationId);
  if (module && module->IsModuleBuilt()) _modulesList.Modules.Add(foundationId);
}

// An empty index, an index that the list lacks and a foundation without an item all publish an
// empty id, so that no stale id remains.
void ModulesListSelectionController::SelectedModuleIndexChanged(std::optional<int32_t> index) {
  const auto* entry = index ? _modulesList.Modules.Map().FindById(*index) : nullptr;
  const items::Item* module = entry ? _shelterModulesManager.TryGetShelterModuleByFoundationId(entry->Data) : nullptr;
  _modulesList.SelectedModuleItemId.OnNext(module ? std::optional(module->Id()) : std::nullopt);
}

void ModulesListSelectionController::SelectModuleWithFoundationId(const core::UniqueId& foundationId) {
  if (const auto index = _modulesList.Modules.Map().TryFindId(foundationId))
    _modulesList.SelectedModuleIndex.OnNext(index);
}

void ModulesListSelectionController::ShelterModuleChanged(const core::UniqueId& foundationId) {
  if (std::ranges::find(_foundationIds, foundationId) == _foundationIds.end()) return;  // it belongs to another list
  const auto index = _modulesList.Modules.Map().TryFindId(foundationId);
  // A foundation of the block that isn't listed yet gets its chance here, but AddModuleItem still
  // leaves it out unless it is built.
  if (!index) return AddModuleItem(foundationId);
  _modulesList.Modules.Refresh(*index);
  // The upgrade may have replaced the module's item.
  if (index == _modulesList.SelectedModuleIndex.Value()) SelectedModuleIndexChanged(index);
}

}  // namespace ui
