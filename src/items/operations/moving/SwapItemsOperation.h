#pragma once

#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/operations/processing/CompositeOperation.h"

namespace items {

class DropItemOperation;
class Equipment;

// Swaps two items, of which at least one is in a slot of an equipment. The other one may also be in a container, or in
// the world: then the item from the slot is dropped.
//
// Items for a dead character can be dropped instead; body parts always are. Items in slots that one of the two items
// locks are dropped, too. Between raids there is no ground: such a swap is refused.
class SwapItemsOperation final : public CompositeOperation {
 public:
  ENGINE_TYPE(SwapItemsOperation)
  SwapItemsOperation() = default;
  SwapItemsOperation(const core::UniqueId& originItemId, const core::UniqueId& targetItemId, bool forceDropItem)
      : TargetItemId(targetItemId), OriginItemId(originItemId), ForceDropItem(forceDropItem) {}

  core::UniqueId TargetItemId;  // the item on which the player has dropped the other
  core::UniqueId OriginItemId;
  bool ForceDropItem = false;  // drops items instead of giving them to a dead character

  // Whether any player could swap the items.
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
  // Both functions add steps, and return whether the rules allow these steps in the current state.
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
