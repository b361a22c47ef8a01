/*
 * Two systems bring a character's movement, pose and aim to its animator. The first rewrites the
 * animator fields of LocomotionState in place: it finds a velocity in AnimatorLocalVelocity and
 * leaves a scaled one there, so a second pass over the same value would scale it twice. The second
 * is ordered after it, reads those fields together with the weapon, aim, ladder and death state,
 * and adds lists of int, float, bool and trigger properties to the entity. Between updates it
 * keeps the smoothed arms angle and the last reloading flag in CharacterAnimationState.
 */
#include "battle/rules/character/CharacterAnimation.h"

#include <algorithm>
#include <utility>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/CharacterAttributes.h"
#include "battle/rules/character/CharacterSettings.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/weapons/WeaponState.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::DynamicList;
using engine::Vec2;

namespace {

// A ratio and not a speed: it is compared with AnimatorVelocityMagnitude, where 1 stands for the
// base speed of running. From 1.5 on, the sprint attributes set the playback speed.
constexpr float kSprintVelocityThreshold = 1.5f;

// Falls back to 1, the neutral playback factor, when the divisor is zero or negative, so that an
// attribute without a value neither stops the animation nor makes its speed infinite.
float Ratio(float a, float b) {
  return b > 0 ? a / b : 1;
}

// The velocity comes in metres a second; the attributes are factors of the speed that the pose has by itself.
void UpdateValues(LocomotionState& locomotion, Vec2 velocity, const CharacterAttributesState& attributes,
                  const CharacterSettings& settings, ControlModeType mode) {
  // OnUpdate has already divided the velocity by the speed of the pose, so 1 means that the
  // character moves at just that speed.
  const float speed = Length(velocity);
  if (locomotion.Pose == LocomotionPose::Crouch) {
    // A length is never negative, so it is the upper bound that matters here: with CrouchBaseSpeed
    // 0.5, a speed of 0.4 gives 0.8 and one of 0.7 is cut to 1.
    locomotion.AnimatorVelocityMagnitude = std::clamp(speed / attributes.CrouchBaseSpeed, -1.0f, 1.0f);
    // Each axis is clamped by itself, so a fast diagonal can still be longer than 1, up to (1, 1).
    locomotion.AnimatorLocalVelocity = {std::clamp(velocity.x / attributes.CrouchMoveSpeed, -1.0f, 1.0f),
                                        std::clamp(velocity.y / attributes.CrouchMoveSpeed, -1.0f, 1.0f)};
    locomotion.AnimatorMoveSpeedModifier = Ratio(attributes.CrouchMoveSpeed, attributes.CrouchBaseSpeed);
    // Crouching takes neither the modifier of the control mode nor the sprint and aiming rules
    // below.
    return;
  }
  // The divisors below include this modifier, so a character that its control mode slows down
  // still reaches 1 at its own full speed: with modifier 0.5 and RunBaseSpeed 1, a speed of 0.5
  // gives magnitude 1. There is no clamp as for crouching, since the magnitude must be able to
  // pass the sprint threshold.
  const float modifier = ControlModes::GetSpeedModifier(settings.GetPoseSettings(locomotion.Pose).SpeedModifier, mode);
  locomotion.AnimatorVelocityMagnitude = speed / (modifier * attributes.RunBaseSpeed);
  locomotion.AnimatorLocalVelocity = velocity / (modifier * attributes.RunMoveSpeed);
  // Needs the magnitude set just above. With RunMoveSpeed 1.2 and RunBaseSpeed 1, a magnitude of
  // 1.4 plays at 1.2, while one of 1.6 takes the ratio of the sprint attributes.
  locomotion.AnimatorMoveSpeedModifier = locomotion.AnimatorVelocityMagnitude < kSprintVelocityThreshold
                                             ? Ratio(attributes.RunMoveSpeed, attributes.RunBaseSpeed)
                                             : Ratio(attributes.SprintMoveSpeed, attributes.SprintBaseSpeed);
  // Both factors grow with the speed, so while aiming the local velocity grows with its square:
  // half the speed gives a quarter of the value.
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
  // The query names each component that OnUpdate dereferences; a new one read there without a null
  // check belongs here too.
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
    // Both speeds are divisors further on. Leaving here keeps the animator fields as they were.
    if (attributes.RunBaseSpeed <= 0 || attributes.RunMoveSpeed <= 0) return;  // its player isn't known yet
    const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(locomotion.Pose);
    const bool strafes = locomotion.MoveType == LocomotionMoveType::Strafe;
    // Both branches divide by this, which turns the velocity into a factor of the pose's own
    // speed: at a pose speed of 4, a velocity of 3 becomes 0.75.
    const float poseSpeed = strafes ? pose.StrafeData.MoveSpeed : pose.FreeData.MoveSpeed;
    if (impact.IsAffecting) {
      // The sum has to be taken before AnimatorLocalVelocity is overwritten. An impact puts the
      // whole speed into the playback modifier and leaves a bare direction with magnitude 1: a sum
      // of length 6 at pose speed 4 and RunBaseSpeed 1 plays at 1.5. Control mode and crouch
      // attributes have no part in this branch.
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

// --- The animators

namespace {

// On each character that has an animator.
struct CharacterAnimationState {
  // The value of the last update, kept to notice the moment when a reload begins.
  bool IsReloading = false;
  float ArmsAimingAngle = 0;  // follows the aim a little late
};

bool IsReloadingWeapon(const engine::World& world, engine::Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  const auto* weapon = link ? world.Get<WeaponInterpolatedState>(link->Value) : nullptr;
  return weapon && IsReloading(weapon->Action);
}

// Null while the hands are empty, or hold something else than a weapon.
const WeaponTypeInfo* FindWeaponInHands(const engine::World& world, engine::Entity character) {
  const auto* link = world.Get<WeaponLink>(character);
  // An active item takes precedence over the weapon link, so a character that uses an item counts
  // as unarmed even while the link still names a weapon.
  const bool isUsingItem = !world.Get<CharacterState>(character)->ActiveItemTemplateId.IsEmpty();
  return link && !isUsingItem && world.Has<Weapon>(link->Value) ? world.Get<WeaponTypeInfo>(link->Value) : nullptr;
}

// Degrees by which the arms rise for the weapon to point at what the character aims at.
float ArmsAimingAngle(const engine::World& world, engine::Entity character, float maxCorrection) {
  const AimingState& aiming = *world.Get<AimingState>(character);
  const engine::Pose body = PoseOf(world, character);
  // The reference point is stored relative to the body, so the body's pose brings it into the
  // world.
  const engine::Pose reference = body * aiming.AimReferencePointLocal;
  engine::Vec3 forward = engine::ForwardOf(reference.rotation);
  engine::Vec3 target = aiming.AimPoint;
  // The check measures from the barrel, the result below from the reference point. With a limit of
  // 30, a target 40 off the forward direction takes this branch, which swaps both the target and
  // the direction; the latter then follows from the yaw alone.
  if (engine::Angle(target - aiming.BarrelPoint, forward) > maxCorrection) {
    target = ArmsAimingAnimator::BeyondTarget(target, aiming.CameraPoint);  // it is next to the weapon
    forward = engine::ForwardOf(engine::Quat::Euler(0, aiming.Yaw, 0));
  }
  return ArmsAimingAnimator::AngleAbove(forward, Normalize(target - reference.position), RightOf(body.rotation));
}

}  // namespace

void CharacterAnimationUpdateSystem::Describe(engine::TypeBuilder<CharacterAnimationUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  // Running after the movement system lets Animate pass on the velocities scaled in this update
  // and not the raw ones.
  p.In("AfterPredictionSystemGroup").After("CharacterMovementAnimationUpdateSystem").After("CharacterVisualSystem");
  p.NeedsServices();
}

void CharacterAnimationUpdateSystem::InjectFrom(engine::Scope& scope) {
  _settings = &scope.Get<ICharacterAnimationSettingsDataRepository>().GetData();
}

void CharacterAnimationUpdateSystem::OnCreate() {
  _parameterIds.Init();
  // Unlike the movement system, this one doesn't ask for Predicted, so characters simulated
  // elsewhere are animated as well.
  _characters = NewQuery().All<AnimatorLink, IsCharacterTag>().None<AnimatorExclude>();
}

void CharacterAnimationUpdateSystem::OnUpdate() {
  Each(_characters, [this](engine::Entity character) { Animate(character); });
}

// Besides what the query names, the character must have LocomotionState, CharacterState,
// AimingState and LadderLocomotionData. Weapon, death and animation state may be absent.
void CharacterAnimationUpdateSystem::Animate(engine::Entity character) {
  engine::World& world = GetWorld();
  const LocomotionState& locomotion = *world.Get<LocomotionState>(character);
  const auto* death = world.Get<IsDeadState>(character);
  const WeaponTypeInfo* weapon = FindWeaponInHands(world, character);
  auto* state = world.Get<CharacterAnimationState>(character);
  // A new state starts at angle 0 and not reloading, so a reload that already runs when the
  // character is first seen still fires its trigger.
  if (!state) state = world.Add(character, CharacterAnimationState());
  const float aimingAngle = ArmsAimingAngle(world, character, _settings->MaxAngleForHandsAimingCorrection);
  // Each update makes up a fixed share of the remaining difference, however long the update took.
  // With a share of 0.016 and a steady aim of 10, the angle goes from 0 to 0.16 and then to about
  // 0.317.
  state->ArmsAimingAngle += (aimingAngle - state->ArmsAimingAngle) * _settings->ArmsAimingSmooth;
  world.Add(character, DynamicList<AnimatorIntProperty>{
                           {_parameterIds.LadderDirection, world.Get<LadderLocomotionData>(character)->LadderDirection},
                           {_parameterIds.WeaponHandleType, weapon ? weapon->HandleAnimationType : 0}});
  world.Add(character, DynamicList<AnimatorFloatProperty>{
                           {_parameterIds.VelocityMagnitude, locomotion.AnimatorVelocityMagnitude},
                           {_parameterIds.MoveAnimationSpeedModifier, locomotion.AnimatorMoveSpeedModifier},
                           {_parameterIds.HorizontalVelocity, locomotion.AnimatorLocalVelocity.x},
                           {_parameterIds.VerticalVelocity, locomotion.AnimatorLocalVelocity.y},
                           {_parameterIds.AimingAngle, state->ArmsAimingAngle}});
  // IsDead waits for the ragdoll if there is to be one: with RagdollEnabled it turns true once the
  // ragdoll has spawned, otherwise as soon as the character has IsDeadState.
  world.Add(character, DynamicList<AnimatorBoolProperty>{
                           {_parameterIds.IsArmed, weapon != nullptr},
                           {_parameterIds.IsCrouching, locomotion.Pose == LocomotionPose::Crouch},
                           {_parameterIds.IsGrounded, locomotion.IsOnGround()},
                           {_parameterIds.IsOnLadder, LocomotionUtils::IsOnLadder(locomotion.Phase)},
                           {_parameterIds.IsDead, death && (death->RagdollSpawned || !death->RagdollEnabled)}});

  const bool isReloading = IsReloadingWeapon(world, character);
  DynamicList<AnimatorTriggerProperty> triggers;
  // Fires when the flag goes from false to true, so a reload lasting many updates gives one
  // trigger. The exchange must stay the first operand: behind isReloading it would be skipped when
  // the reload ends, the stored flag would stay true and the next reload would go unnoticed.
  if (!std::exchange(state->IsReloading, isReloading) && isReloading) triggers.Add({_parameterIds.Reload});
  world.Add(character, std::move(triggers));
}

}  // namespace battle
