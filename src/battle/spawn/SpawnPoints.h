#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

// Where players come into the world.
namespace battle {

// A place for it.
struct SpawnPoint {
  enum class Type : int32_t { Player = 0, BotPlayer = 1 };

  Type ObjectType = Type::Player;
  core::UniqueId BotSpawnPointId;  // of its SceneObject
  int32_t SpawnPointId = -1;       // by which maps name it; -1 without a number
  // Levels of accounts that get it; -1 without a limit.
  int32_t MinLevelRequirements = -1;
  int32_t MaxLevelRequirements = -1;
};
void Describe(engine::TypeBuilder<SpawnPoint::Type>& t);

// A place for bots.
struct AIPlayerSpawnPoint {
  core::UniqueId BotSpawnPointId;  // of its SceneObject
};

// --- The choice, on the connection of the player

struct SpawnPointRequest {
  core::UniqueId AccountId;
};

// The answer, used up when the character is made.
struct SpawnPointLink {
  engine::Entity Entity;  // whose place counts; null for the two below
  engine::Vec3 Position;
  engine::Quat Rotation;
};
// Comes with it; whoever tells the client takes it away.
struct SpawnPointAssignedTag {};

}  // namespace battle
