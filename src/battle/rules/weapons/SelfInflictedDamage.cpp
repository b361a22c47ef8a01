/*
 * Hurts the owner of an item in the tick in which he uses it. The item's data becomes a component
 * on its entity, and the server's system watches entities that have it for a FireTick equal to the
 * current tick. It then records one damage event for each listed body part, with the owner as both
 * target and assaulter.
 */
#include "battle/rules/weapons/SelfInflictedDamage.h"

#include <algorithm>

#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/damage/DamageComponents.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

SelfInflictDamage SelfInflictDamageComponentExtensions::CreateEntityComponent(
    const items::SelfInflictDamageComponent& component) {
  SelfInflictDamage damage{component.DamageData(), component.DamageEffectData(), component.HitEffectDataId(),
                           component.BodyPartIds()};
  // Only shortens the list: parts beyond the limit are dropped from its end. Resizing straight to
  // the limit would pad a shorter list with ids that the item doesn't name.
  damage.BodyPartIds.resize(std::min(damage.BodyPartIds.size(), SelfInflictDamage::kMaxBodyParts));
  return damage;
}

void HandleSelfInflictedDamageFromItemUsageSystem::Describe(
    engine::TypeBuilder<HandleSelfInflictedDamageFromItemUsageSystem>& t) {
  t.Base<engine::System>();
}
void HandleSelfInflictedDamageFromItemUsageSystem::Place(engine::SystemPlace& p) {
  p.In("HandleBodyPartDamagePhaseSystemGroup").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void HandleSelfInflictedDamageFromItemUsageSystem::OnCreate() {
  _items = NewQuery().All<UsableItem, WeaponInterpolatedState, SelfInflictDamage>();
}

void HandleSelfInflictedDamageFromItemUsageSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t now = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_items, [&](Entity entity) {
    const UsableItem& item = *world.Get<UsableItem>(entity);
    const SelfInflictDamage& damage = *world.Get<SelfInflictDamage>(entity);
    const uint32_t fireTick = world.Get<WeaponInterpolatedState>(entity)->FireTick;
    // The equality makes a use count once without any record of handled uses. It also means that
    // this system must run in the same tick as the code that sets FireTick, and after it, or the
    // use is missed.
    if (!item.IsActive || !world.Exists(item.Owner) || fireTick != now || damage.BodyPartIds.empty()) return;
    // Seeded by the tick, so the seeds can be reproduced. Two items used in the same tick draw the
    // same sequence.
    engine::Xorshift32 random = engine::Xorshift32::FromSeed(fireTick);
    const auto* surface = world.Get<SurfaceMaterial>(item.Owner);
    // Each part gets the full DamageData, not a share, so two ids mean two full events with
    // different seeds. No collider was struck, so the hit box entity, position and normal keep
    // their defaults, and the material is that of the owner's own entity, or 0.
    for (const int32_t bodyPartId : damage.BodyPartIds)
      Commands().Add(Commands().Create(), DamageEvent{.Target = item.Owner,
                                                      .Assaulter = item.Owner,
                                                      .AssaultingItemId = item.ItemId,
                                                      .EffectDataId = damage.HitEffectDataId,
                                                      .RandomSeed = random.NextUInt(),
                                                      .Tick = now,
                                                      .BodyPartId = bodyPartId,
                                                      .HitBoxType = -1,
                                                      .Distance = 0.1f,
                                                      .HitMaterial = surface ? surface->Type : 0,
                                                      .DamageData = damage.DamageData,
                                                      .DamageEffectData = damage.DamageEffectData,
                                                      .ImpactPowerLeftPercentage = 1});
  });
}

}  // namespace battle
