/*
 * Takes durability off an item, removes the item when nothing is left, and can undo both on the
 * client. Execute makes all its checks before the first change and then keeps the old durability
 * and, if need be, the removed item. RevertLocally relies on these two and brings the item back
 * before it sets the durability. The flag _executed ties the calls together: a local run has to be
 * reverted before the next one.
 */
#include "items/operations/repair/DecreaseDurabilityItemOperation.h"

#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("DecreaseDurabilityItemOperation");

void DecreaseDurabilityItemOperation::Describe(engine::TypeBuilder<DecreaseDurabilityItemOperation>& t) {
  t.TypeId("DecreaseDurabilityItemOperation").Base<AbstractItemOperation>();
  t.Field("ItemId", &DecreaseDurabilityItemOperation::ItemId).Key(2);
  t.Field("Quantity", &DecreaseDurabilityItemOperation::Quantity).Key(3);
}

std::string DecreaseDurabilityItemOperation::ToString() const {
  return engine::Format("{0} ItemId: {1} Quantity: {2}", AbstractItemOperation::ToString(), ItemId.ToString(),
                        Quantity);
}

bool DecreaseDurabilityItemOperation::Execute(ItemsOperationContext& context) {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Item with id {ItemId} doesn't exist", ItemId);
    return false;
  }
  auto* durability = item->GetComponent<DurabilityComponent>();
  if (!durability) {
    kLog.Error("Item doesn't support durability operations {ItemId}", ItemId);
    return false;
  }
  // Written as a negation so that NaN is refused as well, which `Quantity <= 0` would let through.
  if (!(Quantity > 0)) {
    kLog.Error("Invalid quantity value {Quantity} to decrease durability fo item {ItemId}", Quantity, ItemId);
    return false;
  }
  // Taking exactly what is left is allowed: 5 of 5 passes and leads to removal below, 3 of 5
  // leaves 2, and 6 of 5 is refused without a change.
  if (Quantity > durability->Durability()) {
    kLog.Error("Current value {Durability} not enough to decrease durability {Quantity} from item {ItemId}",
               durability->Durability(), Quantity, ItemId);
    return false;
  }
  // Has to be read before Decrease, since RevertLocally sets this value again.
  _durability = durability->Durability();
  durability->Decrease(Quantity);
  Utils::PublishItemConditionChanged(context, ItemId, -Quantity);
  if (durability->Durability() <= 0) _removedItem = Utils::RemoveItemFromStorageAndPublishEvent(*item, context);
  return true;
}

bool DecreaseDurabilityItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // A second run without a revert would overwrite _durability with the lowered value, and the
  // former one would be lost.
  CheckNotExecuted(_executed);
  _executed = Execute(context);
  return _executed;
}

bool DecreaseDurabilityItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_executed);
  // An item that was used up must be back in its place before FindItem below can find it. On
  // failure _executed stays true.
  if (_removedItem && !_removedItem->RestoreAndPublishEvent(context)) {
    kLog.Error("Can't restore source item {ItemId}", ItemId);
    return false;
  }
  // Cleared so that a later run that doesn't use up the item has nothing to restore.
  _removedItem.reset();
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Can't find item with id {ItemId}", ItemId);
    return false;
  }
  // Sets the stored value instead of adding Quantity, which avoids rounding errors.
  item->GetComponent<DurabilityComponent>()->SetDurability(_durability);
  Utils::PublishItemChanged(context, ItemId);
  _executed = false;
  return true;
}

ItemOperationPtr DecreaseDurabilityItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr&) {
  _executed = Execute(context);
  return Respond(_executed);
}

}  // namespace items
