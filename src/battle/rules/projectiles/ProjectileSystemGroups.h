#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// Bullets and thrown projectiles, after the tick's simulation and before what their hits do.
namespace battle {

class ProjectilesSimulationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectilesSimulationSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Clients: what the server tells of them.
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
// Whoever wants a projectile records its request here, at any time of the tick.
class BeginProjectileProcessEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(BeginProjectileProcessEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};
// Servers: what projectiles do at the end of their flight.
class ProjectileApplyEffectSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProjectileApplyEffectSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// New projectiles, and the hits of the tick: a DamageEvent recorded here hurts in the same tick.
class EndProjectileProcessEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(EndProjectileProcessEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

}  // namespace battle
