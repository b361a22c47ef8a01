/*
 * Counts down the processes of items and hands the result operation of each finished one to the
 * operation processor. The item manager's events keep the set of ids up to date, and SparseTick
 * works through a copy of it.
 */
#include "items/operations/processing/ProcessRunner.h"

#include "engine/log/Log.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ProcessRunner");

ProcessRunner::ProcessRunner(IItemsManager& itemsManager, IItemsOperationProcessor& itemsOperationProcessor)
    : _itemsManager(itemsManager), _itemsOperationProcessor(itemsOperationProcessor) {
  _itemAdded = itemsManager.ItemAdded().Subscribe([this](const Item& item) {
    if (item.HasComponent<ProcessOwnerComponent>() && !_processOwners.Add(item.Id()))
      kLog.Error("Item with id {0} is already registered", item.Id());
  });
  _itemRemoved = itemsManager.ItemRemoved().Subscribe([this](Item& item) {
    // Erase is true only for registered items, which have the component. Removal drops a running
    // process without executing its result.
    if (_processOwners.Erase(item.Id())) item.GetComponent<ProcessOwnerComponent>()->ResetProcess();
  });
}

void ProcessRunner::SparseTick(float deltaTime) {
  const std::vector<core::UniqueId> owners(_processOwners.begin(), _processOwners.end());  // results may change the set
  // The result of an earlier owner may have removed this item, so each id is looked up again.
  for (const core::UniqueId& itemId : owners)
    if (Item* item = _itemsManager.Find(itemId)) Tick(*item->GetComponent<ProcessOwnerComponent>(), deltaTime);
}

void ProcessRunner::Tick(ProcessOwnerComponent& owner, float deltaTime) {
  if (!owner.Process) return;
  owner.Process->DurationLeft -= deltaTime;
  // With ticks of 1 second, a process of 2.5 seconds goes to 1.5, 0.5 and -0.5, and ends at the
  // third tick.
  if (owner.Process->DurationLeft > 0) return;
  // Taken before the reset, which ends the process that holds it. Executing comes last, because
  // the result may remove the owner or start its next process.
  const ItemOperationPtr result = owner.Process->GetResultOperation;
  owner.ResetProcess();
  if (result) _itemsOperationProcessor.Execute(result);
}

}  // namespace items
