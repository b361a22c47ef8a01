/*
 * Answers questions about the player's items from one cached list, which is rebuilt on the next
 * request after MarkAsDirty. Resource checks go through this list, while the space check asks the
 * provider for the inventory itself. The list holds plain pointers, so the cache has to be marked
 * before it is used again after items were removed.
 */
#include "ui/items/views/containers/ItemsProviderCache.h"

#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"
#include "items/resources/ItemAsResourceUtils.h"

namespace ui {

std::span<items::Item* const> ItemsProviderCache::GetItems(ItemsCollectionType itemsCollectionType) {
  if (_cacheIsDirty) Rebuild();
  const std::span<items::Item* const> all = _cachedItems;
  switch (itemsCollectionType) {
    // One list serves all three requests. With 3 items in the inventory and 2 in the equipment,
    // Inventory is the first 3, Equipment starts at index 3, and All is the 5 together.
    case ItemsCollectionType::Inventory:
      return all.first(_inventoryItemsCount);
    case ItemsCollectionType::Equipment:
      return all.subspan(_inventoryItemsCount);
    default:
      return all;
  }
}

void ItemsProviderCache::Rebuild() {
  _cachedItems.clear();
  if (const items::IItemsContainer* inventory = _itemsProvider.Inventory())
    for (items::Item& item : inventory->GetItems(!_onlyTopLayerItems)) _cachedItems.push_back(&item);
  // Has to be taken between the two steps, as it marks the border between them. Without an
  // inventory it is 0.
  _inventoryItemsCount = _cachedItems.size();
  if (const items::Equipment* equipment = _itemsProvider.Equipment())
    equipment->GatherItems(_cachedItems, !_onlyTopLayerItems);
  // Comes last, so the cache stays dirty if collecting throws.
  _cacheIsDirty = false;
}

bool ItemsProviderCache::HasEnoughResourcesFor(const items::ItemAsResource& input,
                                               ItemsCollectionType itemsCollectionType, int32_t& left) {
  left = items::ItemAsResourceUtils::CountItemsLeft(input, GetItems(itemsCollectionType));
  return left == 0;
}

bool ItemsProviderCache::HasEnoughSpaceInInventoryFor(std::span<const items::ItemAsResource> outputs,
                                                      int32_t outputMultiplier) {
  // Recycling may give nothing, which fits even into a full stash.
  return outputs.empty() || items::ItemAsResourceUtils::HasEnoughSpaceFor(outputMultiplier, outputs,
                                                                          _itemsProvider.Inventory(), _itemsManager);
}

}  // namespace ui
