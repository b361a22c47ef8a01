/*
 * Publishes the generator's fuel and its connection to the selected module, and carries out the
 * player's two actions, connecting and refuelling. SparseTick polls the fuel, while the connection
 * is read again when the selection changes, when the fuel runs out and after an action. The
 * subscriptions to the actions last as long as the controller; InitializeFrom and Clear only
 * switch the handling of the selection and of the fuel event.
 */
#include "ui/crafting/PowerGeneratorController.h"

#include <cmath>

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/base/TextFormat.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/UsageComponents.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

PowerGeneratorController::PowerGeneratorController(const Services& services, PowerGeneratorViewData& viewData,
                                                   Property<std::optional<core::UniqueId>>& selectedModule)
    : _services(services),
      _viewData(viewData),
      _selectedModule(selectedModule),
      _connecting(viewData.ConnectModule.Subscribe([this](const Unit&) { ConnectCurrentModule(); })),
      _addingFuel(viewData.AddFuel.Subscribe([this](const Unit&) { AddFuelToGenerator(); })) {
  // Stays until there are both a generator and a selected module, since
  // UpdateGeneratorConnectionStatus returns early without them.
  viewData.ConnectedModulesCount.OnNext("0/0");
  UpdateFuelAmount();
}

PowerGeneratorController::~PowerGeneratorController() {
  // ConnectCurrentModule and AddFuel use members after they have waited, so these tasks have to
  // end while the members still exist.
  EndTasks();
  Clear();
}

void PowerGeneratorController::InitializeFrom() {
  // Without this, a second call would register the event handler again beside the first one.
  Clear();
  _services.EventManager.Subscribe<core::OutOfFuelInGeneratorEventArgs>(
      [this](const auto&) { UpdateGeneratorConnectionStatus(); }, this);
  _selections = _selectedModule.Subscribe([this](const auto&) { UpdateGeneratorConnectionStatus(); });
  UpdateGeneratorConnectionStatus();
}

void PowerGeneratorController::Clear() {
  _services.EventManager.UnsubscribeByKey(this);
  _selections.End();
}

// --- Fuel and connections

void PowerGeneratorController::SparseTick(float) {
  UpdateFuelAmount();
  // None of the subscriptions reports a newly built generator, so each tick looks for it until it
  // is found. From then on the flag spares the query.
  if (!_isGeneratorBuilt && _services.PowerGenerator.IsPowerGeneratorBuilt()) UpdateGeneratorConnectionStatus();
}

void PowerGeneratorController::UpdateFuelAmount() {
  const auto [fuel, maxFuel] = _services.PowerGenerator.GetFuelAmount();
  // Skips the formatting and the notifications when nothing has changed. The first call gets
  // through because _shownFuel starts with negative amounts.
  if (_shownFuel == std::pair(fuel, maxFuel)) return;
  _shownFuel = {fuel, maxFuel};
  _viewData.FuelAmount.OnNext(engine::Format("{0:0}/{1}", fuel, maxFuel));
  // A tank with 30 of 120 gives 25. A capacity of zero gives 0 and avoids the division.
  _viewData.FuelLevelPercent.OnNext(maxFuel > 0 ? fuel * 100 / maxFuel : 0);
}

void PowerGeneratorController::UpdateGeneratorConnectionStatus() {
  const std::optional<core::UniqueId>& moduleId = _selectedModule.Value();
  // Stored before the early return, so that SparseTick can stop looking for the generator even
  // while no module is selected.
  _isGeneratorBuilt = _services.PowerGenerator.IsPowerGeneratorBuilt();
  if (!moduleId || !_isGeneratorBuilt) return;
  const auto [connectedCount, maxCount] = _services.PowerGenerator.GetSocketsCount();
  _viewData.ConnectedModulesCount.OnNext(engine::Format("{0}/{1}", connectedCount, maxCount));
  const auto [canConnect, connected] = _services.PowerGenerator.GetModuleConnectionStatus(*moduleId);
  _viewData.GeneratorAvailable.OnNext(canConnect);
  _viewData.IsConnectedToGenerator.OnNext(connected);
}

// --- Player actions

engine::Task<> PowerGeneratorController::ConnectCurrentModule() {
  const std::optional<core::UniqueId> moduleId = _selectedModule.Value();
  if (!moduleId) co_return;
  auto operation = _services.PowerGenerator.TryConnectModule(*moduleId);
  co_await ExecuteForScreen(_services.UiManager, std::move(operation));
  // Reads the selection afresh, since the player may have chosen another module during the wait;
  // the panel then shows the status of that one.
  UpdateGeneratorConnectionStatus();
  UpdateFuelAmount();
}

// Tells whether an item holds fuel. Emptied cans stay in the stash, but don't count.
static bool IsFuel(const items::Item& item) {
  const auto* fuel = item.GetComponent<items::DurabilityComponent>();
  return item.HasComponent<items::FuelComponent>() && fuel && fuel->Durability() > 0;
}

void PowerGeneratorController::AddFuelToGenerator() {
  if (!_services.PowerGenerator.IsPowerGeneratorBuilt())
    return _services.UiManager.ShowMessageBox(items::ErrorInfo(items::ErrorCodes::NoPowerGenerator), true);
  // The amount is rounded to whole units before the comparison: with a capacity of 100, a tank at
  // 99.6 counts as full, while one at 99.4 still takes fuel.
  const auto [amount, capacity] = _services.PowerGenerator.GetFuelAmount();
  // Compares the shown amount: a connected module burns some fuel at once.
  if (std::round(amount) >= capacity) return _services.UiManager.ShowMessageBox(_services.TankIsFullMessage, {});
  MultipleItemsSelectionController::Items fuel;
  for (items::Item* item : _services.ItemsChecker.GetItems(ItemsCollectionType::All))
    if (IsFuel(*item)) fuel.push_back(item->shared_from_this());
  if (fuel.empty()) return _services.UiManager.ShowMessageBox(_services.NoFuelMessage, {});

  MultipleItemsSelectionController& picker = _services.ItemsSelectionController;
  // Copied before the next call moves the list away.
  const core::UniqueId first = fuel.front()->Id();
  picker.InitializeFrom(std::move(fuel), 1, MultipleItemsSelectionController::Selection::AllowPartial,
                        [&picker] { picker.SetVisible(false); });
  picker.SetPreselectedItems(std::span(&first, 1));
  picker.SetOnConfirmClick([this](const std::vector<core::UniqueId>& selected) { AddFuel(selected); });
  picker.Open();
}

// Takes the ids by value, because the coroutine can outlast the callback that started it, and a
// reference to the callback's argument would dangle after the wait.
engine::Task<> PowerGeneratorController::AddFuel(std::vector<core::UniqueId> selectedItems) {
  auto operation = _services.PowerGenerator.AddFuelToPowerGenerator(std::move(selectedItems));
  co_await ExecuteForScreen(_services.UiManager, std::move(operation));
  // The picker is hidden only after the wait, not as soon as the player confirms.
  _services.ItemsSelectionController.SetVisible(false);
  UpdateGeneratorConnectionStatus();  // a generator that was empty works again
  UpdateFuelAmount();
}

}  // namespace ui
