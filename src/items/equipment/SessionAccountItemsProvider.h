#pragma once

#include "items/containers/ItemsUsedCache.h"
#include "items/equipment/IAccountItemsProvider.h"

namespace items {

// The items of a player or bot in a battle session: the equipment, with all containers searched.
class SessionAccountItemsProvider final : public IAccountItemsProvider {
 public:
  // All arguments belong to the session. `equipment` and `itemsUsedCache` may be null.
  SessionAccountItemsProvider(IItemStatusProvider& itemStatusProvider, items::Equipment* equipment,
                              const ItemsUsedCache* itemsUsedCache)
      : _itemStatusProvider(itemStatusProvider), _equipment(equipment), _itemsUsedCache(itemsUsedCache) {}

  items::Equipment* Equipment() const override { return _equipment; }
  IItemsContainer* Inventory() const override { return nullptr; }
  IItemStatusProvider& ItemStatusProvider() const override { return _itemStatusProvider; }

  Item* FindItem(const core::UniqueId& itemId, bool searchInUsedItems, bool recursively) const override;
  Item* FindItemInEquipment(const core::UniqueId& itemId) const override;
  void GatherItems(std::vector<Item*>& items, bool recursively) const override;

 private:
  IItemStatusProvider& _itemStatusProvider;
  items::Equipment* const _equipment;
  const ItemsUsedCache* const _itemsUsedCache;
};

}  // namespace items
