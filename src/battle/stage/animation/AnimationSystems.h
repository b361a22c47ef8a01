#pragma once

#include "engine/entity/SystemGroup.h"

namespace battle {

// For those who set animators up before the tick; nobody has to yet.
class AnimationInitializationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AnimationInitializationSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// What the simulation of the tick has settled reaches the animators, before any of them moves.
class AnimationUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AnimationUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Gives animators what the lists of their entities say (AnimatorLink.h).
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
