#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"

namespace items {
class Equipment;
class IItemsManager;
class IItemTemplatesRepository;
}  // namespace items

// What ties the entities of a raid to their items, and says what players may do with them.
namespace battle {

class BattleSession;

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
  const BattleSession* Session = nullptr;

  // Null when there is none.
  items::Equipment* GetEquipment() const;
};

// Singleton of every world with items.
struct ItemsManagerAccessPoint {
  items::IItemsManager* ItemsManager = nullptr;
  const items::IItemTemplatesRepository* ItemTemplatesRepository = nullptr;
};

struct Pickable {};
struct Inspectable {};  // its contents can be searched
struct Dissectable {};  // it can be cut up

// On the server's dropped items that clients make themselves.
struct ItemGhostIrrelevant {};
// Outlives its entity: the clients have to hear that the item is gone.
struct ItemDestroyedNotificationRequired {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

}  // namespace battle
