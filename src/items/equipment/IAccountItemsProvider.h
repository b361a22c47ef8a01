#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"

namespace items {

class Equipment;

// What an account has, for rules that work in raids and between them alike.
class IAccountItemsProvider {
 public:
  virtual ~IAccountItemsProvider() = default;

  virtual items::Equipment* Equipment() const = 0;  // may be null
  virtual IItemsContainer* Inventory() const = 0;   // null in a raid
  // What this player knows of items.
  virtual IItemStatusProvider& ItemStatusProvider() const = 0;

  // Null when there is none. What was used up in this raid is only found with `searchInUsedItems`.
  virtual Item* FindItem(const core::UniqueId& itemId, bool searchInUsedItems, bool recursively) const = 0;
  virtual Item* FindItemInEquipment(const core::UniqueId& itemId) const = 0;
  virtual void GatherItems(std::vector<Item*>& items, bool recursively) const = 0;

  // Has nothing, and logs an Error on every call but that for the statuses.
  static IAccountItemsProvider& Null();
};

}  // namespace items
