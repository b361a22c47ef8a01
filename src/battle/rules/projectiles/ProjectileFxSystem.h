#pragma once

#include <cstdint>
#include <vector>

#include "battle/rules/projectiles/ProjectileState.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class ISoundSystem;
class ObjectsPool;
class ProjectilesResources;

// An entity of its own, for worlds with ProjectilesFxResources: a hit by something else than a projectile, such as a
// knife. The effect comes from a row of "projectiles.json", and is shown once.
struct HitEvent {
  engine::Vec3 Position;
  engine::Vec3 SurfaceNormal;
  int32_t SurfaceMaterial = 0;  // -1: the hit has no effect
  int32_t EffectDataId = 0;
};

// Battle servers only play sounds, for bots.
enum class FxSystemMode : int32_t { Normal = 0, OnlySounds = 1 };

// Singleton, in worlds that show or play the effects of projectiles.
struct ProjectilesFxResources {
  const ProjectilesResources* Resources = nullptr;
  battle::ObjectsPool* ObjectsPool = nullptr;
  battle::FxSystemMode FxSystemMode = battle::FxSystemMode::Normal;
};

// Shows the hits of projectiles, by projectile and surface, and the effects of thrown projectiles, such as explosions.
// Prepares the effects of all projectiles, if the world gets the resources for them.
class ProjectileFxSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ProjectileFxSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Prepare(const ProjectilesFxResources& fx) const;
  void LeaveOnSurface(engine::SceneObject* decal, engine::Vec3 position);
  void MoveDecals();

  // A bullet hole, which moves with the door or gate that was hit.
  struct DecalOnSurface {
    engine::Ref<engine::SceneObject> Decal;
    engine::Entity Surface;
    engine::Pose SurfacePose;  // when the decal was last moved
  };
  std::vector<DecalOnSurface> _decals;
  engine::EntityQuery _bullets, _thrown, _effects;
  ISoundSystem* _soundSystem = nullptr;
};

// Shows HitEvents.
class HitFxSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginSimulationPoint>,
                          public engine::IInjectable {
 public:
  ENGINE_TYPE(HitFxSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _hits;
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
