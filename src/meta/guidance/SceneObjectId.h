#pragma once

#include <cstdint>
#include <string>

#include "core/values/UniqueId.h"
#include "items/filters/IItemsFilter.h"

namespace meta {

// The kinds of things on a map that data can name.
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
  bool Nearest = false;    // the one nearest to the player...
  int32_t ExitZoneId = 0;  // ...or this; numbers begin at 1

  std::string ToString() const;
  friend bool operator==(const ExitZoneIdentifier&, const ExitZoneIdentifier&) = default;
};

// Names a thing on a map by its kind and its number or id: the field of that kind counts. Those who hold the same
// object share what is found out about it.
struct SceneObjectId {
  ENGINE_RECORD(SceneObjectId)
  SceneObjectType ObjectType = SceneObjectType::Undefined;
  ExitZoneIdentifier ExitZone;
  int32_t LocationId = 0;
  int32_t ActiveObjectOnSceneId = 0;
  core::UniqueId ItemId;  // filled in when the item is found; files never have it
  core::UniqueId BotSpawnPointId;
  core::UniqueId ItemSpawnPointId;
  // Without an ItemId: which item is meant. They never leave the machine.
  items::ItemsFilterPtr ItemFilter;
  bool Personal = false;  // only what was dropped for this player
  bool Nearest = false;   // to the player, else the first that is found
  bool ItemInLocation = false;
  int32_t ItemLocationId = 0;

  // As "Location-3"; spawn points have no text of their own.
  std::string ToString() const;
  // Spawn points and the rules for finding an item don't count.
  friend bool operator==(const SceneObjectId& a, const SceneObjectId& b);
};

}  // namespace meta
