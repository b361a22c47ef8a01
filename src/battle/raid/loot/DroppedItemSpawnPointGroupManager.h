#pragma once

#include <string_view>
#include <vector>

#include "battle/raid/loot/DroppedItemSpawnPointManager.h"
#include "battle/raid/loot/ItemSpawnPointData.h"
#include "engine/base/OrderedMap.h"

namespace battle {

// Makes the loot that groups of places share. What is there for everybody is made once, for the first player who may
// have it.
class DroppedItemSpawnPointGroupManager {
 public:
  // Keeps the groups whose places are all in that scene.
  void InitializeFrom(const core::ILoadableRepositoryManager& repositories, std::string_view sceneName);

  // By the ids of the places.
  using SpawnedItems = engine::OrderedMap<core::UniqueId, SpawnedItemInfo>;
  SpawnedItems SpawnGroups(const items::GenerateContext& context);

 private:
  std::vector<ItemSpawnPointGroupData::Group> _availableGroups;  // in the order of their turns
};

}  // namespace battle
