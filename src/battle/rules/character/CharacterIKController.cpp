#include "battle/rules/character/CharacterIKController.h"

#include "battle/stage/animation/IKWeightAnimator.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::IkGoal;

void CharacterIKController::Describe(engine::TypeBuilder<CharacterIKController>& t) {
  t.Base<engine::Component>();
  t.Field("_animator", &CharacterIKController::_animator);
  t.Field("_ikWeightAnimator", &CharacterIKController::_ikWeightAnimator);
  t.Field("_weaponHand", &CharacterIKController::_weaponHand);
}

void CharacterIKController::OnIkPass(int) {
  engine::Animator* animator = _animator.Get();
  const IKWeightAnimator* weights = _ikWeightAnimator.Get();
  const engine::Transform* hand = _weaponHand.Get();
  if (!animator || !weights || !hand) return;
  const engine::SceneObject* grip = hand->Object().FindChild("Grip_L");
  animator->SetIkPositionWeight(IkGoal::LeftHand, grip ? weights->GetIKPositionWeight(IkGoal::LeftHand) : 0);
  animator->SetIkRotationWeight(IkGoal::LeftHand, grip ? weights->GetIKRotationWeight(IkGoal::LeftHand) : 0);
  if (!grip) return;
  animator->SetIkPosition(IkGoal::LeftHand, grip->Position());
  animator->SetIkRotation(IkGoal::LeftHand, grip->Rotation());
}

}  // namespace battle
