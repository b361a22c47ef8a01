/*
 * Turns each hit of the update into a push, direction times impact power, and stores it on the
 * character who was hit. The static methods do the merging and are also called by
 * RemoteDamageEventMessageClientHandler, so pushes from local hits and from server messages follow
 * the same rule.
 */
#include "battle/rules/damage/DamageImpactUpdateSystem.h"

#include <algorithm>

#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/state/DamageEvent.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

void DamageImpactUpdateSystem::Describe(engine::TypeBuilder<DamageImpactUpdateSystem>& t) {
  t.Base<engine::System>();
}
void DamageImpactUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDamagePhaseSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void DamageImpactUpdateSystem::OnCreate() {
  _hits = NewQuery().All<DamageEvent>();
}

void DamageImpactUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  // Goes through the event entities and not through DamageEventSystem's list, where predicted hits
  // can stay for several updates and would be recorded again under each new tick.
  Each(_hits, [&](engine::Entity entity) {
    const DamageEvent& event = *world.Get<DamageEvent>(entity);
    AddOrUpdatePhysicsImpactData(
        world, event.Target,
        {.ProjectileId = event.ProjectileId,
         .BodyPartId = event.BodyPartId,
         .ImpactImpulse = event.Direction * DamageRules::CalculateImpactPowerFromDistance(event),
         .HitPosition = event.HitPosition,
         .Tick = tick});
  });
}

void DamageImpactUpdateSystem::AddOrUpdatePhysicsImpactData(engine::World& world, engine::Entity target,
                                                            const PhysicsImpactData& impact) {
  if (auto* impacts = world.Get<PhysicsImpacts>(target)) AddOrUpdatePhysicsImpactData(*impacts, impact);
}

void DamageImpactUpdateSystem::AddOrUpdatePhysicsImpactData(PhysicsImpacts& impacts, const PhysicsImpactData& impact) {
  const auto known = std::ranges::find_if(impacts, [&](const PhysicsImpactData& other) {
    return other.ProjectileId == impact.ProjectileId && other.BodyPartId == impact.BodyPartId &&
           other.Tick == impact.Tick;
  });
  if (known == impacts.end()) {
    impacts.Add(impact);
  } else if (LengthSquared(impact.ImpactImpulse) > LengthSquared(known->ImpactImpulse)) {
    // Pushes are not added up, and the first hit position stays. An impulse of (0, 0, 6) replaces
    // (3, 4, 0), as 36 is more than 25; an equal one changes nothing.
    known->ImpactImpulse = impact.ImpactImpulse;
  }
}

}  // namespace battle
