#pragma once

#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"

// The components of a bullet. It flies until it has a ProjectileHit, and is gone when both sides know of its end.
namespace battle {

// Never changes.
struct ProjectileStaticState {
  ProjectileId Id;
  engine::Entity Owner;  // the shooter; null: unknown
  int32_t OwnerId = 0;   // its player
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

// How far it has come. Seconds are multiples of 1/10000.
struct ProjectileState {
  uint32_t LastSimulatedTick = 0;
  float LastTickPassedTime = 0;          // of that tick
  float LastTickSimulationReminder = 0;  // less than a step, left for the next update
  uint64_t LastHitChecksum = 0;          // of what it hurt last
};

struct ProjectileGravity {
  float Value = 0;
};

// What a bullet met. On the bullet itself: its last hit.
struct ProjectileHit {
  engine::Entity HitColliderEntity;  // the hit box; null for what has none
  engine::Entity HitEntity;          // whose it is
  engine::Vec3 Position;
  engine::Vec3 Normal;
  engine::Vec3 Direction;               // of the bullet
  float Distance = 0;                   // from its start
  float ImpactPowerLeftPercentage = 0;  // 0 to 1, on arrival
  int32_t Material = 0;                 // of the surface; -1: it left the world
  uint32_t Tick = 0;
};

// Where a bullet ended or a thrown projectile last touched something, for effects and trails.
struct ProjectileCollisionInfo {
  engine::Vec3 Position;
  engine::Vec3 Normal;
  int32_t Material = 0;  // -1: nothing to be seen
  uint32_t Tick = 0;     // 0: none yet
};

struct PredictedTag {};       // this world finds out what it hits
struct InterpolatedTag {};    // the bullet of another player on a client: the server tells where it ends
struct SpawnConfirmedTag {};  // the server knows of it
struct HitConfirmedTag {};    // and of its end
struct RecordedTag {};        // it can be found by its id

}  // namespace battle
