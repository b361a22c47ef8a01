#pragma once

#include <unordered_map>

#include "battle/world/ISceneObjectManager.h"
#include "engine/entity/World.h"

namespace battle {

// Looks among all entities that say what they stand for, and keeps in mind where the items are.
class SceneObjectManager final : public ISceneObjectManager {
 public:
  explicit SceneObjectManager(engine::World& world);

  void SetItemEntity(const core::UniqueId& itemId, engine::Entity entity) override { _itemEntities[itemId] = entity; }
  engine::Entity FindItemEntity(const core::UniqueId& itemId) const override;
  engine::Entity FindItemSpawnPoint(const core::UniqueId& itemSpawnPointId) const override;

 private:
  engine::World& _world;
  mutable std::unordered_map<core::UniqueId, engine::Entity> _itemEntities;  // as they were found; some may be gone
  engine::EntityQuery _items;
  engine::EntityQuery _itemSpawnPoints;
};

}  // namespace battle
