#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "items/model/Item.h"

namespace items {

class IItemsManager;

// Functions for generators of items.
namespace ItemAtSpawnPointUtils {

// Chooses a random index with these weights. An index of weight 0 is only chosen when all weights are 0: then always
// the first one.
int32_t ChooseIndex(std::span<const float> weights);

// Attaches modules to a weapon and loads cartridges into its magazines, as far as they fit. Appends the weapon and the
// remaining parts; without a weapon, appends all parts unchanged.
void AssembleParts(IItemsManager& itemsManager, std::span<const ItemPtr> parts, std::vector<ItemPtr>& generatedItems);

// Puts all content into the container. Discards all of it if it doesn't fit, or if the item is no container.
void FillContainer(IItemsManager& itemsManager, Item& container, std::span<const ItemPtr> content);

// Discards a generated item. The item needn't be registered.
void Discard(IItemsManager& itemsManager, const Item& item);

}  // namespace ItemAtSpawnPointUtils
}  // namespace items
