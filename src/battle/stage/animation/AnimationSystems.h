#pragma once

#include "engine/entity/SystemGroup.h"

namespace battle {

// For systems that set up animators before the tick; there are none yet.
class AnimationInitializationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AnimationInitializationSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Passes the state of the simulation to the animators, before they are updated.
class AnimationUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AnimationUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Sets the parameters of animators from the lists of their entities (AnimatorLink.h).
class CopyAnimatorPropertiesSystem final : public engine::System {
 public:
  ENGINE_TYPE(CopyAnimatorPropertiesSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _animated;
};

}  // namespace battle
