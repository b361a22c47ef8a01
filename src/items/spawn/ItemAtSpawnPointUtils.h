#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "items/model/Item.h"

namespace items {

class IItemsManager;

// What generators of items have in common.
namespace ItemAtSpawnPointUtils {

// Draws an index, each as likely as its weight is heavy. One without weight is never drawn while others have some; 0
// when none has.
int32_t ChooseIndex(std::span<const float> weights);

// Makes a weapon of its parts: those that fit are attached, and cartridges loaded into its magazines. Appends the
// weapon and what is left over; without a weapon among them, all of them as they are.
void AssembleParts(IItemsManager& itemsManager, std::span<const ItemPtr> parts, std::vector<ItemPtr>& generatedItems);

// Puts them all into the container; all are discarded when they don't fit together, or it isn't one.
void FillContainer(IItemsManager& itemsManager, Item& container, std::span<const ItemPtr> content);

// For an item that was generated and isn't wanted. It needn't be registered.
void Discard(IItemsManager& itemsManager, const Item& item);

}  // namespace ItemAtSpawnPointUtils
}  // namespace items
