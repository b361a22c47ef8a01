#pragma once

#include <algorithm>
#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"
#include "items/components/WeaponComponents.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine

// Thrown projectiles, such as grenades, are replicated. The thrower's client makes its own at once, and predicts it.
namespace battle {

struct GhostProjectile {
  // Known only on the server and on the thrower's client.
  ProjectileId Id;
  core::UniqueId SpawnerId;  // the thrown item
  engine::Vec3 StartPosition;
  // Sent to all clients.
  engine::Entity Owner;
  int32_t DataId = 0;
  uint32_t CollidesWith = 0;
  uint32_t SpawnTick = 0;
  uint32_t RandomSeed = 0;
};

// The next three components exist on servers, and on the client that predicts the projectile.
struct GhostProjectileState {
  bool Stopped = false;  // it never moves again
};
struct GhostProjectileVelocity {
  engine::Vec3 Value;
};
struct GhostBouncingProjectile {
  int32_t Count = 0;  // touches so far
  float VelocityDecreaseFactor = 0.01f;

  int32_t MaxCount() const { return _maxCount; }  // after so many touches the projectile stops
  void SetMaxCount(int32_t count) { _maxCount = std::clamp(count, 0, 20); }

 private:
  int32_t _maxCount = 1;
};

struct GhostProjectileEffectState {
  items::ProjectileTriggerCondition TriggerOn = items::ProjectileTriggerCondition::Hit;  // not sent
  uint32_t TriggeredTick = 0;
  bool Triggered = false;
};
// On projectiles that explode after a time.
struct ProjectileTimer {
  uint32_t DurationInTicks = 0;
};

// The reach of the projectile's effect. Only the server uses it.
struct ProjectileAreaOfEffect {
  items::ProjectileAreaOfEffectType AreaType = items::ProjectileAreaOfEffectType::Target;
  float DimensionValue = 0;  // the radius
};
struct ProjectileDamageEffect {
  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  float MaterialPiercingPower = 0;
};
struct EffectProcessedTag {};  // the projectile has had its effect

// Singleton: the entity from which all thrown projectiles of the world are copied.
struct GhostProjectileTemplate {
  engine::Entity Value;
};
void RegisterGhostProjectileLayouts(engine::LayoutRegistry& layouts);
void AddGhostProjectileTemplate(engine::World& world);

}  // namespace battle
