#pragma once

#include <cstdint>

#include "battle/projectiles/ProjectileState.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class ISoundSystem;
class ObjectsPool;
class ProjectilesResources;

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
  void ShowDecal(int32_t dataId, const ProjectileCollisionInfo& collision);

  engine::EntityQuery _bullets, _thrown, _effects;
  const ProjectilesResources* _resources = nullptr;
  ObjectsPool* _objectsPool = nullptr;
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
