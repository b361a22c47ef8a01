#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}
namespace items {
class Equipment;
class IItemsFilter;
class InteractableComponent;
class Item;
}  // namespace items

namespace battle::InteractionUtils {

// The actions that the character can do with an object, the most usual first: values of InteractionAction. `equipment`
// is the character's own; it may be null.
std::vector<int32_t> GetPossibleInteractionActions(const engine::World& world, engine::Entity characterEntity,
                                                   const items::Equipment* equipment, engine::Entity objectEntity);

// Whether the player has the items without which the object can't be used. Also true when it needs none.
bool ContainsAllRequiredItems(const items::Equipment& equipment, const items::InteractableComponent& interactable);
// Looks at the items in slots and, unless they are ignored, at all items inside of these.
bool ContainsRequiredItem(const items::Equipment& equipment, const items::IItemsFilter& filter,
                          bool ignoreCarryingItems);
// The same, for an item that the player gives away: carried items come first. Null when there is none.
items::Item* FindRequiredItem(const items::Equipment& equipment, const items::IItemsFilter& filter,
                              bool ignoreCarryingItems, bool checkEquippedItemsItself);

}  // namespace battle::InteractionUtils
