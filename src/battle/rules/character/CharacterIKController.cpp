/*
 * Places the left hand of a figure on the grip point of its active weapon in each IK pass. The
 * weapon comes from the WeaponAttachController, the strength of the pull from the
 * IKWeightAnimator, and the target from the grip point plus an optional local offset.
 */
#include "battle/rules/character/CharacterIKController.h"

#include "battle/stage/animation/IKWeightAnimator.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/math/Rotation.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::IkGoal;

namespace {

// Turns the axes of the weapon's grip point into those of the hand's bone.
constexpr engine::Quat kWrongBoneOrientationFix{-0.5f, 0.5f, -0.5f, 0.5f};

}  // namespace

void CharacterIKController::Describe(engine::TypeBuilder<CharacterIKController>& t) {
  t.Base<engine::Component>();
  t.Field("_animator", &CharacterIKController::_animator);
  t.Field("_weaponAttachController", &CharacterIKController::_weaponAttachController);
  t.Field("_ikWeightAnimator", &CharacterIKController::_ikWeightAnimator);
  t.Field("_leftIKTransform", &CharacterIKController::_leftIKTransform);
}

void CharacterIKController::OnIkPass(int) {
  engine::Animator* animator = _animator.Get();
  const IKWeightAnimator* weights = _ikWeightAnimator.Get();
  const WeaponAttachController* hands = _weaponAttachController.Get();
  if (!animator || !weights || !hands) return;
  // A disabled controller goes on as if there were no weapon, so that the weights are still
  // brought down to 0 below.
  const engine::SceneObject* weapon = _disabled ? nullptr : hands->CurrentActiveWeapon();
  const auto* visual = weapon ? weapon->Find<WeaponVisual>() : nullptr;
  const engine::Transform* grip = visual ? visual->TacticalHandleIKPoint() : nullptr;
  // Written without a grip too: a weight of 0 leaves the hand to the animation, whereas returning
  // earlier would set no weights at all in this pass.
  animator->SetIkPositionWeight(IkGoal::LeftHand, grip ? weights->GetIKPositionWeight(IkGoal::LeftHand) : 0);
  animator->SetIkRotationWeight(IkGoal::LeftHand, grip ? weights->GetIKRotationWeight(IkGoal::LeftHand) : 0);
  if (!grip) return;
  const engine::Transform* offset = _leftIKTransform.Get();
  animator->SetIkPosition(IkGoal::LeftHand, grip->ToWorld(offset ? offset->LocalPosition() : engine::Vec3()));
  // The product applies from right to left: first the change of axes, then the offset in the space
  // of the grip, then the grip's rotation in the world. The order matters, since rotations don't
  // commute.
  animator->SetIkRotation(IkGoal::LeftHand, grip->Rotation() * (offset ? offset->LocalRotation() : engine::Quat()) *
                                                kWrongBoneOrientationFix);
}

}  // namespace battle
