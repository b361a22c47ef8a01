#pragma once

#include <span>
#include <string>

#include "battle/raid/loot/ItemSpawnPointData.h"

namespace engine {
class SceneObject;
}

// For check_templates: faults of a map that cost players their loot without a word in the log. Each function logs an
// error for each fault, and ignores files that aren't scenes.
namespace battle::SpawnPointChecks {

// Finds objects without an id, and ids that several objects have.
void CheckIds(const std::string& file, std::span<engine::SceneObject* const> roots);

// Finds spawn points and groups whose names don't tell where they are. With the name of another map in the design data,
// a group gets no loot.
void CheckNames(const ItemSpawnPointGroupData& groups, const std::string& file,
                std::span<engine::SceneObject* const> roots);

}  // namespace battle::SpawnPointChecks
