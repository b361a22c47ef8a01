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

// How lists of resources, as recipes and prices have them, relate to real items. Changes no item.
namespace ItemAsResourceUtils {

using Resources = std::vector<ItemAsResource>;

// Whether the player may repeat a recipe that consumes these, several times at once.
bool IsStackableMultiplierApplicable(std::span<const ItemAsResource> consumableItems);

// --- Counting, in units of stacks or else in items

// An item counts once for each entry that names its template.
int32_t CountItemsMultiplier(std::span<Item* const> items, std::span<const ItemAsResource> inputs);
int32_t CountTotal(std::span<Item* const> items, const core::UniqueId& itemTemplateId);
// How many are missing: 0 when the items cover it.
int32_t CountItemsLeft(const ItemAsResource& resource, std::span<Item* const> inventoryItems);
inline bool DoesInventoryContainRequiredResource(const ItemAsResource& resource,
                                                 std::span<Item* const> inventoryItems) {
  return CountItemsLeft(resource, inventoryItems) == 0;
}

// --- Choosing

// Appends all items whose template is asked for.
void FindCompatibleItems(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                         std::vector<Item*>& output);
// Whether the items cover everything. Appends those to consume, in their order; the last one perhaps not whole.
// Containers with something inside aren't consumed.
bool FindItemsToConsume(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                        std::vector<core::UniqueId>* output = nullptr);

// --- Converting

std::vector<core::CountedUniqueId> ConvertToCountedUniqueIds(std::span<const ItemAsResource> source);
void ConvertToCountedUniqueIds(std::span<const ItemAsResource> source, std::vector<core::CountedUniqueId>& output);
Resources ConvertToItemAsResources(std::span<const core::CountedUniqueId> source);
core::PooledCollectionHandle<Resources> Multiply(std::span<const ItemAsResource> resources, int32_t multiplier);

// Whether the destination (may be null) and the containers directly inside have room for so many times the resources.
bool HasEnoughSpaceFor(int32_t resourcesMultiplier, std::span<const ItemAsResource> resources,
                       const IItemsContainer* destination, IItemsManager& itemsManager);

}  // namespace ItemAsResourceUtils
}  // namespace items
