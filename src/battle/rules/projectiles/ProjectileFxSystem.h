#pragma once

#include <cstdint>

#include "battle/rules/projectiles/ProjectileState.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class ISoundSystem;
class ObjectsPool;
class ProjectilesResources;

// An entity of its own, made in worlds with presentation: a hit by something else than a projectile, such as a knife.
// The effect comes from a row of "projectiles.json", and is shown once.
struct HitEvent {
  engine::Vec3 Position;
  engine::Vec3 SurfaceNormal;
  int32_t SurfaceMaterial = 0;
  int32_t EffectDataId = 0;
};

// For clients: shows the effects of projectile hits, by projectile and surface, and of exploding thrown projectiles.
class ProjectileFxSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ProjectileFxSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ShowCollision(engine::Entity projectile, int32_t dataId, engine::Vec3 velocity, bool isThrown);
  void ShowImpact(int32_t dataId, const ProjectileCollisionInfo& collision, engine::Vec3 direction);

  engine::EntityQuery _bullets, _thrown, _effects, _hits;
  const ProjectilesResources* _resources = nullptr;
  ObjectsPool* _objectsPool = nullptr;
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
