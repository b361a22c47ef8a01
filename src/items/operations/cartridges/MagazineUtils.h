#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/model/EquipmentSlotType.h"

namespace items {

class Item;
class ItemsOperationContext;
class MagazineComponent;

// Functions for loading and unloading magazines.
namespace MagazineUtils {

// The magazine component of the item, or of the magazine in a firearm. Null for other items, and without magazine.
const MagazineComponent* FindMagazine(const Item& item);
// The item that screens show as being loaded: the firearm with the magazine, or the magazine itself.
Item& GetFirearmOrMagazine(Item& magazine);

// The item with room for cartridges that leave a magazine. Searches the magazine's parents, then, between raids, the
// player's inventory, then the equipment slots in `slotTypes`. Null when there is no room.
Item* FindPlaceForCartridges(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, Item& magazine,
                             const Item& cartridges, std::span<const EquipmentSlotType> slotTypes);

// Sets the quantity of the stack, by moving cartridges between the stack and the magazine.
void SetQuantityInStack(MagazineComponent& magazine, Item& cartridges, int32_t quantity);

// The price of a magazine, and of the weapon around it, depends on its cartridges.
void ForgetPrices(Item& magazine);

// --- Events

void PublishMagazineChanged(ItemsOperationContext& context, const Item& magazine);
// Also publishes that the magazine's item and its parent have changed.
void PublishMagazineUnloaded(ItemsOperationContext& context, const Item& magazine);
// The containers to refresh when a stack changes: the outermost item around the stack, and its direct parent.
std::vector<core::UniqueId> GetContainersAround(Item& cartridges);

}  // namespace MagazineUtils
}  // namespace items
