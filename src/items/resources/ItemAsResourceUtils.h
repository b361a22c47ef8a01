#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/utils/ObjectPool.h"
#include "core/values/DataRecords.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"

namespace items {

class IItemsContainer;
class IItemsManager;

// Compares lists of resources, as recipes and prices have them, with real items. Changes no item.
namespace ItemAsResourceUtils {

using Resources = std::vector<ItemAsResource>;

// Whether a recipe that consumes these items can be repeated several times at once.
bool IsStackableMultiplierApplicable(std::span<const ItemAsResource> consumableItems);

// --- Counting: units for stacks, otherwise items

// Counts an item once for each entry with its template.
int32_t CountItemsMultiplier(std::span<Item* const> items, std::span<const ItemAsResource> inputs);
int32_t CountTotal(std::span<Item* const> items, const core::UniqueId& itemTemplateId);
// The missing number of units; 0 when the items suffice.
int32_t CountItemsLeft(const ItemAsResource& resource, std::span<Item* const> inventoryItems);
inline bool DoesInventoryContainRequiredResource(const ItemAsResource& resource,
                                                 std::span<Item* const> inventoryItems) {
  return CountItemsLeft(resource, inventoryItems) == 0;
}

// --- Choosing

// Appends all items whose template is among the resources.
void FindCompatibleItems(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                         std::vector<Item*>& output);
// Whether the items suffice for all resources. Appends the ids of the items to consume, in their order; the last one
// may only be partly needed. Containers with content aren't consumed.
bool FindItemsToConsume(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                        std::vector<core::UniqueId>* output = nullptr);

// --- Converting

std::vector<core::CountedUniqueId> ConvertToCountedUniqueIds(std::span<const ItemAsResource> source);
void ConvertToCountedUniqueIds(std::span<const ItemAsResource> source, std::vector<core::CountedUniqueId>& output);
Resources ConvertToItemAsResources(std::span<const core::CountedUniqueId> source);
core::PooledCollectionHandle<Resources> Multiply(std::span<const ItemAsResource> resources, int32_t multiplier);

// Whether the destination (may be null) and the containers directly inside have room for the multiplied resources.
bool HasEnoughSpaceFor(int32_t resourcesMultiplier, std::span<const ItemAsResource> resources,
                       const IItemsContainer* destination, IItemsManager& itemsManager);

}  // namespace ItemAsResourceUtils
}  // namespace items
