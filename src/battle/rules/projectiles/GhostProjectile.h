#pragma once

#include <algorithm>
#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"
#include "items/components/WeaponComponents.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine

// Thrown projectiles, such as grenades, are replicas. Their player's client throws its own at once, and plays it ahead.
namespace battle {

struct GhostProjectile {
  // These are known where it was thrown: on the server, and to the thrower.
  ProjectileId Id;
  core::UniqueId SpawnerId;  // the item
  engine::Vec3 StartPosition;
  // Sent to everybody.
  engine::Entity Owner;
  int32_t DataId = 0;
  uint32_t CollidesWith = 0;
  uint32_t SpawnTick = 0;
  uint32_t RandomSeed = 0;
};

// The next three are on servers and where it is played ahead.
struct GhostProjectileState {
  bool Stopped = false;  // for good
};
struct GhostProjectileVelocity {
  engine::Vec3 Value;
};
struct GhostBouncingProjectile {
  int32_t Count = 0;  // what it touched so far
  float VelocityDecreaseFactor = 0.01f;

  int32_t MaxCount() const { return _maxCount; }  // the last one stops it
  void SetMaxCount(int32_t count) { _maxCount = std::clamp(count, 0, 20); }

 private:
  int32_t _maxCount = 1;
};

struct GhostProjectileEffectState {
  items::ProjectileTriggerCondition TriggerOn = items::ProjectileTriggerCondition::Hit;  // not sent
  uint32_t TriggeredTick = 0;
  bool Triggered = false;
};
// On those that go off after a time.
struct ProjectileTimer {
  uint32_t DurationInTicks = 0;
};

// What it does then. Only the server asks.
struct ProjectileAreaOfEffect {
  items::ProjectileAreaOfEffectType AreaType = items::ProjectileAreaOfEffectType::Target;
  float DimensionValue = 0;  // its radius
};
struct ProjectileDamageEffect {
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  float MaterialPiercingPower = 0;
};
struct EffectProcessedTag {};  // it has done so

// Singleton: what all thrown projectiles of the world are made of.
struct GhostProjectileTemplate {
  engine::Entity Value;
};
void RegisterGhostProjectileLayouts(engine::LayoutRegistry& layouts);
void AddGhostProjectileTemplate(engine::World& world);

}  // namespace battle
