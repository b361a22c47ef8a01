#pragma once

#include <span>

#include "ui/crafting/CraftHubViewData.h"

namespace core {
class EventManager;
}
namespace meta {
class ShelterModulesManager;
}

namespace ui {

// Lists the modules of a block, and follows which of them is selected. Those that aren't built yet join when they are.
class ModulesListSelectionController final {
 public:
  // All of these have to outlive it.
  ModulesListSelectionController(core::EventManager& eventManager,
                                 const meta::ShelterModulesManager& shelterModulesManager,
                                 ModulesListViewData& modulesList)
      : _eventManager(eventManager), _shelterModulesManager(shelterModulesManager), _modulesList(modulesList) {}
  ~ModulesListSelectionController() { Clear(); }

  // The selected position stays, if the list still has it; else the first one is selected.
  void InitializeFrom(std::span<const core::UniqueId> foundationIds);
  // Follows nothing any more. The list stays as it is.
  void Clear();

  void SelectModuleWithFoundationId(const core::UniqueId& foundationId);

 private:
  void AddModuleItem(const core::UniqueId& foundationId);
  void SelectedModuleIndexChanged(std::optional<int32_t> index);
  void ShelterModuleChanged(const core::UniqueId& foundationId);

  core::EventManager& _eventManager;
  const meta::ShelterModulesManager& _shelterModulesManager;
  ModulesListViewData& _modulesList;
  engine::Subscription _selections;
};

}  // namespace ui
