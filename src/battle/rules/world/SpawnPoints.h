#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"
#include "items/data/AiGlobalSettings.h"

// The points where players' characters appear in the world.
namespace battle {

// A spawn point of the map.
struct SpawnPoint {
  enum class Type : int32_t { Player = 0, BotPlayer = 1 };

  Type ObjectType = Type::Player;
  core::UniqueId BotSpawnPointId;  // of its SceneObject
  int32_t SpawnPointId = -1;       // used by map settings; -1: none
  // The account levels for which the point is used; -1: no limit.
  int32_t MinLevelRequirements = -1;
  int32_t MaxLevelRequirements = -1;
};
void Describe(engine::TypeBuilder<SpawnPoint::Type>& t);

// A spawn point for bots, and the state of its bot. Ticks are 0 for "never".
struct AIPlayerSpawnPoint {
  core::UniqueId BotSpawnPointId;  // of its SceneObject
  // Seconds: after the start of the main phase, and after the point's bot was last seen alive.
  int32_t FirstSpawnDelayInSeconds = 0;
  int32_t SpawnPauseInSeconds = 0;
  uint32_t LastSpawnTick = 0;
  bool KeepBotAlive = false;  // a dead bot is replaced
  engine::Entity GuardAreaEntity;
  engine::Entity PatrolWaypointsEntity;
  bool AllowPatrolWayPointsRandomly = false;
  items::AiIdleState SpawnIdleState = items::AiIdleState::Default;
  core::UniqueId IdleItemTemplateId;
  // Empty: the bot's own settings apply.
  core::UniqueId OverrideAiSettingsId;
  core::UniqueId OverrideIntroBehaviorId;
  bool ApplyIdleStateForFirstSpawnOnly = false;
  bool IsBotSpawnRequested = false;
  uint32_t LastBotAliveTick = 0;
};

// A list on each point: the players ready for battle, the oldest first. Bots are made as strong as the first player.
struct TriggerByPlayerId {
  int32_t PlayerId = 0;
};
using TriggerByPlayerIdBuffer = engine::DynamicList<TriggerByPlayerId>;

// --- Components of the entity of a patrol's first waypoint

struct SpawnPointWaypoint {
  engine::Vec3 Position;
};
using SpawnPointWaypointsList = engine::DynamicList<SpawnPointWaypoint>;

// A point that a bot looks at from a waypoint.
struct SpawnPointViewpoint {
  int32_t PointIndex = 0;
  engine::Vec3 Position;
};
using SpawnPointViewpointsList = engine::DynamicList<SpawnPointViewpoint>;

// --- Components of the player's connection, while the spawn point is chosen

struct SpawnPointRequest {
  core::UniqueId AccountId;
};

// The chosen spawn point. Removed when the character is made.
struct SpawnPointLink {
  engine::Entity Entity;  // the spawn point; null: use the fields below
  engine::Vec3 Position;
  engine::Quat Rotation;
};
// Added with SpawnPointLink. The code that informs the client removes it.
struct SpawnPointAssignedTag {};

}  // namespace battle
