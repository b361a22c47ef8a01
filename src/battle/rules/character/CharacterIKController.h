#pragma once

#include "engine/anim/Animator.h"

namespace battle {

class IKWeightAnimator;
class WeaponAttachController;

// Belongs on a character's figure: makes the left hand hold the weapon in the right hand, as strongly as the states of
// the animator say. Models of weapons have a TacticalHandleIKPoint for it.
class CharacterIKController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterIKController)
  void Disable() { _disabled = true; }  // for the dead
  void OnIkPass(int layer) override;

 private:
  engine::Ref<engine::Animator> _animator;
  engine::Ref<WeaponAttachController> _weaponAttachController;
  engine::Ref<IKWeightAnimator> _ikWeightAnimator;
  engine::Ref<engine::Transform> _leftIKTransform;  // its local pose is that of the hand at the weapon's point
  bool _disabled = false;
};

}  // namespace battle
