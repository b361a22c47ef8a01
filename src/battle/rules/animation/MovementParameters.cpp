/*
 * Copies a character's aim and movement from its components into animator parameters. Only what
 * depends on earlier calls is kept in Told: the smoothed arm angle and turn, the last rotation and
 * the tick of the last phase that fired a trigger. Told therefore has to stay with the same
 * character from update to update. Components read without a null check, such as LocomotionState
 * and LadderLocomotionData, must be on the character.
 */
#include "battle/rules/animation/MovementParameters.h"

#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/stage/animation/AnimatorParameterWriter.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"

namespace battle {

using engine::Vec3;

namespace {

// Returns the degrees by which the arms rise to point the weapon at the aim point.
float ArmsAimingAngle(const AimingState& aiming, const engine::Pose& body, float maxCorrection) {
  const engine::Pose reference = body * aiming.AimReferencePointLocal;
  Vec3 forward = engine::ForwardOf(reference.rotation);
  Vec3 target = aiming.AimPoint;
  // Beyond the allowed correction both ends of the measurement change: the target is moved with
  // the help of the camera point, and forward comes from the yaw alone, without the pitch or roll
  // of the reference pose.
  if (engine::Angle(target - aiming.BarrelPoint, forward) > maxCorrection) {
    target = ArmsAimingAnimator::BeyondTarget(target, aiming.CameraPoint);  // the aim point lies beside the weapon
    forward = engine::ForwardOf(engine::Quat::Euler(0, aiming.Yaw, 0));
  }
  return ArmsAimingAnimator::AngleAbove(forward, engine::NormalizeOrZero(target - reference.position),
                                        RightOf(body.rotation));
}

}  // namespace

void MovementParameters::WriteArmsAiming(bool isReloading) {
  const float angle = ArmsAimingAngle(*World.Get<AimingState>(Character), PoseOf(World, Character),
                                      Settings.MaxAngleForHandsAimingCorrection);
  // Covers a fixed part of the remaining difference per call: with a smoothing of 0.25 and a
  // target of 20, the angle goes from 0 to 5, then to 8.75.
  Told.ArmsAimingAngle += (angle - Told.ArmsAimingAngle) * Settings.ArmsAimingSmooth;
  Animator.Float(Ids.AimingAngle, Told.ArmsAimingAngle);

  const int32_t layer = World.Get<CharacterSettings>(Character)->Value.ArmShakingAnimatorLayerIndex;
  // -1 stands for a character without such a layer.
  if (layer == -1) return;
  const CharacterState& state = *World.Get<CharacterState>(Character);
  const auto* attributes = World.Get<CharacterAttributesState>(Character);
  const bool isOnlyAiming =
      ControlModes::IsAiming(state.ControlModeType) && state.Action == CharacterBase::Action::None && !isReloading;
  // Written with 0 too, so that the shaking stops as soon as a reload or another action begins.
  Animator.LayerWeight(layer, isOnlyAiming && attributes ? attributes->ArmsShakingIntensity : 0);
}

void MovementParameters::WriteLocomotion(float seconds) {
  const LocomotionState& state = *World.Get<LocomotionState>(Character);
  Animator.Float(Ids.VelocityMagnitude, state.AnimatorVelocityMagnitude);
  Animator.Float(Ids.MoveAnimationSpeedModifier, state.AnimatorMoveSpeedModifier);
  Animator.Float(Ids.HorizontalVelocity, state.AnimatorLocalVelocity.x);
  Animator.Float(Ids.VerticalVelocity, state.AnimatorLocalVelocity.y);
  WriteTurn(seconds);
  Animator.Bool(Ids.IsStrafing, state.MoveType == LocomotionMoveType::Strafe);
  Animator.Bool(Ids.IsCrouching, state.Pose == LocomotionPose::Crouch);
  // Short-circuits, so the ray of IsNearGround is cast only for characters that aren't on the
  // ground.
  Animator.Bool(Ids.IsGrounded, state.IsOnGround() || IsNearGround());
  WritePhase(state);

  const auto* attributes = World.Get<CharacterAttributesState>(Character);
  const float jamming = attributes ? attributes->LegsJammingIntensity : 0;
  Animator.Bool(Ids.JammedLegs, jamming > 0);
  const int32_t layer = World.Get<CharacterSettings>(Character)->Value.LegsJammingAnimatorLayerIndex;
  if (layer != -1) Animator.LayerWeight(layer, jamming);
}

// Writes how fast the body turns. Smooths it by the same factor in each update, however long the update is.
void MovementParameters::WriteTurn(float seconds) {
  constexpr float kSmallest = 0.05f;
  const engine::Quat rotation = PoseOf(World, Character).rotation;
  const float angle = engine::SignedAngle(ForwardOf(Told.LastRotation), ForwardOf(rotation), Vec3::Up());
  // A turn of 3 in 0.05 seconds with a stretching of 1 gives 0.6. One of 0.2 gives 0.04, which is
  // below kSmallest and counts as 0, so the magnitude fades out.
  const float rate = seconds > 0 ? angle * Settings.TurnMagnitudeStretching * 0.01f / seconds : 0;
  Told.TurnMagnitude = std::lerp(Told.TurnMagnitude, std::abs(rate) < kSmallest ? 0 : rate, Settings.TurnSmooth);
  // Has to come after the angle, which is measured from the previous rotation.
  Told.LastRotation = rotation;
  Animator.Float(Ids.TurnMagnitude, Told.TurnMagnitude);
}

bool MovementParameters::IsNearGround() const {
  constexpr float kFarthest = 10;
  const Vec3 feet = PoseOf(World, Character).position;
  engine::CollisionHit ground;
  // The fraction is a part of the ray's length of 10: 0.03 means 0.3 below the feet. Without a hit
  // the ground isn't near.
  return World.Physics().Collisions().CastRay(feet, feet - Vec3::Up() * kFarthest, kMapRay, ground) &&
         ground.fraction * kFarthest < Settings.MinDistanceToTheGround;
}

void MovementParameters::WritePhase(const LocomotionState& state) {
  using Phase = LocomotionPhase;
  const auto& ladder = *World.Get<LadderLocomotionData>(Character);
  Animator.Bool(Ids.IsFalling, state.Phase == Phase::InAir);
  Animator.Bool(Ids.IsOnLadder, LocomotionUtils::IsOnLadder(state.Phase));
  // A phase can last for many updates but fires once. One that began at tick 120 fires if the
  // stored tick is 95 and stores 120; the next update finds 120 <= 120 and stops. All triggers
  // share this tick.
  const auto triggerOnce = [&](int32_t trigger) {
    if (state.PhaseStartTick <= Told.LastLocomotionPhaseTick) return;
    Told.LastLocomotionPhaseTick = state.PhaseStartTick;
    Animator.Trigger(trigger);
  };
  if (state.Phase == Phase::Jump) triggerOnce(Ids.Jump);
  if (state.Phase == Phase::StartClimbLadder) triggerOnce(Ids.LadderStart);
  if (state.Phase == Phase::FinishClimbLadder) triggerOnce(Ids.LadderEnd);
  // The character was already on the ladder when this world first saw it.
  if (state.Phase == Phase::ClimbLadder && Told.LastLocomotionPhaseTick == 0) triggerOnce(Ids.LadderStart);
  Animator.Bool(Ids.Ladder, state.Phase == Phase::ClimbLadder);
  Animator.Int(Ids.LadderDirection, ladder.LadderDirection);
  Animator.Int(Ids.LadderZone, static_cast<int32_t>(ladder.CurrentZone));
  Animator.Int(Ids.LadderHand, LadderUtils::GetLadderHandAnimationProperty(ladder.Hand));
}

}  // namespace battle
