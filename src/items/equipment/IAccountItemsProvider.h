#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"

namespace items {

class Equipment;

// Gives access to the items of an account, for rules that apply in raids as well as outside.
class IAccountItemsProvider {
 public:
  virtual ~IAccountItemsProvider() = default;

  virtual items::Equipment* Equipment() const = 0;  // may be null
  virtual IItemsContainer* Inventory() const = 0;   // null in a raid
  // The statuses of items as this player knows them.
  virtual IItemStatusProvider& ItemStatusProvider() const = 0;

  // Null for a missing item. Finds items that were used up in this raid only with `searchInUsedItems`.
  virtual Item* FindItem(const core::UniqueId& itemId, bool searchInUsedItems, bool recursively) const = 0;
  virtual Item* FindItemInEquipment(const core::UniqueId& itemId) const = 0;
  virtual void GatherItems(std::vector<Item*>& items, bool recursively) const = 0;

  // Has no items, and logs an error on every call except ItemStatusProvider.
  static IAccountItemsProvider& Null();
};

}  // namespace items
