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

// Knows the thrown projectiles of this world, so that a throw that is played again makes no second one.
class GhostProjectileRegistrySystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(GhostProjectileRegistrySystem)
  static void Place(engine::SystemPlace& p);

  bool IsProjectileWithIdExist(ProjectileId id) const { return _projectiles.contains(id.AsValue()); }
  // In the prediction group. Null, and nothing done, when there is one; the thrower gives the new one all that makes it
  // fly.
  engine::Entity SpawnProjectileWithId(ProjectileId id, engine::CommandBuffer& commands);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _ended;
  std::unordered_set<uint64_t> _projectiles;
};

// Clients: finds their own throws among the replicas that come.
class GhostProjectileClassificationSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostProjectileClassificationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// Clients: what they look like.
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

// Once for each tick that is played.
class GhostProjectileProcessSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(GhostProjectileProcessSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Flies them, until they lie still or have touched too much.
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

// Servers: they go off when their time has come, or in the tick after they have stopped.
class GhostProjectileEffectTriggerSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostProjectileEffectTriggerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _projectiles;
};

// Servers: takes them away when everybody has heard that they went off.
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
