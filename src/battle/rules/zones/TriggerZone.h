#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class CollisionWorld;
class World;
}  // namespace engine
namespace items {
class Item;
}

// A zone knows who stands in it, in every world. Exits, places of quests and all else that reacts to people is one,
// with a component of its own beside these.
namespace battle {

constexpr uint32_t kZoneCategory = 1 << 4;
constexpr uint32_t kCharacterCategory = 1 << 1;

struct TriggerZone {
  int32_t Id = -1;  // by which designers name it
  // Whoever comes nearer to the zone's position than that is inside; 0 for all in the box.
  float TriggerRadius = 0;
  engine::Aabb OverlapBox;  // in the zone's space
  engine::CollisionFilter CollisionFilter;
  bool CheckStaticWorld = false;  // else only bodies that move
  bool GenerateEvents = false;
  bool HitOwnerColliderSupport = false;  // hit colliders stand for their owner
};

// Who is inside, in the order in which they came: an engine::DynamicList on the zone, which outlives it until everyone
// was told to have left.
struct InsideTriggerZone {
  static constexpr bool kIsCleanup = true;
  engine::Entity Entity;
  int32_t LocationId = -1;  // of the zone when they came; -1 without one
  uint32_t EntranceTick = 0;
  // For zones that hurt.
  uint32_t LastTriggerTick = 0;
  float DurationCorrection = 0;  // seconds

  // -1 when it isn't inside.
  static int IndexOf(const engine::DynamicList<InsideTriggerZone>& insideTriggerZones, engine::Entity entity);
};

// On a zone: it is a place that quests know.
struct Location {
  int32_t Id = 0;
};

// --- Entities of their own, in the tick after it happened

struct EnterTriggerZoneEvent {
  engine::Entity TriggerZone;
  engine::Entity EnteredEntity;
  int32_t LocationId = -1;
};
struct LeaveTriggerZoneEvent {
  engine::Entity TriggerZone;  // null when the zone is gone
  engine::Entity GoneEntity;
  int32_t LocationId = -1;
};

namespace TriggerZoneUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
bool IsDebugLogEnabled();

void AddTriggerZone(engine::World& world, engine::Entity entity, const TriggerZone& triggerZone);
// Makes the item's entity the zone and the place that its template says it is, if any.
void AddZoneOfItem(engine::World& world, engine::Entity entity, const items::Item& item);

// Replaces the list by the indices of the bodies that the zone's box meets.
void FindOverlapBodies(const TriggerZone& triggerZone, const engine::Pose& pose,
                       const engine::CollisionWorld& collisionWorld, std::vector<int>& overlapBodies);

// How far each of them is from the zone's position.
using Distances = engine::OrderedMap<engine::Entity, float>;
Distances GetOverlapEntitiesWithDistances(const engine::World& world, const TriggerZone& triggerZone,
                                          const engine::Pose& pose);

}  // namespace TriggerZoneUtils
}  // namespace battle
