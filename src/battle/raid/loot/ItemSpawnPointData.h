#pragma once

#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "engine/base/OrderedMap.h"
#include "items/spawn/LootGenerators.h"

// The loot at the spawn points of a map. Each spawn point has a row of its own; the points of a group share the loot of
// the group. Older maps have files of their own for the same data.
namespace battle {

struct ItemSpawnPointData {
  ENGINE_RECORD(ItemSpawnPointData)
  core::UniqueId SpawnPointId;
  std::string SpawnPointName;  // for designers
  float Chance = 0;            // that any item spawns
  items::ItemAtSpawnPointPtr Item;
  bool Personal = false;  // each player finds an own item, and can't see those of others

  const core::UniqueId& GetId() const { return SpawnPointId; }
};

class IItemSpawnPointDataRepository : public core::IMultiObjectDataRepository<ItemSpawnPointData, core::UniqueId> {};
class ItemSpawnPointDataRepository final
    : public core::MultiObjectDataRepository<ItemSpawnPointData, core::UniqueId, IItemSpawnPointDataRepository> {
 public:
  std::string_view FilePath() const override { return "item_spawn_points.json"; }
};

class IDroppedItemSpawnPointDataRepository
    : public core::IMultiObjectDataRepository<ItemSpawnPointData, core::UniqueId> {};
class DroppedItemSpawnPointDataRepository final
    : public core::MultiObjectDataRepository<ItemSpawnPointData, core::UniqueId, IDroppedItemSpawnPointDataRepository> {
 public:
  std::string_view FilePath() const override { return "dropped_item_spawn_points.json"; }
};

// --- Groups

struct ItemSpawnPointGroupData {
  ENGINE_RECORD(ItemSpawnPointGroupData)

  struct Point {
    ENGINE_RECORD(Point)
    core::UniqueId SpawnPointId;
    std::string SpawnPointName;  // begins with the name of its scene
  };
  struct Preset {
    ENGINE_RECORD(Preset)
    items::ItemsFilterPtr UnlockRequirement;
    items::ItemAtSpawnPointPtr ItemAtSpawnPoint;
    float Chance = 0;
    int32_t Count = 0;
    bool IsUnique = false;  // no item that the group has spawned already
  };
  struct Group {
    ENGINE_RECORD(Group)
    core::UniqueId SpawnPointsGroupId;
    std::vector<Point> Points;
    std::vector<Preset> Roots;         // one root is chosen, and each of its items gets a spawn point
    std::vector<Preset> RootChildren;  // their items are put into the root's items
    bool IsPersonal = false;           // each player who meets the root's requirement gets own items
    std::string LogName;               // for the log; set by code
  };
  std::vector<Group> Groups;
};

using IItemSpawnPointGroupDataRepository = core::ISingleObjectDataRepository<ItemSpawnPointGroupData>;
class ItemSpawnPointGroupDataRepository final : public core::SingleObjectDataRepository<ItemSpawnPointGroupData> {
 public:
  std::string_view FilePath() const override { return "item_spawn_point_groups.json"; }
};

// The groups of older maps, with names in place of ids.
struct DroppedItemSpawnPointGroupData {
  ENGINE_RECORD(DroppedItemSpawnPointGroupData)

  struct Preset : ItemSpawnPointGroupData::Preset {
    ENGINE_RECORD(Preset)
  };
  struct Group {
    ENGINE_RECORD(Group)
    std::string SpawnPointsGroupName;
    std::vector<Preset> Roots;
    std::vector<Preset> RootChilds;
  };
  engine::OrderedMap<std::string, std::vector<ItemSpawnPointGroupData::Point>> GroupNameToPoints;
  std::vector<Group> Groups;
};

using IDroppedItemSpawnPointGroupDataRepository = core::ISingleObjectDataRepository<DroppedItemSpawnPointGroupData>;
class DroppedItemSpawnPointGroupDataRepository final
    : public core::SingleObjectDataRepository<DroppedItemSpawnPointGroupData> {
 public:
  std::string_view FilePath() const override { return "dropped_item_spawn_point_groups.json"; }
};

}  // namespace battle
