#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

namespace battle {

// Finds the entities of a world by what stands for them elsewhere. What isn't there is the null entity.
class ISceneObjectManager {
 public:
  virtual ~ISceneObjectManager() = default;

  virtual void SetItemEntity(const core::UniqueId& itemId, engine::Entity entity) = 0;
  virtual engine::Entity FindItemEntity(const core::UniqueId& itemId) const = 0;
  virtual engine::Entity FindItemSpawnPoint(const core::UniqueId& itemSpawnPointId) const = 0;
};

// For worlds without a scene.
class NullSceneObjectManager final : public ISceneObjectManager {
 public:
  void SetItemEntity(const core::UniqueId&, engine::Entity) override {}
  engine::Entity FindItemEntity(const core::UniqueId&) const override { return {}; }
  engine::Entity FindItemSpawnPoint(const core::UniqueId&) const override { return {}; }
};

}  // namespace battle
