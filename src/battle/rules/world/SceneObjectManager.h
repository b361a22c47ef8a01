/*
 * Declares the lookup of scene entities by id for one battle session, with one query for each kind
 * of entity. Items and spawn points also have maps from id to entity, which the const lookups fill
 * as they go.
 */
#pragma once

#include <unordered_map>

#include "battle/rules/world/ISceneObjectManager.h"
#include "engine/entity/Query.h"
#include "engine/math/Types.h"

namespace battle {

class BattleSession;

// Finds entities of the session's world. Entities that are only recorded in a command buffer aren't found yet.
class SceneObjectManager final : public ISceneObjectManager {
 public:
  explicit SceneObjectManager(const BattleSession& battleSession);

  // Replaces what was known for the id. FindItemEntity then returns this entity as long as it
  // exists, even if the item query wouldn't match it.
  void SetItemEntity(const core::UniqueId& itemId, engine::Entity itemEntity) override {
    _itemEntityById[itemId] = itemEntity;
  }
  engine::Entity FindItemEntity(const core::UniqueId& itemId) const override;
  engine::Entity FindItemEntity(const ItemSearch& search) const override;
  engine::Entity FindBotSpawnPoint(const core::UniqueId& botSpawnPointId) const override;
  engine::Entity FindItemSpawnPoint(const core::UniqueId& itemSpawnPointId) const override;
  engine::Entity FindExitZoneEntity(bool nearest, int32_t exitZoneId, int32_t playerId) const override;
  engine::Entity FindLocationEntity(int32_t locationId) const override;
  engine::Entity FindActiveObjectOnSceneEntity(int32_t activeObjectOnSceneId) const override;

 private:
  using EntityById = std::unordered_map<core::UniqueId, engine::Entity>;  // a cache: some entities may be gone

  template <class Component>
  engine::Entity FindAndKeep(EntityById& known, const engine::EntityQuery& query, core::UniqueId Component::*field,
                             const core::UniqueId& id) const;
  std::optional<engine::Aabb> TryGetLocationBounds(int32_t locationId) const;

  // Both references are only borrowed, so the session and its world must outlive this object.
  const BattleSession& _battleSession;
  const engine::World& _world;
  const engine::EntityQuery _exitZones, _activeObjects, _items, _personalItems, _locations, _botSpawnPoints,
      _itemSpawnPoints;
  // Mutable because a const lookup adds what it finds and erases entities that are gone. Const
  // calls therefore still write, and need the same care between threads as other writes.
  mutable EntityById _itemEntityById;
  mutable EntityById _spawnPointEntityBySceneObjectId;
};

}  // namespace battle
