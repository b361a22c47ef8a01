#pragma once

#include <unordered_map>

#include "items/model/Item.h"

namespace items {

// Keeps the items that a player has used up during a raid, for code that still needs their data.
class ItemsUsedCache {
 public:
  void AddItem(Item& item) { _items.insert_or_assign(item.Id(), item.shared_from_this()); }
  // Null when the player has used up no such item.
  Item* FindItem(const core::UniqueId& itemId) const {
    const auto found = _items.find(itemId);
    return found == _items.end() ? nullptr : found->second.get();
  }

 private:
  std::unordered_map<core::UniqueId, ItemPtr> _items;
};

}  // namespace items
