#pragma once

#include <cstdint>
#include <string>

#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"

namespace meta {

// The kinds of objects on a map that data can refer to.
enum class SceneObjectType : int32_t {
  Undefined = 0,
  ExitZone = 1,
  Location = 2,
  ActiveObjectOnScene = 3,
  Item = 4,
  BotSpawnPoint = 5,
  ItemSpawnPoint = 6
};
void Describe(engine::TypeBuilder<SceneObjectType>& t);

struct ExitZoneIdentifier {
  ENGINE_RECORD(ExitZoneIdentifier)
  bool Nearest = false;    // the exit nearest to the player; ExitZoneId is ignored
  int32_t ExitZoneId = 0;  // begins at 1

  std::string ToString() const;
  friend bool operator==(const ExitZoneIdentifier&, const ExitZoneIdentifier&) = default;
};

// Refers to an object on a map: the kind selects the field with the object's id or number. Code that shares a
// SceneObjectId also shares the ItemId that is found for it.
struct SceneObjectId {
  ENGINE_RECORD(SceneObjectId)
  SceneObjectType ObjectType = SceneObjectType::Undefined;
  ExitZoneIdentifier ExitZone;
  int32_t LocationId = 0;
  int32_t ActiveObjectOnSceneId = 0;
  core::UniqueId ItemId;  // set when the item is found; never in files
  core::UniqueId BotSpawnPointId;
  core::UniqueId ItemSpawnPointId;
  // These describe the item while ItemId is empty. They are never sent.
  items::ItemsFilterPtr ItemFilter;
  bool Personal = false;  // only items that were dropped for this player
  bool Nearest = false;   // the item nearest to the player, else the first one found
  bool ItemInLocation = false;
  int32_t ItemLocationId = 0;

  // For example "Location-3"; spawn points have no text.
  std::string ToString() const;
  // Ignores spawn points and the description of the item.
  friend bool operator==(const SceneObjectId& a, const SceneObjectId& b);
};

}  // namespace meta
