#pragma once

#include <cstdint>
#include <span>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/Item.h"

namespace engine {
class World;
}

// What ties the entities of a raid to their items, and says what players may do with them.
namespace battle {

// The item that the entity stands for.
struct ItemId {
  core::UniqueId Value;
};
// The same as an object; null when this side doesn't know it.
struct ItemLink {
  items::ItemPtr Item;
};

// On whoever wears something: a character, a dead body.
struct EquipmentAccess {
  core::UniqueId EquipmentId;
  int32_t Version = 0;  // that the other players have been told
};

// On an exit: what a player has to own to use it.
struct UnlockRequirementsForEntity {
  items::ItemsFilterPtr Requirements;  // null: nothing

  // What has no requirements is open to all.
  static bool IsCompatible(std::span<items::Item* const> allItems, engine::Entity entity, const engine::World& world);
};

struct Pickable {};
struct Inspectable {};  // its contents can be searched

// Outlives its entity: the clients have to hear that the item is gone.
struct ItemDestroyedNotificationRequired {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

}  // namespace battle
