/*
 * Turns the velocity of predicted characters into animator values, and hands such values to an
 * animator. The update system works on LocomotionState in place: it reads AnimatorLocalVelocity as
 * metres a second and overwrites it with a scaled one, so a fresh velocity has to be there before
 * each update, or the scaling would be applied twice. AnimateMovement then only reads the state,
 * and the system's place before CharacterVisualSystem, which calls it, makes the figures show the
 * values of the same update.
 */
#include "battle/character/CharacterAnimation.h"

#include <algorithm>

#include "battle/character/CharacterAttributes.h"
#include "battle/character/CharacterSettings.h"
#include "battle/locomotion/Ladders.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Vec2;

namespace {

// Compared with AnimatorVelocityMagnitude, so it is a multiple of the run speed and not metres a
// second.
constexpr float kSprintVelocityThreshold = 1.5f;

// A base of zero or less gives 1, which leaves the playing speed as it is instead of dividing by
// zero.
float Ratio(float a, float b) {
  return b > 0 ? a / b : 1;
}

// The velocity comes in metres a second; the attributes are factors of the speed that the pose has by itself.
void UpdateValues(LocomotionState& locomotion, Vec2 velocity, const CharacterAttributesState& attributes,
                  const CharacterSettings& settings, ControlModeType mode) {
  const float speed = Length(velocity);
  // Crouching ignores the control mode and returns early. The magnitude stops at 1, and what goes
  // beyond is left to the playing speed: with a base of 1, a move speed of 1.2 and a speed of 1.2,
  // the magnitude is 1 and the modifier 1.2.
  if (locomotion.Pose == LocomotionPose::Crouch) {
    locomotion.AnimatorVelocityMagnitude = std::clamp(speed / attributes.CrouchBaseSpeed, -1.0f, 1.0f);
    locomotion.AnimatorLocalVelocity = {std::clamp(velocity.x / attributes.CrouchMoveSpeed, -1.0f, 1.0f),
                                        std::clamp(velocity.y / attributes.CrouchMoveSpeed, -1.0f, 1.0f)};
    locomotion.AnimatorMoveSpeedModifier = Ratio(attributes.CrouchMoveSpeed, attributes.CrouchBaseSpeed);
    return;
  }
  // Dividing by the mode's modifier makes the full speed of a slower mode count as 1: with a
  // modifier of 0.5 and a base of 1, a speed of 0.5 gives a magnitude of 1.
  const float modifier = ControlModes::GetSpeedModifier(settings.GetPoseSettings(locomotion.Pose).SpeedModifier, mode);
  locomotion.AnimatorVelocityMagnitude = speed / (modifier * attributes.RunBaseSpeed);
  locomotion.AnimatorLocalVelocity = velocity / (modifier * attributes.RunMoveSpeed);
  // Uses the magnitude from above, so the order matters. At 1.4 the run attributes set the playing
  // speed, from 1.5 on the sprint ones.
  locomotion.AnimatorMoveSpeedModifier = locomotion.AnimatorVelocityMagnitude < kSprintVelocityThreshold
                                             ? Ratio(attributes.RunMoveSpeed, attributes.RunBaseSpeed)
                                             : Ratio(attributes.SprintMoveSpeed, attributes.SprintBaseSpeed);
  // While aiming, the direction values shrink faster than the speed: at a magnitude of 0.5, a
  // component of 0.5 becomes 0.25, while at 1 nothing changes.
  if (ControlModes::IsAiming(mode)) locomotion.AnimatorLocalVelocity *= locomotion.AnimatorVelocityMagnitude;
}

}  // namespace

void CharacterMovementAnimationUpdateSystem::Describe(engine::TypeBuilder<CharacterMovementAnimationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterMovementAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("CharacterVisualSystem");
}

void CharacterMovementAnimationUpdateSystem::OnCreate() {
  // The update dereferences these components without a check, so whatever it reads has to be
  // listed here.
  _characters = NewQuery()
                    .All<LocomotionState, LocomotionImpactState, LocomotionPoseSettings, CharacterAttributesState,
                         CharacterSettings, CharacterState>()
                    .All<engine::Predicted>();
}

void CharacterMovementAnimationUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    auto& locomotion = *world.Get<LocomotionState>(character);
    const auto& attributes = *world.Get<CharacterAttributesState>(character);
    const auto& impact = *world.Get<LocomotionImpactState>(character);
    // Both are divisors further down. Skipping the character leaves its animator values untouched.
    if (attributes.RunBaseSpeed <= 0 || attributes.RunMoveSpeed <= 0) return;  // its player isn't known yet
    const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(locomotion.Pose);
    const bool strafes = locomotion.MoveType == LocomotionMoveType::Strafe;
    // Strafing and free movement have speeds of their own. Dividing by the right one turns metres
    // a second into the unit of the attributes: 3 at a move speed of 4 is 0.75.
    const float poseSpeed = strafes ? pose.StrafeData.MoveSpeed : pose.FreeData.MoveSpeed;
    // Under an impact the velocity is split: its direction goes into a vector of length 1 and its
    // size into the playing speed. A combined 6 metres a second at a pose speed of 4 and a base of
    // 1 plays at 1.5. The size has to be taken before normalizing.
    if (impact.IsAffecting) {
      const Vec2 velocity = (locomotion.AnimatorLocalVelocity + impact.ImpactLocalVelocity) / poseSpeed;
      locomotion.AnimatorVelocityMagnitude = 1;
      locomotion.AnimatorMoveSpeedModifier = Length(velocity) / attributes.RunBaseSpeed;
      locomotion.AnimatorLocalVelocity = Normalize(velocity);
    } else {
      UpdateValues(locomotion, locomotion.AnimatorLocalVelocity / poseSpeed, attributes,
                   *world.Get<CharacterSettings>(character), world.Get<CharacterState>(character)->ControlModeType);
    }
  });
}

// The character must have LocomotionState and LadderLocomotionData, which are dereferenced
// unchecked; IsDeadState may be missing. The parameter hashes are computed once, on the first
// call.
void AnimateMovement(engine::Animator& animator, const engine::World& world, engine::Entity character) {
  static const int32_t velocityMagnitude = engine::AnimHash("VelocityMagnitude");
  static const int32_t moveAnimationSpeedModifier = engine::AnimHash("MoveAnimationSpeedModifier");
  static const int32_t horizontalVelocity = engine::AnimHash("HorizontalVelocity");
  static const int32_t verticalVelocity = engine::AnimHash("VerticalVelocity");
  static const int32_t isCrouching = engine::AnimHash("IsCrouching");
  static const int32_t isGrounded = engine::AnimHash("IsGrounded");
  static const int32_t isOnLadder = engine::AnimHash("IsOnLadder");
  static const int32_t ladderDirection = engine::AnimHash("LadderDirection");
  static const int32_t isDead = engine::AnimHash("IsDead");
  const LocomotionState& locomotion = *world.Get<LocomotionState>(character);
  animator.SetFloat(velocityMagnitude, locomotion.AnimatorVelocityMagnitude);
  animator.SetFloat(moveAnimationSpeedModifier, locomotion.AnimatorMoveSpeedModifier);
  animator.SetFloat(horizontalVelocity, locomotion.AnimatorLocalVelocity.x);
  animator.SetFloat(verticalVelocity, locomotion.AnimatorLocalVelocity.y);
  animator.SetBool(isCrouching, locomotion.Pose == LocomotionPose::Crouch);
  animator.SetBool(isGrounded, locomotion.IsOnGround());
  animator.SetBool(isOnLadder, LocomotionUtils::IsOnLadder(locomotion.Phase));
  animator.SetInt(ladderDirection, world.Get<LadderLocomotionData>(character)->LadderDirection);
  const auto* death = world.Get<IsDeadState>(character);
  // With a ragdoll enabled, the animator hears of the death only once the ragdoll has spawned;
  // without one, at once.
  animator.SetBool(isDead, death && (death->RagdollSpawned || !death->RagdollEnabled));
}

}  // namespace battle
