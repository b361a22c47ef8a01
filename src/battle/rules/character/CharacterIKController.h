#pragma once

#include "engine/anim/Animator.h"

namespace battle {

class IKWeightAnimator;

// On the figure of a character: has its left hand hold the weapon that is in the right one, as strongly as the states
// of its animator say. Models have an object "Grip_L" where that hand belongs, turned as the hand is.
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
