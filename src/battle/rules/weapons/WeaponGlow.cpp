/*
 * Charges a firearm's glow while automatic shooting is active and a living character is in the
 * line of fire, then holds and fades it once nobody is. Each update either resets the glow, takes
 * the price of a released shot from it, or measures the distance to a target and calls Charge or
 * Fade. WeaponGlow keeps the state between updates: None, Charging, Holding, Cooling and None
 * again, where a new target leads back to Charging from any other state.
 */
#include "battle/rules/weapons/WeaponGlow.h"

#include <algorithm>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using States = WeaponGlow::States;

namespace {

// Returns the part of the glow that changes within `duration`; 1 when the whole change takes no time.
float ShareOf(float duration, float whole) {
  // A whole time of zero would mean dividing by zero, so it counts as an instant change. A tick of
  // 0.05 s with a build time of 0.5 s gives 0.1.
  return whole > 0 ? core::Quantization::Trim(duration / whole, 1000) : 1;
}

void Enter(WeaponGlow& glow, States state, uint32_t tick) {
  glow.State = state;
  glow.StateEnteredTick = tick;
}

// The first tick with a target only enters Charging; the glow grows from the second tick on,
// starting from what is left of it. The cap at 1 keeps it from exceeding full strength.
void Charge(WeaponGlow& glow, const items::AutoShootSettings& settings, const net::GameTime& time) {
  if (glow.State != States::Charging) return Enter(glow, States::Charging, time.Tick);
  glow.Glow = std::min(glow.Glow + ShareOf(time.TickDuration, settings.GlowBuildTime), 1.0f);
  glow.ShootingAllowed = glow.Glow >= 1;
}

// Runs on ticks without a target. The glow keeps its value while Holding, so a target lost for a
// moment costs no charge. The clamp makes Cooling end at exactly 0, which the comparison relies
// on.
void Fade(WeaponGlow& glow, const items::AutoShootSettings& settings, const net::GameTime& time) {
  switch (glow.State) {
    case States::None:
      break;
    case States::Charging:
      return Enter(glow, States::Holding, time.Tick);
    case States::Holding:
      if (time.DurationSinceTick(glow.StateEnteredTick) >= settings.GlowHoldingTime)
        Enter(glow, States::Cooling, time.Tick);
      break;
    case States::Cooling:
      glow.Glow = std::max(glow.Glow - ShareOf(time.TickDuration, settings.GlowDissipateTime), 0.0f);
      if (glow.Glow == 0) Enter(glow, States::None, time.Tick);
      break;
  }
}

}  // namespace

void WeaponGlowSystem::Describe(engine::TypeBuilder<WeaponGlowSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void WeaponGlowSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem");
  p.On(engine::WorldKind::Client).Requires<net::GlobalGameTime>();
}

void WeaponGlowSystem::OnCreate() {
  _weapons =
      NewQuery()
          .All<WeaponGlow, Weapon, WeaponPredictedState, AutoShootGeneralSettings, UsableItem, engine::Predicted>();
}

void WeaponGlowSystem::OnUpdate() {
  engine::World& world = GetWorld();
  if (!world.Physics().History().IsReady()) return;
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_weapons, [&](Entity weapon) {
    WeaponGlow& glow = *world.Get<WeaponGlow>(weapon);
    const items::AutoShootSettings& settings = world.Get<AutoShootGeneralSettings>(weapon)->Value;
    if (!IsRunning(weapon)) {
      // Everything starts afresh except for the two ticks: a release still waiting stays pending,
      // and one already processed isn't charged for twice.
      glow = {.TriggerReleaseRequestTick = glow.TriggerReleaseRequestTick,
              .TriggerReleaseProcessedTick = glow.TriggerReleaseProcessedTick};
      return;
    }
    if (glow.TriggerReleaseProcessedTick < glow.TriggerReleaseRequestTick) {
      const bool isBurst =
          HasAny(world.Get<WeaponPredictedState>(weapon)->SelectedFireMode, items::WeaponFireMode::Burst);
      const float delay = isBurst ? settings.ConsequentShotDelayForBurstMode : settings.ConsequentShotDelay;
      // Takes as much glow as charging regains during the delay between shots. With a build time
      // of 0.5 s and a delay of 0.2 s a full glow drops to 0.6, and is full again after about 0.2
      // s with a target.
      glow.Glow = std::max(glow.Glow - ShareOf(delay, settings.GlowBuildTime), 0.0f);
      glow.ShootingAllowed = false;
      glow.State = States::Cooling;
      glow.TriggerReleaseProcessedTick = glow.TriggerReleaseRequestTick;
      return;
    }
    const float distance = GetDistanceToTarget(weapon);
    glow.HasTargetInSight = distance >= 0;
    glow.OutsideHipLimitedDistance = distance > settings.LimitedHipDistance;
    if (glow.HasTargetInSight) return Charge(glow, settings, time);
    glow.ShootingAllowed = glow.OutsideHipLimitedDistance = false;
    Fade(glow, settings, time);
  });
}

// Also guards GetDistanceToTarget, which reads the owner's AimingState and CharacterState without
// checking that they exist.
bool WeaponGlowSystem::IsRunning(Entity weapon) const {
  const engine::World& world = GetWorld();
  const UsableItem& usable = *world.Get<UsableItem>(weapon);
  const auto* autoShoot = world.Get<AutoShootActiveSetting>(usable.Owner);
  return usable.IsActive && autoShoot && autoShoot->AutoShootActive && world.Has<AimingState>(usable.Owner) &&
         world.Has<CharacterState>(usable.Owner) && !world.Has<IsDeadState>(usable.Owner);
}

float WeaponGlowSystem::GetDistanceToTarget(Entity weapon) const {
  engine::World& world = GetWorld();
  const Entity owner = world.Get<UsableItem>(weapon)->Owner;
  const items::AutoShootSettings& settings = world.Get<AutoShootGeneralSettings>(weapon)->Value;
  const AimingState& aiming = *world.Get<AimingState>(owner);
  const float reach = ControlModes::IsAiming(world.Get<CharacterState>(owner)->ControlModeType)
                          ? settings.MaxDistance
                          : settings.HipMaxDistance;
  const auto* delay = world.Get<engine::CommandDelay>(owner);
  // The ray is cast into the recorded collision world for this tick and the owner's command delay,
  // not into the live one.
  const engine::CollisionWorld& seen =
      world.Physics().History().At(world.Single<net::GlobalGameTime>()->Time.Tick, delay ? delay->ticks : 0);
  ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks collector(
      world, owner, world.Get<WeaponPredictedState>(weapon)->PiercingPower);
  HitColliderQuery::HitResult hit;
  const engine::Vec3 end = aiming.BarrelPoint + engine::Normalize(aiming.AimPoint - aiming.BarrelPoint) * reach;
  const bool isHit = HitColliderQuery::Query(
      world, seen, aiming.BarrelPoint, end,
      {.belongsTo = CollisionCategory::kQueries, .collidesWith = kShotsCollideWith}, collector, hit);
  const bool isAlive = isHit && world.Has<CharacterState>(hit.Entity) && !world.Has<IsDeadState>(hit.Entity);
  // Only the one hit kept by the collector is judged, so a wall or a dead character there means no
  // target. The fraction is a part of the ray: 0.4 of a reach of 50 gives 20.
  return isAlive ? reach * hit.Fraction : -1;
}

}  // namespace battle
