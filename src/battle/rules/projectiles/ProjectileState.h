#pragma once

#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"

// The components of a bullet. It flies until it has a ProjectileHit, and is removed when both sides know of its end.
namespace battle {

// The values of a bullet that don't change in flight.
struct ProjectileStaticState {
  ProjectileId Id;
  engine::Entity Owner;  // the shooter; null: unknown
  int32_t OwnerId = 0;   // the shooter's player id
  core::UniqueId SpawnerId;
  engine::Vec3 Velocity;  // at the muzzle
  engine::Vec3 StartPoint;
  float Zeroing = 0;
  float TrailStartDistance = 0;
  bool TrailZeroingClipping = false;
  float MaterialPiercingPower = 0;
  uint32_t StartTick = 0;
  uint32_t RandomSeed = 0;
  core::UniqueId CartridgeTemplateId;
  int32_t CartridgeType = 0;
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  uint32_t CollidesWith = 0;
};

// How far the bullet has flown. Seconds are multiples of 1/10000.
struct ProjectileState {
  uint32_t LastSimulatedTick = 0;
  float LastTickPassedTime = 0;          // seconds of that tick
  float LastTickSimulationReminder = 0;  // seconds left over, shorter than a step; for the next update
  uint64_t LastHitChecksum = 0;          // of the last hit that did damage
};

struct ProjectileGravity {
  float Value = 0;
};

// A hit by a bullet. As a component of the bullet: its last hit.
struct ProjectileHit {
  engine::Entity HitColliderEntity;  // the hit box; null when the target has none
  engine::Entity HitEntity;          // the target, to which the hit box belongs
  engine::Vec3 Position;
  engine::Vec3 Normal;
  engine::Vec3 Direction;               // of the bullet
  float Distance = 0;                   // from its start
  float ImpactPowerLeftPercentage = 0;  // 0 to 1, before the hit
  int32_t Material = 0;                 // of the surface; -1: the bullet left the world
  uint32_t Tick = 0;
};

// Where a bullet ended or a thrown projectile touched something last, for effects and trails.
struct ProjectileCollisionInfo {
  engine::Vec3 Position;
  engine::Vec3 Normal;
  int32_t Material = 0;  // -1: show no effect
  uint32_t Tick = 0;     // 0: none yet
};

struct PredictedTag {};       // this world calculates the bullet's hits
struct InterpolatedTag {};    // another player's bullet, on a client: the server tells where it ends
struct SpawnConfirmedTag {};  // the server knows the bullet
struct HitConfirmedTag {};    // the server knows the bullet's end
struct RecordedTag {};        // the bullet can be found by its id

}  // namespace battle
