/*
 * Uses an item once, by the same steps on the server and on the client. TakeOne lowers the
 * quantity or the durability and tells how much is left; Execute then publishes the change and
 * removes an item with nothing left. The player's cache of used items receives the removed item,
 * so that it can still be found there.
 */
#include "items/operations/processing/ItemUsedOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsUsedCache.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemUsedOperation");

void ItemUsedOperation::Describe(engine::TypeBuilder<ItemUsedOperation>& t) {
  t.TypeId("ItemUsedOperation").Base<AbstractServerStartedItemOperation>();
  t.Field("ItemId", &ItemUsedOperation::ItemId).Key(2);
}

std::string ItemUsedOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

// Uses the item once, and returns how much is left. Returns nothing when the item was already used up.
static std::optional<float> TakeOne(Item& item) {
  // The quantity goes first: an item with both components loses one unit, and its durability stays
  // as it is.
  if (auto* stack = item.GetComponent<StackableComponent>()) {
    if (stack->Quantity < 1) {
      kLog.Error(
          "Consumable item can't be used as quantity is less or equals zero "
          "(ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
          item.Id(), item.TemplateId());
      return {};
    }
    stack->SetQuantity(stack->Quantity - 1);
    // A stack of 3 returns 2 and stays; a stack of 1 returns 0, and Execute removes it.
    return static_cast<float>(stack->Quantity);
  }
  if (auto* durability = item.GetComponent<DurabilityComponent>()) {
    if (durability->Durability() <= 0) {
      kLog.Error(
          "Consumable item can't be used as durability is less or equals zero "
          "(ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
          item.Id(), item.TemplateId());
      return {};
    }
    durability->Decrease(1);
    return durability->Durability();
  }
  // With neither component, one use is all there is. Zero means used up, while an empty result
  // means that the use failed.
  return 0.0f;
}

bool ItemUsedOperation::Execute(ItemsOperationContext& context) const {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Can't find item with id {ItemId}", ItemId);
    return false;
  }
  // Must be found before the removal below, which takes the item out of its equipment; the player
  // is looked up from this owner afterwards.
  const Equipment* owner = context.FindOwner(ItemId);
  if (!owner) {
    kLog.Error("Can't find owner of item {ItemId}", ItemId);
    return false;
  }
  const std::optional<float> left = TakeOne(*item);
  // Tests whether there is a result, not its value: 0 left passes, and goes on to the removal.
  if (!left) return false;
  // Published while the item is still in its place, also when it is about to be removed.
  Utils::PublishItemChanged(context, ItemId);
  if (*left > 0) return true;

  const std::optional<Utils::RemovedItem> usedUp = Utils::RemoveItemFromStorageAndPublishEvent(*item, context);
  const std::optional<int32_t> playerId = context.FindPlayerIdByEquipment(owner);
  // Equipment that belongs to no player has no such cache; the item is removed all the same.
  if (usedUp && playerId) context.GetPlayerItemsUsedCache(*playerId).AddItem(*usedUp->Item);
  return true;
}

bool ItemUsedOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return Execute(context);
}

ItemOperationPtr ItemUsedOperation::ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return Respond(Execute(context));
}

}  // namespace items
