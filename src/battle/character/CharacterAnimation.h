#pragma once

#include "battle/animation/AnimatorParameterIds.h"
#include "engine/entity/System.h"

namespace battle {

// Turns the speed of characters into what their move animations are played by: 1 is as fast as these were made for.
// Each side does so for those that it plays; clients are told of the others.
class CharacterMovementAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterMovementAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

// Tells the animators of the figures what their characters do, anew in each update.
class CharacterAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Animate(engine::Entity character);

  engine::EntityQuery _characters;
  AnimatorParameterIds _parameterIds;
};

}  // namespace battle
