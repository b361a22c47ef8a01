/*
 * Removes an item from a container by id and then announces the removal. It reports success even
 * if there was nothing to remove.
 */
#include "items/operations/moving/ItemTakenOperation.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

void ItemTakenOperation::Describe(engine::TypeBuilder<ItemTakenOperation>& t) {
  t.TypeId("ItemTakenOperation").Base<AbstractServerStartedItemOperation>();
  t.Field("ContainerId", &ItemTakenOperation::ContainerId).Key(2);
  t.Field("ItemId", &ItemTakenOperation::ItemId).Key(3);
}

std::string ItemTakenOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

bool ItemTakenOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  const Item* item = context.FindItem(ItemId);
  // Comparing the parent protects an item that is in another container by now: it stays there. An
  // item without a parent, for example in an equipment slot, is left alone too.
  if (!item || !item->Parent() || item->Parent()->Id() != ContainerId) return true;
  item->Parent()->Container()->RemoveItem(*item);
  Utils::PublishItemRemoved(context, ContainerId, ItemId);
  return true;
}

}  // namespace items
