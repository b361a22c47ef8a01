#pragma once

#include "engine/anim/Animator.h"

namespace battle {

class IKWeightAnimator;

// On a character's figure: makes the left hand hold the weapon that is in the right hand, as strongly as the states
// of the animator say. Weapon models have an object "Grip_L" where the left hand belongs, turned as the hand is.
class CharacterIKController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterIKController)
  void OnIkPass(int layer) override;

 private:
  engine::Ref<engine::Animator> _animator;
  engine::Ref<IKWeightAnimator> _ikWeightAnimator;
  engine::Ref<engine::Transform> _weaponHand;
};

}  // namespace battle
