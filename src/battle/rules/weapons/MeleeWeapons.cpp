/*
 * Drives a melee attack as a cycle on the weapon's entity: idle, attack, cooldown and idle again.
 * In each tick the update system takes the weapons that it may predict and whose owner aims and
 * isn't dead, and moves them on by one step at most. On the step from attack to cooldown it looks
 * for hit boxes in a sphere, in the collision world as the attacker saw it, and records damage and
 * effect events in a command buffer for other systems. The debug system draws the same sphere,
 * since both compute it with one helper.
 */
#include "battle/rules/weapons/MeleeWeapons.h"

#include <algorithm>
#include <utility>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/DetMath.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/DebugLine.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

// Shared by the static registration and OnUpdate of the debug system, which reads it without a
// null check. So RegisterConfigVars must run before the first update.
core::ConfigVar* _debugDraw;

// Characters are struck at their hit boxes.
constexpr uint32_t kStruck =
    ~(CollisionCategory::kCharacters | CollisionCategory::kFallingItems | CollisionCategory::kCameraBlockers);

// The sphere in front of the chest in which a melee attack hits.
struct Blow {
  // The chest lies one radius below the eyes, so the top of the sphere is level with them. With
  // eyes at 1.7 and a radius of 0.3, the chest is at 1.4. Pitch plays no part: looking up or down
  // doesn't move the sphere.
  Blow(const AimingState& aiming, const MeleeWeaponCharacteristics& characteristics)
      : Chest(aiming.EyePosition - Vec3{0, characteristics.AttackColliderRadius, 0}) {
    // Degrees to radians. A yaw of 0 points along +z, and 90 along +x.
    const float yaw = aiming.Yaw * 0.017453292f;
    // The radius is subtracted so that AttackRange reaches the far side of the sphere and not its
    // center: a range of 1.5 and a radius of 0.3 put the center 1.2 ahead.
    Center = Chest + Vec3{engine::det::Sin(yaw), 0, engine::det::Cos(yaw)} *
                         (characteristics.AttackRange - characteristics.AttackColliderRadius);
  }
  Vec3 Chest, Center;
};

}  // namespace

MeleeWeaponCharacteristics MeleeWeaponCharacteristics::CreateFrom(const items::MeleeWeaponComponentData& data) {
  // Update gives the share DamageTimeNormalized of the duration to the swing and the rest to the
  // cooldown. The clamp keeps both from being negative: 1.2 becomes 1, which leaves a cooldown of
  // 0.
  return {.AttackDuration = data.AttackDuration,
          .DamageTimeNormalized = std::clamp(data.DamageTimeNormalized, 0.0f, 1.0f),
          .AttackRange = data.AttackRange,
          .AttackColliderRadius = data.AttackColliderRadius,
          .DamageData = data.DamageData,
          .DamageEffectData = data.DamageEffectData,
          .HitEffectDataId = data.HitEffectDataId};
}

void MeleeWeaponUpdateSystem::Describe(engine::TypeBuilder<MeleeWeaponUpdateSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void MeleeWeaponUpdateSystem::Place(engine::SystemPlace& p) {
  // OnUpdate uses the game time without a null check and relies on this requirement.
  p.In("PredictionSystemGroup").After("CharacterUpdateSystem").Requires<net::GlobalGameTime>();
}

void MeleeWeaponUpdateSystem::OnCreate() {
  // Update and Hit dereference these components unchecked, so one that they start to use must be
  // added here. AimingState belongs to the owner instead, and is checked in OnUpdate.
  _weapons = NewQuery()
                 .All<UsableItem, WeaponControl, WeaponPredictedState, WeaponInterpolatedState, WeaponAttributesState>()
                 .All<MeleeWeaponCharacteristics, WeaponCharacteristicsOverride, engine::Predicted>();
}

void MeleeWeaponUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  // Hit needs the history of collision worlds. Until it is ready no attack starts or goes on.
  if (!world.Physics().History().IsReady()) return;
  Each(_weapons, [&](Entity weapon) {
    const Entity owner = world.Get<UsableItem>(weapon)->Owner;
    // If the owner dies during a swing, the weapon is no longer updated, so that swing doesn't
    // strike.
    if (world.Net().ShouldPredict(weapon, time.Tick) && world.Has<AimingState>(owner) && !world.Has<IsDeadState>(owner))
      Update(weapon, time);
  });
}

void MeleeWeaponUpdateSystem::Update(Entity weapon, const net::GameTime& time) {
  using Action = Weapon::Action;
  engine::World& world = GetWorld();
  const MeleeWeaponCharacteristics& characteristics = *world.Get<MeleeWeaponCharacteristics>(weapon);
  auto& state = *world.Get<WeaponInterpolatedState>(weapon);
  auto& predicted = *world.Get<WeaponPredictedState>(weapon);
  // The remainder is set to about one tick when an attack starts, and is taken off in the swing
  // and in the cooldown. With ticks of 0.02 s and a hit due after 0.25 s, the blow falls 14 ticks
  // after the start, when 0.28 - 0.02 exceeds 0.25.
  const float elapsed = time.DurationSinceTick(state.ActionStartTick) - predicted.LastTickRemainder;
  if (state.Action == Action::Idle) {
    // The wish to attack is read only while idle. A press during the swing or cooldown isn't
    // remembered, but one that is still held afterwards starts the next attack.
    if (world.Get<WeaponControl>(weapon)->DesiredAction != WeaponControl::Action::Attack) return;
    state.SetAction(Action::Attack, time.Tick);
    predicted.FireStartTick = time.Tick;
    predicted.LastTickRemainder = core::Quantization::Trim(time.TickDuration, 10'000);
  } else if (state.Action == Action::Attack) {
    if (elapsed <= characteristics.AttackDuration * characteristics.DamageTimeNormalized) return;
    // The action changes in the same tick, whether or not the blow meets anyone, so a swing
    // strikes once.
    Hit(weapon, time.Tick);
    state.SetAction(Action::AttackCooldown, time.Tick);
  } else if (state.Action == Action::AttackCooldown) {
    // The multiplier stretches the cooldown but not the swing. For a duration of 0.5 s, a hit at
    // 0.5 and a multiplier of 1.2, the cooldown is 0.3 s.
    if (elapsed > world.Get<WeaponAttributesState>(weapon)->MeleeAttackCooldownTimeMultiplier *
                      characteristics.AttackDuration * (1 - characteristics.DamageTimeNormalized))
      state.SetAction(Action::Idle, time.Tick);
  }
}

void MeleeWeaponUpdateSystem::Hit(Entity weapon, uint32_t tick) {
  engine::World& world = GetWorld();
  const UsableItem& usable = *world.Get<UsableItem>(weapon);
  const MeleeWeaponCharacteristics& characteristics = *world.Get<MeleeWeaponCharacteristics>(weapon);
  const auto& changed = *world.Get<WeaponCharacteristicsOverride>(weapon);
  auto& predicted = *world.Get<WeaponPredictedState>(weapon);
  auto& state = *world.Get<WeaponInterpolatedState>(weapon);
  // The generator is taken from the predicted state and stored back, so predicting a tick again
  // from the same state draws the same number. That number seeds all damage events of this blow.
  engine::Xorshift32 random = engine::Xorshift32::FromState(predicted.Random);
  state.ActionRandom = random.NextUInt();
  // Set even if the blow meets no one. HandleSelfInflictedDamageFromItemUsageSystem compares it
  // with the current tick to hurt the owner.
  state.FireTick = tick;
  predicted.Random = random.state;

  const AimingState& aiming = *world.Get<AimingState>(usable.Owner);
  const Blow blow(aiming, characteristics);
  const auto* delay = world.Get<engine::CommandDelay>(usable.Owner);
  // Looks back by the delay of the owner's commands, or not at all if he has no CommandDelay.
  const engine::CollisionWorld& seen = world.Physics().History().At(tick, delay ? delay->ticks : 0);
  std::vector<engine::CollisionHit> hits;
  seen.Distance(blow.Center, characteristics.AttackColliderRadius, {.collidesWith = kStruck}, hits);
  // Starts with the owner, so that his own hit boxes don't count.
  std::vector<Entity> met{usable.Owner};
  for (size_t i = 0; i < hits.size(); ++i) {
    const engine::CollisionHit& hit = hits[i];
    const Entity target = OwnerOf(world, hit.entity);
    if (std::ranges::find(met, target) != met.end()) continue;
    // Walls and closed doors stop a blow. Low cover doesn't: the attacker strikes over it at what he sees.
    engine::CollisionHit wall;
    // A hidden hit box doesn't put its target on the list, so another of his hit boxes later in
    // `hits` can still be struck.
    if (seen.CastRay(aiming.EyePosition, hit.position, kMapRay, wall)) continue;
    // A character with three hit boxes in the sphere is hurt once, at the first one in `hits` that
    // no wall hides.
    met.push_back(target);
    const auto* part = world.Get<BodyPartLink>(hit.entity);
    if (!part) continue;
    const auto* surface = world.Get<SurfaceMaterial>(hit.entity);
    const int32_t material = surface ? surface->Type : 0;
    // HitIndex is the position in `hits`, not a count of targets, so it may jump from 0 to 4. The
    // weapon's overrides, where switched on, replace the damage data of its item.
    Commands().Add(
        Commands().Create(),
        DamageEvent{.Target = target,
                    .Assaulter = usable.Owner,
                    .AssaultingItemId = usable.ItemId,
                    .EffectDataId = characteristics.HitEffectDataId,
                    .RandomSeed = state.ActionRandom,
                    .Tick = tick,
                    .BodyPartId = part->Id,
                    .HitBoxType = part->HitBoxType,
                    .HitBoxEntity = hit.entity,
                    .HitIndex = static_cast<int32_t>(i),
                    .Distance = 0.1f,
                    .Direction = engine::Normalize(hit.position - blow.Chest),
                    .HitPosition = hit.position,
                    .HitNormal = hit.normal,
                    .HitMaterial = material,
                    .DamageData = changed.OverrideDamageData ? changed.DamageData : characteristics.DamageData,
                    .DamageEffectData =
                        changed.OverrideDamageEffect ? changed.DamageEffectData : characteristics.DamageEffectData,
                    .ImpactPowerLeftPercentage = 1});
    // Allows one effect for a blow, however many targets it damages. At tick 500, after a last
    // attack at 480, the first target stores 500 and passes; the second finds 500 and is skipped.
    // The damage event is recorded before this test, so it isn't affected.
    if (!world.Single<ProjectilesFxResources>() || std::exchange(predicted.MeleeAttackTick, tick) >= tick) continue;
    Commands().Add(Commands().Create(), HitEvent{.Position = hit.position,
                                                 .SurfaceNormal = hit.normal,
                                                 .SurfaceMaterial = material,
                                                 .EffectDataId = characteristics.HitEffectDataId});
  }
}

void MeleeWeaponDebugDrawSystem::Describe(engine::TypeBuilder<MeleeWeaponDebugDrawSystem>& t) {
  t.Base<engine::System>();
}
void MeleeWeaponDebugDrawSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup");
}
void MeleeWeaponDebugDrawSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_debugDraw, {"weapons.melee.debug_draw", "false", "Enabled debug draw for melee weapon"});
}

void MeleeWeaponDebugDrawSystem::OnCreate() {
  _weapons = NewQuery().All<MeleeWeaponCharacteristics, UsableItem, Weapon>();
}

void MeleeWeaponDebugDrawSystem::OnUpdate() {
  if (!_debugDraw->BoolValue()) return;
  const engine::World& world = GetWorld();
  Each(_weapons, [&](Entity weapon) {
    const UsableItem& usable = *world.Get<UsableItem>(weapon);
    const auto* aiming = world.Get<AimingState>(usable.Owner);
    if (!usable.IsActive || !aiming) return;
    const auto& characteristics = *world.Get<MeleeWeaponCharacteristics>(weapon);
    // Uses the current aim and is drawn whether or not a swing is under way.
    engine::DrawDebugSphere(Blow(*aiming, characteristics).Center, characteristics.AttackColliderRadius);
  });
}

}  // namespace battle
