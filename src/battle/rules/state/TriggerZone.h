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

// A trigger zone knows which characters are inside, in every world. Exits, locations of quests and other places that
// react to characters are trigger zones with a further component.
namespace battle {

struct TriggerZone {
  int32_t Id = -1;  // set by designers
  // Only entities within this distance of the zone's position are inside; 0: all entities in the box.
  float TriggerRadius = 0;
  engine::Aabb OverlapBox;  // in the zone's space
  engine::CollisionFilter CollisionFilter;
  bool CheckStaticWorld = false;  // else only moving bodies are found
  bool GenerateEvents = false;
  bool HitOwnerColliderSupport = false;  // a hit collider stands for its owner
};

// The entities inside a zone, the first to enter first: an engine::DynamicList on the zone. Stays when the zone is
// removed, until all of them have got a LeaveTriggerZoneEvent.
struct InsideTriggerZone {
  static constexpr bool kIsCleanup = true;
  engine::Entity Entity;
  int32_t LocationId = -1;  // of the zone when the entity came; -1: none
  uint32_t EntranceTick = 0;
  // For zones that do damage.
  uint32_t LastTriggerTick = 0;
  float DurationCorrection = 0;  // seconds

  // -1 when the entity isn't inside.
  static int IndexOf(const engine::DynamicList<InsideTriggerZone>& insideTriggerZones, engine::Entity entity);
};

// On a zone that is a location for quests.
struct Location {
  int32_t Id = 0;
};

// --- Events: entities of their own, made in the tick after the entity moved

struct EnterTriggerZoneEvent {
  engine::Entity TriggerZone;
  engine::Entity EnteredEntity;
  int32_t LocationId = -1;
};
struct LeaveTriggerZoneEvent {
  engine::Entity TriggerZone;  // null when the zone was removed
  engine::Entity GoneEntity;
  int32_t LocationId = -1;
};

namespace TriggerZoneUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
bool IsDebugLogEnabled();

void AddTriggerZone(engine::World& world, engine::Entity entity, const TriggerZone& triggerZone);
// Adds the TriggerZone, the DamageZone and the Location that the item's template describes to the item's entity.
void AddZoneOfItem(engine::World& world, engine::Entity entity, const items::Item& item);

// Replaces the list by the indices of the bodies that overlap the zone's box.
void FindOverlapBodies(const TriggerZone& triggerZone, const engine::Pose& pose,
                       const engine::CollisionWorld& collisionWorld, std::vector<int>& overlapBodies);

// The distance of each entity in the zone from the zone's position. Reuse the object to save memory.
struct Overlap {
  engine::OrderedMap<engine::Entity, float> Distances;
  std::vector<int> Bodies;
};
void GetOverlapEntitiesWithDistances(const engine::World& world, const TriggerZone& triggerZone,
                                     const engine::Pose& pose, Overlap& overlap);

}  // namespace TriggerZoneUtils
}  // namespace battle
