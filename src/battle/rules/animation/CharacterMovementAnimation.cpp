/*
 * Turns the local velocity of each predicted character into what its animator plays: a magnitude,
 * a direction and a playback speed. OnUpdate divides the velocity by the speed of the current
 * pose, and UpdateValues then expresses it as parts of the character's own speeds. An impact takes
 * a shorter path that sets the same three values. AnimatorLocalVelocity is input and output at
 * once, so it has to hold a fresh velocity before every run; a second run on the same value would
 * scale it twice.
 */
#include <algorithm>

#include "battle/rules/animation/CharacterAnimation.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterSettings.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/replication/Replicas.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Vec2;

namespace {

constexpr float kSprintVelocityThreshold = 1.5f;

// Returns `speed` as a part of `whole`. Zero for characters whose attributes, and so their speeds, aren't known yet.
float Part(float speed, float whole) {
  return whole > 0 ? speed / whole : 0;
}
// Unlike Part, falls back to 1, so that an unknown base speed leaves the playback speed unscaled.
float Ratio(float a, float b) {
  return b > 0 ? a / b : 1;
}

// Sets the animator's speeds. `velocity` is relative to the speed that the pose has by itself, like the speeds among
// the attributes.
void UpdateValues(LocomotionState& locomotion, Vec2 velocity, const CharacterAttributesState& attributes,
                  const CharacterSettings& settings, ControlModeType mode) {
  const float speed = Length(velocity);
  // Crouching ignores the control mode and the sprint threshold, and its parts are held within 1:
  // with a CrouchMoveSpeed of 0.5, a sideways velocity of 0.75 gives 1.5, which becomes 1.
  if (locomotion.Pose == LocomotionPose::Crouch) {
    locomotion.AnimatorVelocityMagnitude = std::clamp(Part(speed, attributes.CrouchBaseSpeed), -1.0f, 1.0f);
    locomotion.AnimatorLocalVelocity = {std::clamp(Part(velocity.x, attributes.CrouchMoveSpeed), -1.0f, 1.0f),
                                        std::clamp(Part(velocity.y, attributes.CrouchMoveSpeed), -1.0f, 1.0f)};
    locomotion.AnimatorMoveSpeedModifier = Ratio(attributes.CrouchMoveSpeed, attributes.CrouchBaseSpeed);
    return;
  }
  const float modifier = ControlModes::GetSpeedModifier(settings.GetPoseSettings(locomotion.Pose).SpeedModifier, mode);
  const float moveSpeed = modifier * attributes.RunMoveSpeed;
  locomotion.AnimatorVelocityMagnitude = Part(speed, modifier * attributes.RunBaseSpeed);
  locomotion.AnimatorLocalVelocity = {Part(velocity.x, moveSpeed), Part(velocity.y, moveSpeed)};
  // With a modifier of 1 and a RunBaseSpeed of 1, a speed of 1.4 takes the run ratio and 1.6 the
  // sprint ratio.
  locomotion.AnimatorMoveSpeedModifier = locomotion.AnimatorVelocityMagnitude < kSprintVelocityThreshold
                                             ? Ratio(attributes.RunMoveSpeed, attributes.RunBaseSpeed)
                                             : Ratio(attributes.SprintMoveSpeed, attributes.SprintBaseSpeed);
  // Needs the magnitude set above: a component of 0.5 at magnitude 0.5 becomes 0.25.
  if (ControlModes::IsAiming(mode)) locomotion.AnimatorLocalVelocity *= locomotion.AnimatorVelocityMagnitude;
}

// Only the first leg in the list counts; a list without legs gives false.
bool IsFirstLegDisabled(const BodyPartsList& parts) {
  const BodyPart* leg = std::ranges::find(parts, items::BodyPartType::Leg, &BodyPart::Type);
  return leg != parts.end() && leg->IsDisabled();
}

}  // namespace

void CharacterMovementAnimationUpdateSystem::Describe(engine::TypeBuilder<CharacterMovementAnimationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterMovementAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterAnimationUpdateSystemGroup").Before("CharacterAnimationUpdateSystem");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterMovementAnimationUpdateSystem::OnCreate() {
  _characters = NewQuery()
                    .All<LocomotionState, LocomotionImpactState, LocomotionPoseSettings, CharacterAttributesState,
                         CharacterSettings, CharacterState>()
                    .All<BodyPartsList, engine::Predicted>();
}

void CharacterMovementAnimationUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    auto& locomotion = *world.Get<LocomotionState>(character);
    const auto& attributes = *world.Get<CharacterAttributesState>(character);
    const auto& impact = *world.Get<LocomotionImpactState>(character);
    const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(locomotion.Pose);
    const bool strafes = locomotion.MoveType == LocomotionMoveType::Strafe;
    const float poseSpeed = strafes ? pose.StrafeData.MoveSpeed : pose.FreeData.MoveSpeed;
    // A pose without a speed counts as standing still, which avoids a division by zero.
    const auto relative = [poseSpeed](Vec2 velocity) { return poseSpeed > 0 ? velocity / poseSpeed : Vec2(); };
    // The return below ends only this character's turn, and IsLegDisabled keeps its last value
    // meanwhile. The magnitude is fixed at 1 and the strength moves to the playback speed: a
    // relative velocity of length 3 with a RunBaseSpeed of 2 plays at 1.5.
    if (impact.IsAffecting) {
      const Vec2 velocity = relative(locomotion.AnimatorLocalVelocity + impact.ImpactLocalVelocity);
      locomotion.AnimatorVelocityMagnitude = 1;
      locomotion.AnimatorMoveSpeedModifier = Ratio(Length(velocity), attributes.RunBaseSpeed);
      locomotion.AnimatorLocalVelocity = Normalize(velocity);
      return;
    }
    locomotion.IsLegDisabled = IsFirstLegDisabled(*world.Get<BodyPartsList>(character));
    UpdateValues(locomotion, relative(locomotion.AnimatorLocalVelocity), attributes,
                 *world.Get<CharacterSettings>(character), world.Get<CharacterState>(character)->ControlModeType);
  });
}

}  // namespace battle
