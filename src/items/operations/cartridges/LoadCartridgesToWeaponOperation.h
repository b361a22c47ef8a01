#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace core {
class RevertStack;
}

namespace items {

// A character reloads a firearm with loose cartridges. A battle server starts the operation at each step of the
// reloading; the client repeats it.
class LoadCartridgesToWeaponOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(LoadCartridgesToWeaponOperation)

  struct CartridgeInfo {
    ENGINE_RECORD(CartridgeInfo)
    core::UniqueId ItemId;  // the stack of cartridges
    int32_t CartridgesToLoadCount = 0;
  };

  LoadCartridgesToWeaponOperation() = default;
  LoadCartridgesToWeaponOperation(const core::UniqueId& destinationWeaponId,
                                  std::vector<CartridgeInfo> cartridgesToLoad)
      : DestinationWeaponId(destinationWeaponId), CartridgesToLoad(std::move(cartridgesToLoad)) {}

  core::UniqueId DestinationWeaponId;
  // The server's result: the number of loaded cartridges, and how many the magazine has now.
  int32_t LoadedCartridgesCount = 0;
  int32_t DestinationMagazineCartridgesCount = 0;
  std::vector<CartridgeInfo> CartridgesToLoad;  // stacks to load from, in this order; at least one cartridge each

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;  // throws
  // Fails when a stack can't be loaded; cartridges of earlier stacks stay in the magazine.
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context, core::RevertStack& undo) const;
  bool ExecuteForItem(ItemsOperationContext& context, const CartridgeInfo& info, core::RevertStack& undo) const;
};

}  // namespace items
