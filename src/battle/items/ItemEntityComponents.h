#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"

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

struct Pickable {};
struct Inspectable {};  // its contents can be searched

// Outlives its entity: the clients have to hear that the item is gone.
struct ItemDestroyedNotificationRequired {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

}  // namespace battle
