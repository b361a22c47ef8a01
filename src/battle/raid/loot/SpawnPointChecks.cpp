/*
 * Walks the scene objects below the given roots and logs an error for each mismatch in ids or
 * names, without changing anything. Both checks get their objects from one search, which finds
 * nothing for a file that isn't a scene, so they need no test of their own.
 */
#include "battle/raid/loot/SpawnPointChecks.h"

#include <filesystem>
#include <map>

#include "battle/raid/loot/DroppedItemSpawnPointAuthoring.h"
#include "battle/rules/world/SceneObject.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace battle::SpawnPointChecks {

static const engine::Logger kLog = engine::Logger::Get("SpawnPointChecks");

static std::vector<const SceneObjectAuthoring*> FindSceneObjects(const std::string& file,
                                                                 std::span<engine::SceneObject* const> roots) {
  std::vector<const SceneObjectAuthoring*> found;
  if (!file.ends_with(".scene")) return found;
  for (const engine::SceneObject* root : roots)
    for (const auto* object : root->FindAllBelow<SceneObjectAuthoring>()) found.push_back(object);
  return found;
}

void CheckIds(const std::string& file, std::span<engine::SceneObject* const> roots) {
  // Maps each id to the first object that has it. Since emplace keeps the old entry, three objects
  // A, B and C with one id give two errors, B against A and C against A. Objects with an empty id
  // never enter the map and so aren't reported as duplicates of each other.
  std::map<core::UniqueId, std::string> names;
  for (const SceneObjectAuthoring* object : FindSceneObjects(file, roots)) {
    const std::string& name = object->Object().Name();
    if (object->Id().IsEmpty()) {
      kLog.Error("{File}: {Name} has no id", file, name);
    } else if (const auto [known, isNew] = names.emplace(object->Id(), name); !isNew) {
      kLog.Error("{File}: {Name} has the id of {Other} ({Id})", file, name, known->second, object->Id());
    }
  }
}

static void CheckName(const std::string& file, const engine::SceneObject& object, const std::string& name) {
  if (object.Name() != name) kLog.Error("{File}: {Name} has to be called {CorrectName}", file, object.Name(), name);
}

void CheckNames(const ItemSpawnPointGroupData& groups, const std::string& file,
                std::span<engine::SceneObject* const> roots) {
  // The file name without folder and extension: "maps/Harbor.scene" gives "Harbor".
  const std::string map = std::filesystem::path(file).stem().string();
  for (const SceneObjectAuthoring* object : FindSceneObjects(file, roots)) {
    if (const auto* group = object->Find<ItemSpawnPointGroupAuthoring>())
      CheckName(file, object->Object(), group->MakeName(map));
    const auto* spawnPoint = object->Find<DroppedItemSpawnPointAuthoring>();
    if (!spawnPoint) continue;
    // Legacy points may have any object name, but the comparison with the group data below still
    // applies to them.
    if (!spawnPoint->IsLegacy()) CheckName(file, object->Object(), spawnPoint->MakeName(map));
    for (const ItemSpawnPointGroupData::Group& group : groups.Groups)
      for (const ItemSpawnPointGroupData::Point& point : group.Points)
        if (point.SpawnPointId == object->Id() && !point.SpawnPointName.starts_with(map))
          kLog.Error("{File}: {Name} gets no loot, since its group calls it {DataName}", file, object->Object().Name(),
                     point.SpawnPointName);
  }
}

}  // namespace battle::SpawnPointChecks
