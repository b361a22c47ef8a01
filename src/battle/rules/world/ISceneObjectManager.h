#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

namespace items {
class IItemsFilter;
}
namespace meta {
struct SceneObjectId;
}

namespace battle {

// Describes the item to search for in the world.
struct ItemSearch {
  const items::IItemsFilter* ItemsFilter = nullptr;  // null: any item
  std::optional<int32_t> LocationId;                 // only inside that location
  bool Personal = false;                             // only items that were dropped for the player
  bool Nearest = false;                              // to the player's character, else the first item found
  int32_t PlayerId = -1;
};

// Finds entities of a world, such as items, spawn points and exits, by their ids. Returns the null entity for missing
// ones. This base class finds nothing.
class ISceneObjectManager {
 public:
  virtual ~ISceneObjectManager() = default;

  // Items are dropped items and characters.
  virtual void SetItemEntity(const core::UniqueId& /*itemId*/, engine::Entity /*itemEntity*/) {}
  virtual engine::Entity FindItemEntity(const core::UniqueId& /*itemId*/) const { return {}; }
  // The entity's ItemId tells which item was found.
  virtual engine::Entity FindItemEntity(const ItemSearch& /*search*/) const { return {}; }

  virtual engine::Entity FindBotSpawnPoint(const core::UniqueId& /*botSpawnPointId*/) const { return {}; }
  virtual engine::Entity FindItemSpawnPoint(const core::UniqueId& /*itemSpawnPointId*/) const { return {}; }
  // The exit with that id, or the exit nearest to the player. `playerId` below 0: no player.
  virtual engine::Entity FindExitZoneEntity(bool /*nearest*/, int32_t /*exitZoneId*/, int32_t /*playerId*/) const {
    return {};
  }
  virtual engine::Entity FindLocationEntity(int32_t /*locationId*/) const { return {}; }
  virtual engine::Entity FindActiveObjectOnSceneEntity(int32_t /*activeObjectOnSceneId*/) const { return {}; }

  // Searches by the field that fits the kind of id; items only by their id. Null for a null id.
  engine::Entity FindSceneObjectEntity(const meta::SceneObjectId* sceneObjectId, int32_t playerId) const;
};

// For worlds without a scene.
class NullSceneObjectManager final : public ISceneObjectManager {};

}  // namespace battle
