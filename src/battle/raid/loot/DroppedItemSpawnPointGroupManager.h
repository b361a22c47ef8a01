#pragma once

#include <string_view>
#include <vector>

#include "battle/raid/loot/DroppedItemSpawnPointManager.h"
#include "battle/raid/loot/ItemSpawnPointData.h"
#include "engine/base/OrderedMap.h"

namespace battle {

// Makes the loot for groups of spawn points. Loot for everybody is made once, for the first player who meets the
// group's requirement.
class DroppedItemSpawnPointGroupManager {
 public:
  // Keeps only the groups whose spawn points are all in that scene.
  void InitializeFrom(const core::ILoadableRepositoryManager& repositories, std::string_view sceneName);

  // By the ids of the spawn points.
  using SpawnedItems = engine::OrderedMap<core::UniqueId, SpawnedItemInfo>;
  // Personal loot is made only `forPlayer`.
  SpawnedItems SpawnGroups(const items::GenerateContext& context, bool forPlayer);

 private:
  std::vector<ItemSpawnPointGroupData::Group> _availableGroups;  // in the order in which they spawn
};

}  // namespace battle
