#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// The groups that update bullets and thrown projectiles, after the tick's simulation and before damage is handled.
namespace battle {

class ProjectilesSimulationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectilesSimulationSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// For clients: handles the server's messages about projectiles.
class ProjectileMessageProcessSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectileMessageProcessSystemGroup)
  static void Place(engine::SystemPlace& p);
};

class ProjectileProcessSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectileProcessSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Record a ProjectileSpawnRequest here, at any time of the tick.
class BeginProjectileProcessEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(BeginProjectileProcessEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};
// For servers: applies the effects of thrown projectiles, such as explosions.
class ProjectileApplyEffectSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectileApplyEffectSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Makes new projectiles and the hits of the tick: a DamageEvent that is recorded here does damage in the same tick.
class EndProjectileProcessEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(EndProjectileProcessEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

}  // namespace battle
