/*
 * Sets up trigger zones and finds what is inside them. A zone's box is placed at its pose and
 * widened to an upright box, the collision world returns the bodies that overlap it, and these
 * become a map from entity to distance. TriggerRadius isn't applied on the way, so whoever reads
 * the distances has to compare them with it.
 */
#include "battle/rules/state/TriggerZone.h"

#include <cmath>

#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/config/ConfigVarManager.h"
#include "core/values/DataRecords.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"
#include "items/components/ZoneComponents.h"
#include "items/model/Item.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

core::ConfigVar* _enableDebugLog;

// Returns the upright box around `box` placed at the pose. A box of negative size is returned as it is.
engine::Aabb PlaceBox(const engine::Aabb& box, const engine::Pose& pose) {
  const Vec3 half = box.Size() * 0.5f;
  // Checked before the pose is used, so such a box is neither moved nor turned.
  if (half.x < 0 || half.y < 0 || half.z < 0) return box;
  const Vec3 center = pose.position + engine::Rotate(pose.rotation, box.Center());
  Vec3 extents;
  // Each half side is turned by itself, and the absolute parts are summed so that opposite signs
  // can't cancel out. Half sides of 2, 1 and 1, turned by 45 degrees around y, give about 2.12, 1
  // and 2.12: the result encloses the turned box but is larger.
  for (const Vec3 side : {Vec3{half.x, 0, 0}, Vec3{0, half.y, 0}, Vec3{0, 0, half.z}}) {
    const Vec3 turned = engine::Rotate(pose.rotation, side);
    extents = extents + Vec3{std::abs(turned.x), std::abs(turned.y), std::abs(turned.z)};
  }
  return {center - extents, center + extents};
}

}  // namespace

int InsideTriggerZone::IndexOf(const engine::DynamicList<InsideTriggerZone>& insideTriggerZones,
                               engine::Entity entity) {
  for (int i = 0; i < insideTriggerZones.Count(); ++i)
    if (insideTriggerZones[i].Entity == entity) return i;
  return -1;
}

void TriggerZoneUtils::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_enableDebugLog,
                         {"trigger_zone.debug_log", "false", "Enable debug logging for TriggerZZone system"});
}
// RegisterConfigVars has to run first, because the pointer is null until then.
bool TriggerZoneUtils::IsDebugLogEnabled() {
  return _enableDebugLog->BoolValue();
}

void TriggerZoneUtils::AddTriggerZone(engine::World& world, Entity entity, const TriggerZone& triggerZone) {
  world.Add(entity, triggerZone);
  // Added empty along with the zone, so there is a list to search before anyone has entered.
  world.Add(entity, engine::DynamicList<InsideTriggerZone>());
}

// The three parts are independent: an item can give its entity any mix of them, or none.
void TriggerZoneUtils::AddZoneOfItem(engine::World& world, Entity entity, const items::Item& item) {
  if (const auto* zone = item.GetComponent<items::TriggerZoneComponent>()) {
    const Vec3 center = core::ToVector3(zone->Offset()), half = core::ToVector3(zone->Size()) * 0.5f;
    // TriggerRadius stays 0 here, so the whole box counts, and only moving bodies are found.
    AddTriggerZone(
        world, entity,
        {.OverlapBox = {center - half, center + half},
         .CollisionFilter = {.belongsTo = CollisionCategory::kZones, .collidesWith = CollisionCategory::kCharacters},
         .GenerateEvents = true});
  }
  if (const auto* damage = item.GetComponent<items::DamageZoneComponent>())
    world.Add(entity, DamageZone{damage->DamageZoneSettings()});
  if (const auto* location = item.GetComponent<items::LocationComponent>())
    world.Add(entity, Location{location->LocationId()});
}

void TriggerZoneUtils::FindOverlapBodies(const TriggerZone& triggerZone, const engine::Pose& pose,
                                         const engine::CollisionWorld& collisionWorld,
                                         std::vector<int>& overlapBodies) {
  collisionWorld.Overlap(PlaceBox(triggerZone.OverlapBox, pose), triggerZone.CollisionFilter,
                         triggerZone.CheckStaticWorld ? engine::BodyChoice::All : engine::BodyChoice::Moving,
                         overlapBodies);
}

void TriggerZoneUtils::GetOverlapEntitiesWithDistances(const engine::World& world, const TriggerZone& triggerZone,
                                                       const engine::Pose& pose, Overlap& overlap) {
  const engine::CollisionWorld& collisionWorld = world.Physics().Collisions();
  FindOverlapBodies(triggerZone, pose, collisionWorld, overlap.Bodies);
  auto& distances = overlap.Distances;
  distances.Clear();
  for (const int index : overlap.Bodies) {
    const engine::CollisionBody& body = collisionWorld.Body(index);
    const float distance = engine::Distance(pose.position, body.pose.position);
    if (!triggerZone.HitOwnerColliderSupport) {
      distances.Set(body.entity, distance);
      continue;
    }
    // A character can have several hit colliders; under their owner they become one entry.
    const Entity entity = OwnerOf(world, body.entity);
    // Another collider of a known owner is averaged into the stored distance: 2 and then 4 metres
    // give 3.
    if (float* known = distances.Find(entity)) {
      *known = (*known + distance) / 2;
    } else {
      distances.Set(entity, distance);
    }
  }
}

}  // namespace battle
