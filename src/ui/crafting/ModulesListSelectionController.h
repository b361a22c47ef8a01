#pragma once

#include <span>
#include <vector>

#include "ui/crafting/CraftHubViewData.h"

namespace core {
class EventManager;
}
namespace meta {
class ShelterModulesManager;
}

namespace ui {

// Lists the modules of a block, and keeps track of the selected module. New modules are added once they are built.
class ModulesListSelectionController final {
 public:
  // All arguments have to outlive this object.
  ModulesListSelectionController(core::EventManager& eventManager,
                                 const meta::ShelterModulesManager& shelterModulesManager,
                                 ModulesListViewData& modulesList)
      : _eventManager(eventManager), _shelterModulesManager(shelterModulesManager), _modulesList(modulesList) {}
  ~ModulesListSelectionController() { Clear(); }

  // Keeps the selected position if the list still has it, else selects the first module.
  void InitializeFrom(std::span<const core::UniqueId> foundationIds);
  // Ends the updates of the list, which stays as it is.
  void Clear();

  void SelectModuleWithFoundationId(const core::UniqueId& foundationId);

 private:
  void AddModuleItem(const core::UniqueId& foundationId);
  void SelectedModuleIndexChanged(std::optional<int32_t> index);
  void ShelterModuleChanged(const core::UniqueId& foundationId);

  core::EventManager& _eventManager;
  const meta::ShelterModulesManager& _shelterModulesManager;
  ModulesListViewData& _modulesList;
  std::vector<core::UniqueId> _foundationIds;  // of the block, also those that are not built yet
  engine::Subscription _selections;
};

}  // namespace ui
