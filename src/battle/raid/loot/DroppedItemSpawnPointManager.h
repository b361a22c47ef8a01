#pragma once

#include "items/spawn/ItemPresets.h"

namespace core {
class ConfigVarManager;
class ILoadableRepositoryManager;
}  // namespace core

namespace battle {

class IDroppedItemSpawnPointDataRepository;
class IItemSpawnPointDataRepository;
struct DroppedItemSpawnPoint;

// The item that was made for a spawn point, with its contents.
struct SpawnedItemInfo {
  items::ItemPtr Item;  // null: no item
  bool IsPersonal = false;
};

// Makes the loot for single spawn points, which belong to no group.
class DroppedItemSpawnPointManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit DroppedItemSpawnPointManager(const core::ILoadableRepositoryManager& repositories);

  // Returns no item on a problem, which is logged, and for personal loot unless it is made `forPlayer`.
  SpawnedItemInfo TrySpawnItems(const DroppedItemSpawnPoint& itemSpawnPoint, const items::GenerateContext& context,
                                bool forPlayer) const;

 private:
  const IItemSpawnPointDataRepository& _spawnPoints;
  const IDroppedItemSpawnPointDataRepository& _legacySpawnPoints;
};

}  // namespace battle
