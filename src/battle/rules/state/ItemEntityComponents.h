#pragma once

#include <cstdint>
#include <span>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/model/IItemsFilter.h"
#include "items/model/Item.h"

namespace engine {
class World;
}

// Components that link the entities of a raid to their items, and tell how players may use them.
namespace battle {

// The id of the item that the entity represents.
struct ItemId {
  core::UniqueId Value;
};
// The item that the entity represents; null when this side doesn't know the item.
struct ItemLink {
  items::ItemPtr Item;
};

// On entities with an equipment: characters and dead bodies.
struct EquipmentAccess {
  core::UniqueId EquipmentId;
  int32_t Version = 0;  // the version that other players have received
};

// On an exit: the items that a player has to own to use it.
struct UnlockRequirementsForEntity {
  items::ItemsFilterPtr Requirements;  // null: no items

  // True for an entity without requirements.
  static bool IsCompatible(std::span<items::Item* const> allItems, engine::Entity entity, const engine::World& world);
};

struct Pickable {};
struct Inspectable {};   // its contents can be searched
struct Dissectable {};   // can be cut open
struct DissectedTag {};  // something was cut off this body

// On a new dropped item that all clients who are there have made by themselves, see ItemRelevancyUpdateSystem.
struct ItemGhostIrrelevant {};

// Stays when its entity is removed, until the clients were told that the item is gone.
struct ItemDestroyedNotificationRequired {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

}  // namespace battle
