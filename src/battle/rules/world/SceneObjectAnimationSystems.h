#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"
#include "net/world/SystemGroups.h"

// Move the objects of SceneObjectAnimation.h, and the bodies that follow them, in every world.
namespace core {
class ConfigVarManager;
}

namespace battle {

class ISoundSystem;

namespace SceneObjectUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// With false, objects and bodies of the map don't move.
bool SceneObjectAnimationEnabled();

}  // namespace SceneObjectUtils

// Prepares an object as soon as its companion is there.
class SceneObjectAnimationInitializationSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(SceneObjectAnimationInitializationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newObjects;
  ISoundSystem* _soundSystem = nullptr;
};

// Poses the companions.
class SceneObjectAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(SceneObjectAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _objects;
};

// Marks the bodies whose objects move.
class SceneObjectMotionEnableSystem final
    : public net::SystemBaseWithCommandBuffer<net::BeforeFixedStepSimulationEntityCommandBufferSystem> {
 public:
  ENGINE_TYPE(SceneObjectMotionEnableSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _stillBodies;
  engine::EntityQuery _moving;  // objects and bodies
};

// Gives the marked bodies the velocity that brings them to their anchor by the end of the physics step. So they carry
// characters, and push what is in their way.
class SceneObjectMotionUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndFixedStepPoint> {
 public:
  ENGINE_TYPE(SceneObjectMotionUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateAnchors(engine::Entity object);
  void UpdateBody(engine::Entity body);

  engine::EntityQuery _movingObjects, _movingBodies;
};

}  // namespace battle
