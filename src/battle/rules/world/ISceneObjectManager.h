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

// Which item is looked for in the world.
struct ItemSearch {
  const items::IItemsFilter* ItemsFilter = nullptr;  // null: any item
  std::optional<int32_t> LocationId;                 // only inside that location
  bool Personal = false;                             // only what was dropped for the player
  bool Nearest = false;                              // to the player's character, else the first one found
  int32_t PlayerId = -1;
};

// Finds the entities of a world by what stands for them elsewhere. What isn't there is the null entity: a manager that
// overrides nothing finds nothing.
class ISceneObjectManager {
 public:
  virtual ~ISceneObjectManager() = default;

  // Items are all that lies around, and the characters.
  virtual void SetItemEntity(const core::UniqueId& /*itemId*/, engine::Entity /*itemEntity*/) {}
  virtual engine::Entity FindItemEntity(const core::UniqueId& /*itemId*/) const { return {}; }
  // Its ItemId tells which one it is.
  virtual engine::Entity FindItemEntity(const ItemSearch& /*search*/) const { return {}; }

  virtual engine::Entity FindBotSpawnPoint(const core::UniqueId& /*botSpawnPointId*/) const { return {}; }
  virtual engine::Entity FindItemSpawnPoint(const core::UniqueId& /*itemSpawnPointId*/) const { return {}; }
  // The one of that number, or the one nearest to the player (below 0: nobody).
  virtual engine::Entity FindExitZoneEntity(bool /*nearest*/, int32_t /*exitZoneId*/, int32_t /*playerId*/) const {
    return {};
  }
  virtual engine::Entity FindLocationEntity(int32_t /*locationId*/) const { return {}; }
  virtual engine::Entity FindActiveObjectOnSceneEntity(int32_t /*activeObjectOnSceneId*/) const { return {}; }

  // By the field of its kind; of an item by its id alone. The id may be null.
  engine::Entity FindSceneObjectEntity(const meta::SceneObjectId* sceneObjectId, int32_t playerId) const;
};

// For worlds without a scene.
class NullSceneObjectManager final : public ISceneObjectManager {};

}  // namespace battle
