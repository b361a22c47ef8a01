#pragma once

#include "engine/entity/System.h"

namespace engine {
class Animator;
}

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

// On a character whose figure physics moves, and on the bones of limbs that have come off it: nobody animates them.
struct AnimatorExclude {};

// Sets the parameters of a figure's animator that tell how the character moves, and whether it lives.
void AnimateMovement(engine::Animator& animator, const engine::World& world, engine::Entity character);

}  // namespace battle
