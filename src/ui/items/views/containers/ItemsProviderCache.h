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

// What the player has, for screens that offer to build and craft.
class IItemsChecker {
 public:
  virtual ~IItemsChecker() = default;

  // Those of the inventory first. For use on the spot.
  virtual std::span<items::Item* const> GetItems(ItemsCollectionType itemsCollectionType) = 0;
  // `left` is how many are missing.
  virtual bool HasEnoughResourcesFor(const items::ItemAsResource& input, ItemsCollectionType itemsCollectionType,
                                     int32_t& left) = 0;
  virtual bool HasEnoughSpaceInInventoryFor(std::span<const items::ItemAsResource> outputs,
                                            int32_t outputMultiplier) = 0;
};

// Gathers the items once, and anew only after it was told that they have changed.
class ItemsProviderCache final : public IItemsChecker {
 public:
  // `onlyTopLayerItems` leaves out what lies in other items. Provider and manager have to outlive it.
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
  std::vector<items::Item*> _cachedItems;  // the inventory's, then the loadout's
  size_t _inventoryItemsCount = 0;
  bool _cacheIsDirty = true;
};

}  // namespace ui
