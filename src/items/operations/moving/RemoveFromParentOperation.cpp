/*
 * Takes an item out of its container or slot, and puts it back when undone. Client and server
 * share Execute, which stores the place in _parentCache for RevertLocally.
 */
#include "items/operations/moving/RemoveFromParentOperation.h"

#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

void RemoveFromParentOperation::Describe(engine::TypeBuilder<RemoveFromParentOperation>& t) {
  t.TypeId("RemoveFromParentOperation").Base<AbstractItemOperation>();
  t.Field("ItemId", &RemoveFromParentOperation::ItemId);
}

bool RemoveFromParentOperation::Execute(ItemsOperationContext& context) {
  // The place is looked up only once. A repeated run uses the stored one, and fails if the item
  // has another place by then.
  if (_parentCache == ParentCache::Null) {
    const Item* item = context.FindItem(ItemId);
    if (!item) return false;
    _parentCache = ParentCache(*item, context, ItemSlotAccess::ForEveryone);
  }
  return _parentCache.RemoveFromParent(context, ErrorCode);
}

bool RemoveFromParentOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return Execute(context);
}

bool RemoveFromParentOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // Still Null if Execute never found the item; then there is nothing to restore.
  return _parentCache != ParentCache::Null && _parentCache.RestoreParent(context);
}

ItemOperationPtr RemoveFromParentOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                 const core::ConnectionIdPtr&) {
  return Respond(Execute(context));
}

}  // namespace items
