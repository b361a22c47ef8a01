#pragma once

#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/operations/processing/CompositeOperation.h"

namespace items {

class DropItemOperation;
class Equipment;

// Two items change places, of which at least one is in a slot of a loadout. The other one may also lie in a container,
// or in the world: then the item from the slot is dropped.
//
// What would go to a dead character can be dropped instead; parts of the body always are. So is what is in slots that
// one of the two items locks.
class SwapItemsOperation final : public CompositeOperation {
 public:
  ENGINE_TYPE(SwapItemsOperation)
  SwapItemsOperation() = default;
  SwapItemsOperation(const core::UniqueId& originItemId, const core::UniqueId& targetItemId, bool forceDropItem)
      : TargetItemId(targetItemId), OriginItemId(originItemId), ForceDropItem(forceDropItem) {}

  core::UniqueId TargetItemId;  // on which the other one is dragged
  core::UniqueId OriginItemId;
  bool ForceDropItem = false;  // dead characters get nothing

  // Whether anybody could.
  static bool CanExecute(const core::UniqueId& originItemId, const core::UniqueId& targetItemId,
                         ItemsOperationContext& context);
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  void OnSuccess(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  struct Side;  // an item and its place

  bool FindSides(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, Side& first,
                 Side& second) const;
  // These two add steps, and tell whether the rules allow them as the items are now.
  bool PutFirst(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Side& first,
                const Side& second);
  bool PutSecond(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Side& first,
                 const Side& second);
  bool PutIntoSlotOf(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Side& moved,
                     const Side& replaced, ItemSlotAccess access);
  void Drop(std::shared_ptr<DropItemOperation> operation);

  std::vector<std::shared_ptr<DropItemOperation>> _drops;
};

}  // namespace items
