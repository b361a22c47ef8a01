#pragma once

#include <unordered_map>

#include "items/model/Item.h"

namespace items {

// What a player has used up during a raid: items that are gone, but may still be asked for.
class ItemsUsedCache {
 public:
  void AddItem(Item& item) { _items.insert_or_assign(item.Id(), item.shared_from_this()); }
  // Null when there is none.
  Item* FindItem(const core::UniqueId& itemId) const {
    const auto found = _items.find(itemId);
    return found == _items.end() ? nullptr : found->second.get();
  }

 private:
  std::unordered_map<core::UniqueId, ItemPtr> _items;
};

}  // namespace items
