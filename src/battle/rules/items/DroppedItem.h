#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/events/ItemSpawnOptions.h"

// Everything that lies loose in a raid is an entity of its own: what players drop, what falls off the dead, and loot.
// The server makes it, and every client has a copy.
namespace battle {

// Travels to the clients as it is.
struct DroppedItem {
  core::UniqueId Id;
  core::UniqueId TemplateId;        // clients that don't know the item yet make it of this
  int32_t PersonalForPlayerId = 0;  // only with ItemSpawnOptions::Personal
  items::ItemSpawnOptions SpawnOptions = items::ItemSpawnOptions::None;

  // Its place differs from client to client.
  bool IsPickedUpByClient() const {
    return HasOption(SpawnOptions, items::ItemSpawnOptions::UseEquipmentVisual) ||
           HasOption(SpawnOptions, items::ItemSpawnOptions::PredictedPickupOnly);
  }
};

// On an entity of its own: an item has to appear. Gone after one update, whatever comes of it.
struct DroppedItemSpawnRequest {
  core::UniqueId ItemId;
  engine::Vec3 Position;
  engine::Quat Rotation;
  bool FindSpawnPosition = false;  // free ground near the position; not for what falls
  int32_t PersonalForPlayerId = 0;
  items::ItemSpawnOptions SpawnOptions = items::ItemSpawnOptions::None;
};

// On a request, and then on the item until it has come to rest: it falls.
struct DroppedItemDynamicBody {
  float Mass = 1;
  float GravityFactor = 1;
  engine::Vec3 LinearVelocity;
  engine::Vec3 AngularVelocity;    // radians a second
  uint32_t FirstUpdateTick = 0;    // since when it is watched
  uint32_t BodyRestStartTick = 0;  // when it last moved
};

// On a request, and then on the item: it looks as it did on another entity, a dead character's for instance.
struct DroppedItemReuseVisual {
  engine::Entity VisualOwner;
  bool ForceUnlinkFromOwner = false;  // that one goes without from now on
};

// On a client, instead of everything else: the item is there for another player.
struct HiddenDroppedItem {
  static constexpr bool kIsCleanup = true;
  core::UniqueId ItemId;
};

// A place of the map where items appear.
struct DroppedItemSpawnPoint {
  std::string ItemSpawnPointName;                     // for messages
  core::UniqueId ItemSpawnPointId;                    // of its SceneObject; design data tells by it what appears
  std::optional<core::UniqueId> ContainerTemplateId;  // what appears lies in one of these
  bool AutoRespawn = false;
  bool IsLegacy = false;  // described in the files of older maps
};

// On such a place, and on what appears there: players reach for this box in place of the item's own. Travels to the
// clients.
struct OverrideInteractionCollider {
  bool Override = false;
  engine::Vec3 Center;
  engine::Vec3 Size;
};

// To all clients: an item is gone of which they may have made a copy themselves.
struct ItemDestroyedNotification {
  core::UniqueId ItemId;
};

}  // namespace battle
