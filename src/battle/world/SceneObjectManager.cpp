/*
 * Finds item entities and item spawn points by id. Items are looked up in a map first, and a scan
 * over the query follows if that fails; spawn points are scanned for on each call.
 */
#include "battle/world/SceneObjectManager.h"

#include "battle/items/DroppedItem.h"
#include "battle/items/ItemEntityComponents.h"
#include "engine/entity/Transforms.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

SceneObjectManager::SceneObjectManager(engine::World& world)
    : _world(world),
      _items(world.NewQuery().All<ItemId, engine::Position>()),
      _itemSpawnPoints(world.NewQuery().All<DroppedItemSpawnPoint>()) {}

Entity SceneObjectManager::FindItemEntity(const UniqueId& itemId) const {
  if (itemId.IsEmpty()) return {};
  const auto known = _itemEntities.find(itemId);
  if (known != _itemEntities.end()) {
    if (_world.Exists(known->second)) return known->second;
    // The remembered entity is gone, so its entry is dropped and the scan may find another entity
    // with the same id.
    _itemEntities.erase(known);
  }
  Entity found;
  Each(_items, [&](Entity entity) {
    if (!found && _world.Get<ItemId>(entity)->Value == itemId) found = entity;
  });
  // A miss is not kept, so an item that appears later can still be found.
  if (found) _itemEntities[itemId] = found;
  return found;
}

Entity SceneObjectManager::FindItemSpawnPoint(const UniqueId& itemSpawnPointId) const {
  Entity found;
  Each(_itemSpawnPoints, [&](Entity entity) {
    if (!found && _world.Get<DroppedItemSpawnPoint>(entity)->ItemSpawnPointId == itemSpawnPointId) found = entity;
  });
  return found;
}

}  // namespace battle
