/*
 * Fires one shot from a firearm: takes the last loaded cartridge, queues a spawn request for every
 * projectile in it and records the shot in the weapon's state. DoShot checks the ammo and draws a
 * seed from the predicted random state. SpawnProjectiles then splits the cartridge's damage among
 * the projectiles and gives each a direction. The directions use a second random sequence, kept in
 * the cone of fire. Both sequences are advanced in place, so the number and order of draws affect
 * later shots.
 */
#include <algorithm>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/weapons/Firearm.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "engine/base/DetMath.h"
#include "engine/base/Numeric.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace battle {

using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("WeaponUpdateSystem");

constexpr int32_t kMaxProjectilesCountPerShot = 12;

// Splits the damage of a cartridge evenly, so that its total doesn't depend on the number of
// projectiles: 120 damage over 8 gives 15 each. The distances are scaled but not split.
items::DamageData ShareDamage(items::DamageData damage, const Firearm& firearm, float count) {
  for (float* part :
       {&damage.Damage, &damage.MinDamage, &damage.ArmorDamage, &damage.MinArmorDamage, &damage.ArmorPenetratedDamage,
        &damage.MinArmorPenetratedDamage, &damage.ImpactPowerRange.Min, &damage.ImpactPowerRange.Max})
    *part /= count;
  const auto change = [&](int32_t& distance, float multiplier) {
    // Distances are whole numbers and lose their fraction: 25 with multipliers 1.5 and 1.1 is
    // 41.25 and becomes 41.
    distance = engine::TruncToInt32(static_cast<float>(distance) * multiplier *
                                    firearm.Attributes.DecreaseDamageDistanceMultiplier);
  };
  change(damage.DecreaseDamageStartDistance, firearm.Characteristics.DecreaseDamageStartDistanceMultiplier);
  change(damage.DecreaseDamageEndDistance, firearm.Characteristics.DecreaseDamageEndDistanceMultiplier);
  return damage;
}

items::DamageEffectData ShareEffects(items::DamageEffectData effects, const WeaponAttributesState& attributes,
                                     float count) {
  // Chances are split like amounts: a dismember chance of 0.6 over 12 projectiles with a
  // multiplier of 2 ends as 0.1 each.
  for (float* part : {&effects.StaminaBurn, &effects.MinStaminaBurn, &effects.LeakageChance, &effects.JammedChance,
                      &effects.DismemberChance})
    *part /= count;
  effects.DismemberChance *= attributes.DismemberChanceMultiplier;
  effects.DismemberChanceFalloffByDistanceRange.Min *= attributes.DismemberChanceFalloffByDistanceMultiplier;
  effects.DismemberChanceFalloffByDistanceRange.Max *= attributes.DismemberChanceFalloffByDistanceMultiplier;
  return effects;
}

// Turns `v` around the axis by the angle (radians), with the sines of the simulation.
Vec3 Turn(Vec3 axis, float angle, Vec3 v) {
  // Rotates by the quaternion (part, cos(angle / 2)), written out as two cross products.
  const Vec3 part = axis * engine::det::Sin(angle / 2);
  const Vec3 t = engine::Cross(part, v) * 2;
  return v + t * engine::det::Cos(angle / 2) + engine::Cross(part, t);
}

// Tilts a direction of unit length by a part of the cone's angle (radians), and turns it around the original direction
// by the same part of a whole turn: successive values from 0 to 1 lie along a spiral.
Vec3 GetRandomDirectionInCone(Vec3 direction, float coneAngle, float randomValue) {
  // The tilt axis is horizontal and at right angles to the direction. With a cone angle of 0.1 and
  // a value of 0.5, a level direction is tilted by 0.05 and then turned half way round.
  const Vec3 tilted = Turn({direction.z, 0, -direction.x}, coneAngle * randomValue, direction);
  return Turn(direction, randomValue * 3.1415927f * 2, tilted);
}

float DrawDeviation(ConeOfFire& coneOfFire) {
  return core::Quantization::Trim(coneOfFire.Random.NextFloat(), 1000);
}

Vec3 GetShotDirection(const Firearm& firearm, const AimingState& aiming, bool isFirstShot) {
  Vec3 direction = aiming.AimPoint - aiming.ProjectileSpawnPoint;
  // A zero vector can't be normalized, so the look direction stands in when the aim point and the
  // spawn point coincide.
  if (direction == Vec3()) {
    kLog.Warn("Zero direction AimPoint: {0} Barrel: {1}", aiming.AimPoint, aiming.ProjectileSpawnPoint);
    direction = aiming.GetLookDirection();
  }
  direction = engine::Normalize(direction);
  // Cone.Value is a full opening angle in degrees, hence the factor to radians and the half: a
  // value of 4 tilts by at most 2 degrees, about 0.035.
  if (isFirstShot)
    direction =
        GetRandomDirectionInCone(direction, firearm.Cone.Value * 0.017453292f * 0.5f, DrawDeviation(firearm.Cone));
  // A nonzero target point replaces the direction found above, spread included. The test comes
  // after the draw from the cone, so the random sequence advances equally with and without a
  // target.
  if (aiming.ProjectileTargetPoint == Vec3()) return direction;
  return engine::Normalize(aiming.ProjectileTargetPoint - aiming.ProjectileSpawnPoint);
}

int32_t SpawnProjectiles(const Firearm& firearm, const AimingState& aiming, const LoadedCartridge& cartridge,
                         uint32_t seed, const WeaponUtils::Shot& shot, engine::CommandBuffer& commands) {
  // At least 1 keeps the division by `share` valid, and at most 12 lets RequestIndex fit its byte.
  // A cartridge with 20 projectiles fires 12, each with a twelfth of the damage.
  const int32_t count = std::clamp(cartridge.ProjectilesCount, 1, kMaxProjectilesCountPerShot);
  const WeaponCharacteristics& characteristics = firearm.Characteristics;
  const WeaponCharacteristicsOverride& changed = firearm.Override;
  const auto share = static_cast<float>(count);
  ProjectileSpawnRequest request{
      .DataId = cartridge.ProjectileId,
      .Owner = firearm.Item.Owner,
      .OwnerId = firearm.Item.OwnerPlayerId,
      .SpawnerId = firearm.Item.ItemId,
      .Position = aiming.ProjectileSpawnPoint,
      .Speed = cartridge.MuzzleVelocity,
      .Gravity = characteristics.CartridgeGravity,
      .Zeroing = characteristics.ZeroingDistance * firearm.Attributes.ZeroingDistanceMultiplier,
      .MaterialPiercingPower = cartridge.MaterialPiercingPower,
      .TrailStartDistance = characteristics.ProjectilesTrailStartDistance,
      .TrailZeroingClipping = characteristics.ProjectilesTrailZeroingClipping,
      .CollidesWith = kShotsCollideWith,
      .RandomSeed = seed,
      .Tick = shot.Tick,
      .CartridgeTemplateId = cartridge.ItemTemplateId,
      .CartridgeType = cartridge.CartridgeType,
      .DamageData = ShareDamage(changed.OverrideDamageData ? changed.DamageData : cartridge.DamageData, firearm, share),
      .DamageEffectData =
          ShareEffects(changed.OverrideDamageEffect ? changed.DamageEffectData : cartridge.DamageEffectData,
                       firearm.Attributes, share),
      .Predicted = true};
  const Vec3 direction = GetShotDirection(firearm, aiming, shot.IsFirst);
  // The projectiles share one request and differ only in direction and index. Unlike Cone.Value,
  // ProjectilesSpreadAngle is used as radians.
  for (int32_t i = 0; i < count; ++i) {
    const float deviation = DrawDeviation(firearm.Cone);  // drawn for a single projectile, too
    request.Direction =
        count == 1 ? direction : GetRandomDirectionInCone(direction, characteristics.ProjectilesSpreadAngle, deviation);
    request.RequestIndex = static_cast<uint8_t>(i);
    commands.Add(commands.Create(), request);
  }
  return count;
}

}  // namespace

void WeaponUtils::DoShot(const Firearm& firearm, const AimingState& aiming, const Shot& shot,
                         engine::CommandBuffer& commands) {
  WeaponPredictedState& predicted = firearm.Predicted;
  int32_t ammo = predicted.AmmoInClip;
  // With 5 in the clip but 3 cartridges, the authoritative side fires nothing, while a predicting
  // client fires the third cartridge. Only the local `ammo` is corrected.
  if (ammo > firearm.Cartridges.Count()) {
    kLog.Error(
        "[WeaponUpdateSystem] CartridgesList and ammo count sync issue, isServer: {0} predictedAmmoInClip: {1}, "
        "cartridgesLength: {2}",
        shot.IsAuthoritative, ammo, firearm.Cartridges.Count());
    ammo = shot.IsAuthoritative ? 0 : firearm.Cartridges.Count();
  }
  // Leaves before the seed is drawn, so an empty clip changes neither the random state nor
  // FireTick.
  if (ammo <= 0) return firearm.State.SetAction(Weapon::Action::WaitForTriggerRelease, shot.Tick);

  // Cartridges are used from the end of the list: with 30 in the clip, index 29 is fired first.
  // With an infinite magazine the count stays, and the same cartridge is fired again.
  const LoadedCartridge& cartridge = firearm.Cartridges[ammo - 1];
  engine::Xorshift32 random = engine::Xorshift32::FromState(predicted.Random);
  const uint32_t seed = random.NextUInt();
  // The generator is a local object, so its new state has to be written back; otherwise the next
  // shot would get the same seed.
  predicted.Random = random.state;
  if (!shot.IsInfiniteMagazineEnabled) --predicted.AmmoInClip;
  firearm.State.FireProjectilesCount = SpawnProjectiles(firearm, aiming, cartridge, seed, shot, commands);
  firearm.State.ActionRandom = seed;
  firearm.State.FireTick = shot.Tick;
  firearm.State.FireCartridgeTemplateId = cartridge.ItemTemplateId;
}

}  // namespace battle
