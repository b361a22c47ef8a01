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

// An entity of its own, made where there is presentation: something else than a projectile has hit. It is shown once,
// as a row of "projectiles.json" says.
struct HitEvent {
  engine::Vec3 Position;
  engine::Vec3 SurfaceNormal;
  int32_t SurfaceMaterial = 0;
  int32_t EffectDataId = 0;
};

// Clients: shows and sounds where projectiles hit, as their data and the surface say, and the thrown ones go off.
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
