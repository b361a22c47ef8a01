#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "items/data/PriceDto.h"

namespace items {
class IAccountItemsProvider;
class IItemsManager;
class Item;
}  // namespace items

namespace ui {

enum class ItemsCollectionType : int32_t {
  Inventory = 1,
  Equipment = 2,
  All = 3,
};

// The items that the player has, for screens that offer building and crafting.
class IItemsChecker {
 public:
  virtual ~IItemsChecker() = default;

  // The items of the inventory come first. Don't store the result: later calls can change it.
  virtual std::span<items::Item* const> GetItems(ItemsCollectionType itemsCollectionType) = 0;
  // Sets `left` to the number of missing units.
  virtual bool HasEnoughResourcesFor(const items::ItemAsResource& input, ItemsCollectionType itemsCollectionType,
                                     int32_t& left) = 0;
  virtual bool HasEnoughSpaceInInventoryFor(std::span<const items::ItemAsResource> outputs,
                                            int32_t outputMultiplier) = 0;
};

// Collects the items once, and again only after it was told of a change.
class ItemsProviderCache final : public IItemsChecker {
 public:
  // `onlyTopLayerItems` leaves out items inside other items. The provider and the manager have to outlive the cache.
  ItemsProviderCache(const items::IAccountItemsProvider& itemsProvider, bool onlyTopLayerItems,
                     items::IItemsManager& itemsManager)
      : _itemsProvider(itemsProvider), _onlyTopLayerItems(onlyTopLayerItems), _itemsManager(itemsManager) {}

  std::span<items::Item* const> GetItems(ItemsCollectionType itemsCollectionType) override;
  bool HasEnoughResourcesFor(const items::ItemAsResource& input, ItemsCollectionType itemsCollectionType,
                             int32_t& left) override;
  bool HasEnoughSpaceInInventoryFor(std::span<const items::ItemAsResource> outputs, int32_t outputMultiplier) override;

  void MarkAsDirty() { _cacheIsDirty = true; }

 private:
  void Rebuild();

  const items::IAccountItemsProvider& _itemsProvider;
  const bool _onlyTopLayerItems;
  items::IItemsManager& _itemsManager;
  std::vector<items::Item*> _cachedItems;  // the items of the inventory, then of the loadout
  size_t _inventoryItemsCount = 0;
  bool _cacheIsDirty = true;
};

}  // namespace ui
