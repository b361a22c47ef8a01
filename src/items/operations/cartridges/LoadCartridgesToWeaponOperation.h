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

// A character reloads a firearm that is fed with cartridges. A battle server starts it at each step of the reloading;
// the client repeats it.
class LoadCartridgesToWeaponOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(LoadCartridgesToWeaponOperation)

  struct CartridgeInfo {
    ENGINE_RECORD(CartridgeInfo)
    core::UniqueId ItemId;  // a stack
    int32_t CartridgesToLoadCount = 0;
  };

  LoadCartridgesToWeaponOperation() = default;
  LoadCartridgesToWeaponOperation(const core::UniqueId& destinationWeaponId,
                                  std::vector<CartridgeInfo> cartridgesToLoad)
      : DestinationWeaponId(destinationWeaponId), CartridgesToLoad(std::move(cartridgesToLoad)) {}

  core::UniqueId DestinationWeaponId;
  // What the server has done: how many were loaded, and how many are in the magazine since.
  int32_t LoadedCartridgesCount = 0;
  int32_t DestinationMagazineCartridgesCount = 0;
  std::vector<CartridgeInfo> CartridgesToLoad;  // in this order; at least one of each

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;  // throws
  // When one stack can't be loaded, it fails; what came from those before it stays in the magazine.
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context, core::RevertStack& undo) const;
  bool ExecuteForItem(ItemsOperationContext& context, const CartridgeInfo& info, core::RevertStack& undo) const;
};

}  // namespace items
