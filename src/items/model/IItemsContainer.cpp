/*
 * Looks up an item by id, first in the container itself, then depth-first through the containers
 * of its direct items.
 */
#include "items/model/IItemsContainer.h"

namespace items {

Item* IItemsContainer::FindItem(const core::UniqueId& itemId, bool recursively) const {
  if (Item* item = GetItem(itemId)) return item;
  if (!recursively) return nullptr;
  for (const Item& item : GetItems(false))
    if (item.IsContainer())
      if (Item* found = item.Container()->FindItem(itemId, true)) return found;
  return nullptr;
}

}  // namespace items
