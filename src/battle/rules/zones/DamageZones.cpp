/*
 * Deals repeated damage to characters inside a zone. A zone is an entity with damage settings and
 * a list of those inside; the list is read after TriggerZoneUpdateSystem has run. On each server
 * update the system goes through the lists, keeps the timing in the list entries themselves, and
 * creates a DamageEvent entity for each hit that is due.
 */
#include "battle/rules/zones/DamageZones.h"

#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/TriggerZone.h"
#include "core/random/RandomUtils.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

// Position and Rotation get their default values, so the caller has to place the zone afterwards.
void DamageZoneUtils::CreateDamageZone(engine::World& world, Entity entity, int32_t id, uint32_t belongsTo,
                                       uint32_t collidesWith, const engine::Aabb& overlapBox,
                                       const items::DamageZoneSettingsData& settings) {
  world.Add(entity, engine::Position());
  world.Add(entity, engine::Rotation());
  TriggerZoneUtils::AddTriggerZone(
      world, entity,
      {.Id = id, .OverlapBox = overlapBox, .CollisionFilter = {.belongsTo = belongsTo, .collidesWith = collidesWith}});
  world.Add(entity, DamageZone{settings});
}

void DamageZoneAuthoring::Describe(engine::TypeBuilder<DamageZoneAuthoring>& t) {
  t.Base<Component>();
  t.Field("_settings", &DamageZoneAuthoring::_settings);
}
void DamageZoneAuthoring::Convert(engine::ConvertContext& context) {
  // Adds only the settings. The update system skips the entity unless it also has a list of
  // InsideTriggerZone.
  context.Add(DamageZone{_settings});
}

void DamageZoneUpdateSystem::Describe(engine::TypeBuilder<DamageZoneUpdateSystem>& t) {
  t.Base<engine::System>();
}
void DamageZoneUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void DamageZoneUpdateSystem::OnCreate() {
  _zones = NewQuery().All<DamageZone, engine::DynamicList<InsideTriggerZone>>();
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
}

void DamageZoneUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = world.Single<net::GlobalGameTime>()->Time;
  Each(_zones, [&](Entity entity) {
    const DamageZone& zone = *world.Get<DamageZone>(entity);
    const items::DamageZoneSettingsData& settings = zone.Settings;
    for (InsideTriggerZone& inside : *world.Get<engine::DynamicList<InsideTriggerZone>>(entity)) {
      const bool isBot = world.Has<CharacterBotOwner>(inside.Entity);
      // Targets that are left out keep their LastTriggerTick, so the zone treats them as new if
      // they qualify later.
      if (!world.Has<HealthState>(inside.Entity) || !(isBot ? settings.TriggerForBots : settings.TriggerForHumans))
        continue;
      // 0 marks an entry that hasn't been handled yet. With or without damage on entering, the
      // timeout then counts from EntranceTick.
      if (inside.LastTriggerTick == 0) {
        if (settings.TriggerOnEnter) TriggerDamageEvent(inside.Entity, zone, time.Tick);
        inside.LastTriggerTick = inside.EntranceTick;
        inside.DurationCorrection = 0;
        continue;
      }
      const float elapsed = inside.DurationCorrection + time.DurationSinceTick(inside.LastTriggerTick);
      // With a timeout of 1 second and 1.03 elapsed, the hit is due and 0.03 is carried over, so
      // the next one comes 0.97 seconds later. Without the carry, each hit would drift by part of
      // a tick.
      if (elapsed < settings.TriggerTimeout) continue;
      TriggerDamageEvent(inside.Entity, zone, time.Tick);
      inside.LastTriggerTick = time.Tick;
      // One update gives at most one hit per target. After 2.5 seconds with a timeout of 1, the
      // remaining 1.5 make the next hit due on the following update.
      inside.DurationCorrection = elapsed - settings.TriggerTimeout;
    }
  });
}

// Each event is an entity of its own and takes the next random number as its seed, so hits in the
// same tick don't share one draw.
void DamageZoneUpdateSystem::TriggerDamageEvent(Entity target, const DamageZone& zone, uint32_t tick) {
  Commands().Add(Commands().Create(), DamageEvent{.Target = target,
                                                  .RandomSeed = _random.NextUInt(),
                                                  .Tick = tick,
                                                  .DamageData = zone.Settings.DamageData,
                                                  .DamageEffectData = zone.Settings.DamageEffect});
}

}  // namespace battle
