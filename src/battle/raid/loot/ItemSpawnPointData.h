#pragma once

#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "engine/base/OrderedMap.h"
#include "items/spawn/LootGenerators.h"

// What lies at the places of a map where items appear. Each place has a row of its own; those of a group share what the
// group draws. Older maps describe the same in files of their own.
namespace battle {

struct ItemSpawnPointData {
  ENGINE_RECORD(ItemSpawnPointData)
  core::UniqueId SpawnPointId;
  std::string SpawnPointName;  // for designers
  float Chance = 0;            // that there is anything
  items::ItemAtSpawnPointPtr Item;
  bool Personal = false;  // every player finds some, and sees nobody else's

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
    bool IsUnique = false;  // nothing that the group has given already
  };
  struct Group {
    ENGINE_RECORD(Group)
    core::UniqueId SpawnPointsGroupId;
    std::vector<Point> Points;
    std::vector<Preset> Roots;         // of which one is taken: each of its items gets a place
    std::vector<Preset> RootChildren;  // are spread over them
    bool IsPersonal = false;           // every player who meets the requirement of the root finds some
    std::string LogName;               // in messages; no file has it
  };
  std::vector<Group> Groups;
};

using IItemSpawnPointGroupDataRepository = core::ISingleObjectDataRepository<ItemSpawnPointGroupData>;
class ItemSpawnPointGroupDataRepository final : public core::SingleObjectDataRepository<ItemSpawnPointGroupData> {
 public:
  std::string_view FilePath() const override { return "item_spawn_point_groups.json"; }
};

// Groups that have names in place of ids.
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
