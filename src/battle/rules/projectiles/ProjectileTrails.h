#pragma once

#include <cstdint>

#include "battle/rules/projectiles/Projectile.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}

// The trail of a bullet: a scene object that follows the bullet after its first metres, stops where the bullet ends,
// and is removed a moment later.
namespace battle {

class ObjectsPool;
class ProjectilesResources;

// An entity of its own. Its companion is the scene object, which comes from a pool.
struct ProjectileTrail {
  engine::Entity Owner;  // the bullet
  engine::Vec3 StartPoint;
  engine::Vec3 Direction;
  float ZeroingDistance = 0;
  bool ZeroingClipping = false;  // the trail ends at the zeroing distance
  uint32_t FinishedTick = 0;     // 0: the trail follows the bullet
};

class ProjectileTrailSpawnSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ProjectileTrailSpawnSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _projectiles;
  const ProjectilesResources* _resources = nullptr;
  ObjectsPool* _objectsPool = nullptr;
};

class ProjectileTrailUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(ProjectileTrailUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _trails;
};

class ProjectileTrailCleanUpSystem final : public engine::System {
 public:
  ENGINE_TYPE(ProjectileTrailCleanUpSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _trails;
  uint32_t _maxTickDelay = 0;
};

}  // namespace battle
