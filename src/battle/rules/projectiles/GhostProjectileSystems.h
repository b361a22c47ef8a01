#pragma once

#include <cstdint>
#include <unordered_set>

#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {
struct GameTime;
}

namespace battle {

// Registers the thrown projectiles of this world, so that a tick that is predicted again doesn't throw a second one.
class GhostProjectileRegistrySystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(GhostProjectileRegistrySystem)
  static void Place(engine::SystemPlace& p);

  bool IsProjectileWithIdExist(ProjectileId id) const { return _projectiles.contains(id.AsValue()); }
  // For the prediction group. Returns null when a projectile with that id exists; else the caller adds the components
  // that make the new one fly.
  engine::Entity SpawnProjectileWithId(ProjectileId id, engine::CommandBuffer& commands);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _ended;
  std::unordered_set<uint64_t> _projectiles;
};

// For clients: finds the player's own throws among the projectiles that the server sends.
class GhostProjectileClassificationSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostProjectileClassificationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// For clients: shows thrown projectiles.
class GhostProjectileVisualSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(GhostProjectileVisualSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newProjectiles;
  const class ProjectilesResources* _resources = nullptr;
};

// Runs once for each simulated tick.
class GhostProjectileProcessSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(GhostProjectileProcessSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Moves thrown projectiles, until they lie still or have touched too many things.
class GhostProjectileUpdateSystem final
    : public net::SystemBaseWithCommandBuffer<EndProjectileProcessEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(GhostProjectileUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Fly(engine::Entity projectile, const net::GameTime& time);
  void Stop(engine::Entity projectile, const struct ProjectileHit& hit);

  engine::EntityQuery _projectiles;
  engine::Aabb _worldBounds;
};

// For servers: triggers a projectile's effect when its timer ends, or in the tick after it has stopped.
class GhostProjectileEffectTriggerSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostProjectileEffectTriggerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _projectiles;
};

// For servers: removes projectiles when all clients know that their effect was triggered.
class GhostProjectileCleanUpSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(GhostProjectileCleanUpSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _projectiles;
};

}  // namespace battle
