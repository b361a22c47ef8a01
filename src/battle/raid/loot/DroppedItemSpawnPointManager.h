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

// An item that was made for a place of the map, with its contents.
struct SpawnedItemInfo {
  items::ItemPtr Item;  // null: there is none
  bool IsPersonal = false;
};

// Makes the loot of single places.
class DroppedItemSpawnPointManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit DroppedItemSpawnPointManager(const core::ILoadableRepositoryManager& repositories);

  // Problems are logged and give nothing.
  SpawnedItemInfo TrySpawnItems(const DroppedItemSpawnPoint& itemSpawnPoint,
                                const items::GenerateContext& context) const;

 private:
  const IItemSpawnPointDataRepository& _spawnPoints;
  const IDroppedItemSpawnPointDataRepository& _legacySpawnPoints;
};

}  // namespace battle
