/*
 * Declares what screens can ask of the shelter's generator and the class that answers from an
 * account's items. Queries return at once by value, while the two changes, switching a module's
 * connection and adding fuel, are tasks whose result comes from the operation processor.
 * InitializeFrom has to supply the account context before the queries can find anything.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace core {
class EventManager;
}
namespace items {
class Item;
}

namespace meta {

class AccountContext;

// The shelter's power generator, for the client's screens.
class IPowerGenerator {
 public:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;
  // The defaults, 0 of 0, also stand for a missing generator. An empty tank differs from that by a
  // MaxDurability above 0.
  struct FuelAmount {
    float Durability = 0;
    float MaxDurability = 0;
  };
  // Both are 0 when there is no generator.
  struct SocketsCount {
    int32_t ConnectedCount = 0;
    int32_t MaxSocketsCount = 0;
  };
  // Both are false for an unknown item and for one that is no shelter module.
  struct ModuleConnectionStatus {
    bool CanConnect = false;  // whether the module can use power at all
    bool Connected = false;
  };

  virtual ~IPowerGenerator() = default;

  // Disconnects a module that is connected.
  virtual engine::Task<OperationResult> TryConnectModule(const core::UniqueId& shelterModuleId) = 0;
  virtual FuelAmount GetFuelAmount() const = 0;
  virtual SocketsCount GetSocketsCount() const = 0;
  virtual bool IsPowerGeneratorBuilt() const = 0;
  // Takes the ids by value, so the task owns them and doesn't depend on the caller's vector while
  // it waits.
  virtual engine::Task<OperationResult> AddFuelToPowerGenerator(std::vector<core::UniqueId> itemIds) = 0;
  virtual ModuleConnectionStatus GetModuleConnectionStatus(const core::UniqueId& moduleItemId) const = 0;
  // The factor by which the module on that foundation crafts faster now.
  virtual float GetBoostCoefficient(const core::UniqueId& foundationId) const = 0;
};

// Screens can hold it as IPowerGenerator; InitializeFrom and IsModuleConnected are found only on
// this class.
class PowerGeneratorManager final : public IPowerGenerator, public engine::TaskOwner {
 public:
  // Both arguments have to outlive the manager.
  PowerGeneratorManager(items::IItemsOperationProcessor& itemsOperationProcessor, core::EventManager& eventManager)
      : _itemsOperationProcessor(itemsOperationProcessor), _eventManager(eventManager) {}
  // Called here because the members still exist in this body. When the destructor of TaskOwner
  // runs they are gone, and AddFuelToPowerGenerator uses _eventManager after its wait.
  ~PowerGeneratorManager() { EndTasks(); }

  // Before this call there is no generator.
  void InitializeFrom(std::shared_ptr<AccountContext> accountContext) { _accountContext = std::move(accountContext); }

  engine::Task<OperationResult> TryConnectModule(const core::UniqueId& shelterModuleId) override;
  FuelAmount GetFuelAmount() const override;
  SocketsCount GetSocketsCount() const override;
  bool IsPowerGeneratorBuilt() const override { return FindGenerator() != nullptr; }
  engine::Task<OperationResult> AddFuelToPowerGenerator(std::vector<core::UniqueId> itemIds) override;
  ModuleConnectionStatus GetModuleConnectionStatus(const core::UniqueId& moduleItemId) const override;
  float GetBoostCoefficient(const core::UniqueId& foundationId) const override;
  bool IsModuleConnected(const core::UniqueId& foundationId) const;

 private:
  // Null without a context or a generator; the fuel, socket and built queries all start from it.
  const items::Item* FindGenerator() const;

  items::IItemsOperationProcessor& _itemsOperationProcessor;
  core::EventManager& _eventManager;
  // Shared ownership keeps the account's data alive as long as the manager refers to it.
  std::shared_ptr<AccountContext> _accountContext;
};

}  // namespace meta
