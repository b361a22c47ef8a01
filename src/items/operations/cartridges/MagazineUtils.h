#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "core/wire/IConnectionId.h"
#include "items/equipment/EquipmentSlotType.h"

namespace items {

class Item;
class ItemsOperationContext;
class MagazineComponent;

// What loading and unloading magazines have in common.
namespace MagazineUtils {

// The item's own, or that of the magazine in a firearm. Null for others, and for a firearm without one.
const MagazineComponent* FindMagazine(const Item& item);
// What the player sees being loaded: the firearm around the magazine, or the magazine itself.
Item& GetFirearmOrMagazine(Item& magazine);

// The item whose container has room for cartridges that leave a magazine: the nearest around it, then, between raids,
// the player's inventory or something in it, then the slots of the loadout that holds the magazine. Null without room.
Item* FindPlaceForCartridges(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, Item& magazine,
                             const Item& cartridges, std::span<const EquipmentSlotType> slotTypes);

// Gives the stack that quantity: what it has too much goes into the magazine, what it lacks comes from there.
void SetQuantityInStack(MagazineComponent& magazine, Item& cartridges, int32_t quantity);

// --- Events

void PublishMagazineChanged(ItemsOperationContext& context, const Item& magazine);
// Also tells of the items.
void PublishMagazineUnloaded(ItemsOperationContext& context, const Item& magazine);
// Whose contents have changed with a stack: the outermost item around it, and the one that holds it.
std::vector<core::UniqueId> GetContainersAround(Item& cartridges);

}  // namespace MagazineUtils
}  // namespace items
