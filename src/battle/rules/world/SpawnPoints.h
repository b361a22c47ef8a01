#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"
#include "items/data/AiGlobalSettings.h"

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

// A place for bots, with what has become of them. Ticks are 0 for never.
struct AIPlayerSpawnPoint {
  core::UniqueId BotSpawnPointId;  // of its SceneObject
  // Seconds: from the start of the main phase, and from when its bot was last seen alive.
  int32_t FirstSpawnDelayInSeconds = 0;
  int32_t SpawnPauseInSeconds = 0;
  uint32_t LastSpawnTick = 0;
  bool KeepBotAlive = false;  // a dead one is replaced
  engine::Entity GuardAreaEntity;
  engine::Entity PatrolWaypointsEntity;
  bool AllowPatrolWayPointsRandomly = false;
  items::AiIdleState SpawnIdleState = items::AiIdleState::Default;
  core::UniqueId IdleItemTemplateId;
  // Empty: those of the bot.
  core::UniqueId OverrideAiSettingsId;
  core::UniqueId OverrideIntroBehaviorId;
  bool ApplyIdleStateForFirstSpawnOnly = false;
  bool IsBotSpawnRequested = false;
  uint32_t LastBotAliveTick = 0;
};

// On each of them: who is ready for battle, first come first. Bots are made to be a match for the first one.
struct TriggerByPlayerId {
  int32_t PlayerId = 0;
};
using TriggerByPlayerIdBuffer = engine::DynamicList<TriggerByPlayerId>;

// --- On the entity of a patrol's first waypoint

struct SpawnPointWaypoint {
  engine::Vec3 Position;
};
using SpawnPointWaypointsList = engine::DynamicList<SpawnPointWaypoint>;

// What there is to look at from a waypoint.
struct SpawnPointViewpoint {
  int32_t PointIndex = 0;
  engine::Vec3 Position;
};
using SpawnPointViewpointsList = engine::DynamicList<SpawnPointViewpoint>;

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
