#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "items/model/EquipmentSlotType.h"

namespace core {
struct UniqueId;
}
namespace engine {
class World;
}
namespace items {
class Item;
}

// Takes items of a character's equipment into its hands and puts them away; both take some time.
namespace battle::CharacterHands {

// Takes the item in the slot into the hands, or puts it away if it is there already. Does nothing for an empty slot.
void Change(engine::World& world, engine::Entity character, items::EquipmentSlotType slot, uint32_t tick);
// Takes the item in the slot instead of the one that the character is taking. Does nothing if that is the same one.
void ChangeInstead(engine::World& world, engine::Entity character, items::EquipmentSlotType slot, uint32_t tick);
// Takes the item into the hands, which are empty. Without an item they stay empty.
void Take(engine::World& world, engine::Entity character, const core::UniqueId& itemId, uint32_t tick);

// Each of the next two puts away the item in the hands until TakeBack is called.
void TakeOff(engine::World& world, engine::Entity character, uint32_t tick);
void LetGo(engine::World& world, engine::Entity character);  // at once
// The character is free for other actions if nothing was put away. The hands stay as they are then.
void TakeBack(engine::World& world, engine::Entity character, uint32_t tick);

// The kind of place on the body for an item that isn't in the hands; -1 for none.
int32_t GetInactiveAttachPoint(const items::Item& item);

}  // namespace battle::CharacterHands
