/*
 * Resolves ids to entities by scanning queries over the session's world. A SceneObjectId is first
 * dispatched on its type to the matching lookup. Items and spawn points go through FindAndKeep,
 * which remembers what it found; the item search with conditions, exit zones, locations and active
 * objects are looked up anew on each call. A null entity means that nothing was found, so callers
 * have to check the result.
 */
#include "battle/rules/world/SceneObjectManager.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/rules/zones/ExitZones.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "items/model/IItemsFilter.h"
#include "meta/guidance/SceneObjectId.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

// ObjectType decides which id field is read. Only exit zones use playerId. A null pointer or a
// type without a case gives a null entity.
Entity ISceneObjectManager::FindSceneObjectEntity(const meta::SceneObjectId* sceneObjectId, int32_t playerId) const {
  if (!sceneObjectId) return {};
  const meta::SceneObjectId& id = *sceneObjectId;
  switch (id.ObjectType) {
    case meta::SceneObjectType::ExitZone:
      return FindExitZoneEntity(id.ExitZone.Nearest, id.ExitZone.ExitZoneId, playerId);
    case meta::SceneObjectType::Location:
      return FindLocationEntity(id.LocationId);
    case meta::SceneObjectType::ActiveObjectOnScene:
      return FindActiveObjectOnSceneEntity(id.ActiveObjectOnSceneId);
    case meta::SceneObjectType::Item:
      return FindItemEntity(id.ItemId);
    case meta::SceneObjectType::BotSpawnPoint:
      return FindBotSpawnPoint(id.BotSpawnPointId);
    case meta::SceneObjectType::ItemSpawnPoint:
      return FindItemSpawnPoint(id.ItemSpawnPointId);
    default:
      return {};
  }
}

// Returns the first entity whose component has the id.
template <class Component, class Id>
static Entity FindById(const engine::World& world, const engine::EntityQuery& query, Id Component::*field,
                       const Id& id) {
  // The cost grows with the number of entities in the query. If two share an id, the first in the
  // list wins.
  for (const Entity entity : query.ToList())
    if (world.Get<Component>(entity)->*field == id) return entity;
  return {};
}

// The queries are made once and kept. Items need a Position to match, so an item entity without
// one can't be found by a scan.
SceneObjectManager::SceneObjectManager(const BattleSession& battleSession)
    : _battleSession(battleSession),
      _world(battleSession.EntityManager()),
      _exitZones(battleSession.EntityManager().NewQuery().All<ExitZone>()),
      _activeObjects(battleSession.EntityManager().NewQuery().All<ActiveObjectOnScene>()),
      _items(battleSession.EntityManager().NewQuery().All<ItemId, engine::Position>()),
      _personalItems(battleSession.EntityManager().NewQuery().All<ItemId, DroppedItem, engine::Position>()),
      _locations(battleSession.EntityManager().NewQuery().All<Location, engine::Position, TriggerZone>()),
      _botSpawnPoints(battleSession.EntityManager().NewQuery().All<AIPlayerSpawnPoint>()),
      _itemSpawnPoints(battleSession.EntityManager().NewQuery().All<DroppedItemSpawnPoint>()) {}

// Looks in the map first and scans the query only on a miss. A kept entity is checked for
// existence only: its id isn't compared again, so the id of a living entity must not change.
template <class Component>
Entity SceneObjectManager::FindAndKeep(EntityById& known, const engine::EntityQuery& query, UniqueId Component::*field,
                                       const UniqueId& id) const {
  if (id.IsEmpty()) return {};
  const auto kept = known.find(id);
  if (kept != known.end()) {
    if (_world.Exists(kept->second)) return kept->second;
    // The entity is gone, but another may carry the same id by now, so the scan below gets its
    // chance.
    known.erase(kept);
  }
  const Entity found = FindById(_world, query, field, id);
  // A miss isn't kept, so an entity that appears later is still found.
  if (found) known[id] = found;
  return found;
}

Entity SceneObjectManager::FindItemEntity(const UniqueId& itemId) const {
  return FindAndKeep(_itemEntityById, _items, &ItemId::Value, itemId);
}
// Shares its map with FindItemSpawnPoint. An id must therefore not be used for both kinds of
// point, or one lookup could return the entity kept by the other.
Entity SceneObjectManager::FindBotSpawnPoint(const UniqueId& botSpawnPointId) const {
  return FindAndKeep(_spawnPointEntityBySceneObjectId, _botSpawnPoints, &AIPlayerSpawnPoint::BotSpawnPointId,
                     botSpawnPointId);
}
Entity SceneObjectManager::FindItemSpawnPoint(const UniqueId& itemSpawnPointId) const {
  return FindAndKeep(_spawnPointEntityBySceneObjectId, _itemSpawnPoints, &DroppedItemSpawnPoint::ItemSpawnPointId,
                     itemSpawnPointId);
}

Entity SceneObjectManager::FindItemEntity(const ItemSearch& search) const {
  // Without this, -1 would match dropped items whose PersonalForPlayerId is -1 too.
  if (search.Personal && search.PlayerId == -1) return {};
  const std::optional<engine::Aabb> bounds =
      search.LocationId ? TryGetLocationBounds(*search.LocationId) : std::nullopt;
  // Empty bounds mean "anywhere" in the loop, so an unknown location has to end the search here.
  if (search.LocationId && !bounds) return {};
  const Entity character = search.Nearest ? _battleSession.GetPlayerEntity(search.PlayerId) : Entity();
  // Distances are measured from the character, so there is no nearest item without its position.
  if (search.Nearest && !_world.Has<engine::Position>(character)) return {};
  const engine::Vec3 center = PoseOf(_world, character).position;

  Entity nearest;
  float nearestDistance = 0;
  for (const Entity entity : (search.Personal ? _personalItems : _items).ToList()) {
    const items::Item* item = _battleSession.ItemsManager().Find(_world.Get<ItemId>(entity)->Value);
    const engine::Vec3 position = PoseOf(_world, entity).position;
    // Entities whose item the manager doesn't find are passed over.
    if (!item || !items::IsNullOrCompatible(search.ItemsFilter, *item)) continue;
    if (bounds && !bounds->Contains(position)) continue;
    if (search.Personal && _world.Get<DroppedItem>(entity)->PersonalForPlayerId != search.PlayerId) continue;
    if (!search.Nearest) return entity;
    const float distance = engine::Distance(position, center);
    // The first candidate is taken whatever its distance. A tie keeps the earlier one: with
    // distances 5, 3 and 3, the second entity is returned.
    if (nearest && distance >= nearestDistance) continue;
    nearest = entity;
    nearestDistance = distance;
  }
  return nearest;
}

// Returns an upright box of the size of the location's zone, around the entity's position.
std::optional<engine::Aabb> SceneObjectManager::TryGetLocationBounds(int32_t locationId) const {
  const Entity location = FindLocationEntity(locationId);
  if (!location) return {};
  const engine::Vec3 center = PoseOf(_world, location).position;
  // Only the size of OverlapBox counts, not where it lies. A size of (4, 2, 6) at position (10, 0,
  // 0) gives the corners (8, -1, -3) and (12, 1, 3).
  const engine::Vec3 half = _world.Get<TriggerZone>(location)->OverlapBox.Size() * 0.5f;
  return engine::Aabb{center - half, center + half};
}

Entity SceneObjectManager::FindExitZoneEntity(bool nearest, int32_t exitZoneId, int32_t playerId) const {
  // A negative playerId means that no character takes part in the choice.
  const Entity character = playerId < 0 ? Entity() : _battleSession.GetPlayerEntity(playerId);
  return ExitZoneUtils::FindExitZoneEntity(_world, _exitZones.ToList(), character, nearest, exitZoneId);
}

Entity SceneObjectManager::FindLocationEntity(int32_t locationId) const {
  return FindById(_world, _locations, &Location::Id, locationId);
}

Entity SceneObjectManager::FindActiveObjectOnSceneEntity(int32_t activeObjectOnSceneId) const {
  return FindActiveObject(_world, _activeObjects, activeObjectOnSceneId);
}

}  // namespace battle
