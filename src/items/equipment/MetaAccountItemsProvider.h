#pragma once

#include "items/equipment/IAccountItemsProvider.h"

namespace items {

class IItemsManager;

// The statuses that the items themselves have.
class MetaAccountItemStatusProvider final : public IItemStatusProvider {
 public:
  explicit MetaAccountItemStatusProvider(const IItemsManager& itemsManager) : _itemsManager(&itemsManager) {}
  // The manager may be null, for an account that has no items yet.
  explicit MetaAccountItemStatusProvider(const IItemsManager* itemsManager = nullptr) : _itemsManager(itemsManager) {}

  void SetIsInspected(const core::UniqueId& itemId, bool value) override;
  bool IsInspected(const core::UniqueId& itemId) const override;
  ItemStatusId GetItemStatusId(const core::UniqueId& itemId) const override;

 private:
  Item* FindItem(const core::UniqueId& itemId) const;

  const IItemsManager* _itemsManager;
};

// The items of an account outside of raids: its equipment, with all containers searched, and its inventory.
class MetaAccountItemsProvider final : public IAccountItemsProvider {
 public:
  // All arguments belong to the account. `equipment` and `inventory` may be null.
  MetaAccountItemsProvider(IItemStatusProvider& itemStatusProvider, items::Equipment* equipment,
                           IItemsContainer* inventory)
      : _itemStatusProvider(itemStatusProvider), _equipment(equipment), _inventory(inventory) {}

  items::Equipment* Equipment() const override { return _equipment; }
  IItemsContainer* Inventory() const override { return _inventory; }
  IItemStatusProvider& ItemStatusProvider() const override { return _itemStatusProvider; }

  Item* FindItem(const core::UniqueId& itemId, bool searchInUsedItems, bool recursively) const override;
  Item* FindItemInEquipment(const core::UniqueId& itemId) const override;
  Item* FindItemInInventory(const core::UniqueId& itemId, bool recursively) const;
  void GatherItems(std::vector<Item*>& items, bool recursively) const override;

 private:
  IItemStatusProvider& _itemStatusProvider;
  items::Equipment* const _equipment;
  IItemsContainer* const _inventory;
};

}  // namespace items
