#pragma once

#include <utility>
#include <vector>

#include "core/time/SparseUpdateManager.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "ui/crafting/CraftHubViewData.h"

namespace battle {
struct MessageBoxConfiguration;
}
namespace core {
class EventManager;
}
namespace meta {
class IPowerGenerator;
}

namespace ui {

class IItemsChecker;
class MultipleItemsSelectionController;
class UiManager;

// The panel of the shelter's generator: the player connects the selected module to the generator, and adds fuel.
// Without a generator, the panel shows an empty tank, and the rest stays unchanged.
class PowerGeneratorController final : public core::ISparseTickable, public engine::TaskOwner {
 public:
  // All services have to outlive the controller.
  struct Services {
    meta::IPowerGenerator& PowerGenerator;
    ui::UiManager& UiManager;
    core::EventManager& EventManager;
    IItemsChecker& ItemsChecker;
    MultipleItemsSelectionController& ItemsSelectionController;  // lets the player choose fuel
    const battle::MessageBoxConfiguration& NoFuelMessage;
    const battle::MessageBoxConfiguration& TankIsFullMessage;
  };
  PowerGeneratorController(const Services& services, PowerGeneratorViewData& viewData,
                           Property<std::optional<core::UniqueId>>& selectedModule);
  ~PowerGeneratorController() override;

  // Follows the selected module until Clear.
  void InitializeFrom();
  void Clear();

  int32_t GetUpdateFrequencyPerSecond() const override { return 1; }
  void SparseTick(float deltaTime) override;

 private:
  void UpdateFuelAmount();
  void UpdateGeneratorConnectionStatus();
  engine::Task<> ConnectCurrentModule();
  void AddFuelToGenerator();
  engine::Task<> AddFuel(std::vector<core::UniqueId> selectedItems);

  const Services _services;
  PowerGeneratorViewData& _viewData;
  Property<std::optional<core::UniqueId>>& _selectedModule;
  bool _isGeneratorBuilt = false;
  std::pair<float, float> _shownFuel = {-1, -1};  // the fuel in the tank, and the tank's capacity
  engine::Subscription _selections;
  const engine::Subscription _connecting;
  const engine::Subscription _addingFuel;
};

}  // namespace ui
