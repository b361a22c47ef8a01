#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/events/ItemSpawnOptions.h"

// Every item that lies loose in a raid is an entity of its own: items that players drop, that fall off dead characters,
// and loot. The server makes the entity, and every client has a copy.
namespace battle {

// Replicated to the clients unchanged.
struct DroppedItem {
  core::UniqueId Id;
  core::UniqueId TemplateId;        // clients that don't know the item yet make it from this
  int32_t PersonalForPlayerId = 0;  // only with ItemSpawnOptions::Personal
  items::ItemSpawnOptions SpawnOptions = items::ItemSpawnOptions::None;

  // Whether clients request the pickup: the item's place differs from client to client, so the server can't judge it.
  bool IsPickedUpByClient() const {
    return HasAny(SpawnOptions, items::ItemSpawnOptions::UseEquipmentVisual) ||
           HasAny(SpawnOptions, items::ItemSpawnOptions::PredictedPickupOnly);
  }
};

// On an entity of its own: asks for a new dropped item. Removed after one update, even if the item couldn't be made.
struct DroppedItemSpawnRequest {
  core::UniqueId ItemId;
  engine::Vec3 Position;
  engine::Quat Rotation;
  bool FindSpawnPosition = false;  // looks for free ground near the position; not for falling items
  int32_t PersonalForPlayerId = 0;
  items::ItemSpawnOptions SpawnOptions = items::ItemSpawnOptions::None;
};

// On a spawn request, and then on the item until it lies still: the item falls.
struct DroppedItemDynamicBody {
  float Mass = 1;
  float GravityFactor = 1;
  engine::Vec3 LinearVelocity;
  engine::Vec3 AngularVelocity;    // radians a second
  uint32_t FirstUpdateTick = 0;    // when the fall was first updated
  uint32_t BodyRestStartTick = 0;  // when the item last moved
};

// On a spawn request, and then on the item: it keeps the visual of another entity, such as a dead character.
struct DroppedItemReuseVisual {
  engine::Entity VisualOwner;
  bool ForceUnlinkFromOwner = false;  // the other entity loses the visual
};

// On a client, instead of all other components: the item is only visible for another player.
struct HiddenDroppedItem {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

// A place of the map where items spawn.
struct DroppedItemSpawnPoint {
  std::string ItemSpawnPointName;                     // for messages
  core::UniqueId ItemSpawnPointId;                    // of its SceneObject; design data uses it to choose the items
  std::optional<core::UniqueId> ContainerTemplateId;  // the items spawn in a container of this template
  bool AutoRespawn = false;
  bool IsLegacy = false;  // described in the files of older maps
};

// On an item spawn point, and on the items that spawn there: players reach for this box instead of the item's own one.
// Replicated.
struct OverrideInteractionCollider {
  bool Override = false;
  engine::Vec3 Center;
  engine::Vec3 Size;
};

// To all clients: an item is gone. Clients remove the copies of it that they made themselves.
struct ItemDestroyedNotification {
  core::UniqueId ItemId;
};

}  // namespace battle
