/*
 * Links item processes to the operation processor: subscriptions collect the ids of items that can
 * own a process, and a periodic tick counts these processes down.
 */
#pragma once

#include "core/time/SparseUpdateManager.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/model/IItemsManager.h"

namespace items {

class IItemsOperationProcessor;

// Advances the processes that items of a session run, and executes their results.
class ProcessRunner final : public core::ISparseTickable {
 public:
  ProcessRunner(IItemsManager& itemsManager, IItemsOperationProcessor& itemsOperationProcessor);

  // Durations are therefore checked about once a second, and a process can end up to a tick late.
  int32_t GetUpdateFrequencyPerSecond() const override { return 1; }
  void SparseTick(float deltaTime) override;

 private:
  void Tick(ProcessOwnerComponent& owner, float deltaTime);

  // Both references have to outlive the runner.
  IItemsManager& _itemsManager;
  IItemsOperationProcessor& _itemsOperationProcessor;
  engine::OrderedSet<core::UniqueId> _processOwners;
  // The callbacks of both subscriptions capture `this`, so they must not run after the runner is
  // gone.
  engine::Subscription _itemAdded;
  engine::Subscription _itemRemoved;
};

}  // namespace items
