/*
 * Works out how one character moves in one tick, from values that the caller passes in; nothing is
 * kept here between calls. A push is brought up to date first, because it overrides the wishes
 * that action, pose and speed are taken from. After that come the phase, the speed, the planar
 * velocity and at last gravity. What UpdateSpeed stores on the ground carries the character
 * through jump, fall and landing. The ground functions bend the velocity along slopes and measure
 * drops.
 */
#include "battle/rules/locomotion/LocomotionRules.h"

#include <algorithm>
#include <cmath>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/base/Numeric.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"

namespace battle {

using engine::Vec3;
using Phase = LocomotionPhase;

namespace {

// Characters stand on, and bump their heads against, everything but characters, their parts and falling things.
constexpr engine::CollisionFilter kObstacles{
    .collidesWith = ~(CollisionCategory::kCharacters | CollisionCategory::kHitBoxes | CollisionCategory::kFallingItems |
                      CollisionCategory::kCameraBlockers)};

Vec3 WithoutHeight(Vec3 v) {
  return {v.x, 0, v.z};
}

// Returns the middle of the capsule's upper half sphere (`side` 1) or lower one (-1).
Vec3 EndOf(const LocomotionPoseSettings::Settings& pose, float side) {
  // With a height of 1.8 and a radius of 0.3, the two middles lie 0.6 above and below the
  // collider's centre.
  return pose.ColliderCenter + Vec3{0, side * (pose.ColliderHeight / 2 - pose.ColliderRadius), 0};
}

}  // namespace

namespace LocomotionRules {

void UpdateImpact(LocomotionInput& input, LocomotionImpactState& impact, const net::GameTime& time) {
  // Until TickEnded the push keeps its full speed, since Decelerate isn't called then. From that
  // tick on every call takes some speed away, so this must run once a tick.
  impact.IsAffecting = time.Tick < impact.TickEnded || LocomotionExtensions::Decelerate(impact, time.TickDuration);
  if (!impact.IsAffecting) return;
  input.DesiredMoveType = LocomotionMoveType::Strafe;
  // A push also brings a crouching character to want to stand; one that wants the ladder pose
  // keeps it.
  if (input.DesiredPose != LocomotionPose::ClimbLadder) input.DesiredPose = LocomotionPose::Stand;
}

LocomotionAction GetPreferredAction(LocomotionAction desired, const LocomotionState& state) {
  // Landing refuses actions too, although IsOnGround counts it as ground.
  if (state.Phase != Phase::OnGround) return LocomotionAction::None;
  if (desired == LocomotionAction::Jump && state.Pose != LocomotionPose::Stand) return LocomotionAction::None;
  return desired;
}

void EnterPhase(LocomotionState& state, Phase phase, const net::GameTime& time) {
  state.Phase = phase;
  // Durations are measured from this tick, and CalculateGravity knows the first tick of a jump by
  // it.
  state.PhaseStartTick = time.Tick;
}

void UpdateTimedPhase(LocomotionState& state, const LocomotionSettings& settings, const net::GameTime& time) {
  const float elapsed = time.DurationSinceTick(state.PhaseStartTick);
  // Needs the Action of this tick, so GetPreferredAction comes first. At most one change happens
  // in a call, and InAir has no way out here: ground contact ends it.
  if (state.Phase == Phase::OnGround && state.Action == LocomotionAction::Jump) {
    EnterPhase(state, Phase::Jump, time);
  } else if (state.Phase == Phase::Jump && elapsed > settings.JumpAscentDuration) {
    EnterPhase(state, Phase::InAir, time);
  } else if (state.Phase == Phase::Landing && elapsed > settings.LandingFullDuration) {
    EnterPhase(state, Phase::OnGround, time);
  }
}

bool CanExitCrouch(const engine::CollisionWorld& collisions, Vec3 position, const LocomotionPoseSettings& poses) {
  const LocomotionPoseSettings::Settings& stand = poses.Get(LocomotionPose::Stand);
  engine::CollisionHit hit;
  // Sweeps the standing head from its crouching place to its upright one. Heights of 1.2 and 1.8,
  // centres at half of them and radii of 0.3 give a way from 0.9 to 1.5 above the position.
  return !collisions.CastSphere(stand.ColliderRadius, position + EndOf(poses.Get(LocomotionPose::Crouch), 1),
                                position + EndOf(stand, 1), kObstacles, hit);
}

void UpdateSpeed(LocomotionState& state, const LocomotionSettings& settings, const LocomotionInput& input,
                 const engine::Quat& lookDirection, const net::GameTime& time) {
  const float jumpSpeed = state.FullSpeedModifier * settings.JumpSpeedMultiplier;
  switch (state.Phase) {
    case Phase::OnGround: {
      // Higher jumps take longer.
      const float modifier = input.JumpHeightModifier;
      // A modifier of 0 takes the height away but not the duration, which is a divisor below. A
      // negative one means the jump of the settings.
      const float duration = modifier > 0 ? modifier * settings.JumpAscentDuration : settings.JumpAscentDuration;
      const float height = modifier >= 0 ? modifier * settings.JumpAscentHeight : settings.JumpAscentHeight;
      state.JumpAscentDuration = duration;
      // A height of 1 m in 0.2 s gives -50 m/s²; CalculateGravity then starts the jump with 50 *
      // 0.2 = 10 m/s, which is used up just at the top.
      state.JumpGravity = -2 * height / (duration * duration);
      // Written in this phase alone, so the direction and wish of the last ground tick go on
      // steering until the landing is over.
      state.LastInputDirection = lookDirection;
      state.LastInputVelocity = {input.InputVelocity.x, 0, input.InputVelocity.y};
      state.CurrentSpeedModifier = state.FullSpeedModifier = input.MoveSpeed;
      break;
    }
    case Phase::Jump:
      state.CurrentSpeedModifier = jumpSpeed;
      break;
    case Phase::InAir:
      break;
    case Phase::Landing:
      // Takes an equal share of the jump's speed in every tick. With a jump speed of 1.25, a touch
      // of 0.05 s and ticks of 0.025 s, that is 0.625 a tick, and nothing is left after two.
      state.CurrentSpeedModifier =
          std::max(0.0f, state.CurrentSpeedModifier - jumpSpeed / (settings.LandingTouchDuration / time.TickDuration));
      break;
    default:  // on a ladder
      state.CurrentSpeedModifier = 1;
  }
}

Vec3 CalculateVelocity(float seconds, Vec3 current, const Drive& drive) {
  Vec3 planar = WithoutHeight(current);
  // Below 1 m/s friction brakes as if at 1 m/s, so the character comes to a stop instead of
  // creeping. With friction 13 and a tick of 0.05 s, 4 m/s fall to 1.4, and 0.5 m/s to 0.
  if (const float speed = Length(planar); speed > 0)
    planar = planar * (std::max(speed - std::max(speed, 1.0f) * seconds * drive.Friction, 0.0f) / speed);

  const float impactSpeed = Length(drive.Impact);
  const float maxSpeed = drive.MoveSpeed + impactSpeed;
  const Vec3 wish = engine::Normalize(drive.Impact + drive.Directional * drive.MoveSpeed);
  // The speed still lacking along the wish. With 1.4 m/s left of a wanted 4, that is 2.6;
  // acceleration 15 would add 15 * 4 * 0.05 = 3, so the clamp stops it exactly at 4.
  const float missing = Length(drive.Directional) * drive.MoveSpeed + impactSpeed - Dot(wish, planar);
  if (missing > 0) planar += wish * std::clamp(seconds * drive.Acceleration * maxSpeed, 0.0f, missing);
  // What remains of an old direction can add up with the new one to more than the maximum.
  if (const float speed = Length(planar); speed > maxSpeed) planar = planar * (maxSpeed / speed);
  return {planar.x, current.y, planar.z};
}

Vec3 CalculateGravity(const LocomotionState& state, Vec3 velocity, Vec3 gravity, const net::GameTime& time) {
  const float seconds = time.TickDuration;
  switch (state.Phase) {
    case Phase::OnGround:
      if (state.SupportGroundState == SupportGroundState::Supported) return velocity;
      // The height speed is read from the state, because the caller may have zeroed a slow
      // velocity before.
      return Vec3{velocity.x, state.CurrentVelocity.y, velocity.z} + gravity * seconds;
    case Phase::Jump:
      // The first tick sets the upward speed, whatever it was before; later ticks brake it with
      // the jump's own gravity instead of the body's.
      if (time.Tick == state.PhaseStartTick)
        return {velocity.x, -state.JumpGravity * state.JumpAscentDuration, velocity.z};
      return {velocity.x, velocity.y + state.JumpGravity * seconds, velocity.z};
    case Phase::InAir:
    case Phase::Landing:
      return velocity + gravity * seconds;
    default:  // on a ladder
      return velocity;
  }
}

Vec3 AlongGround(Vec3 desired, Vec3 groundNormal, Vec3 groundVelocity) {
  const Vec3 side = Cross(desired, Vec3::Up());
  // A desired velocity of zero, or straight up or down, has no heading to turn along the ground.
  if (LengthSquared(side) <= engine::kSmallestNormal) return groundVelocity;
  // The full length is kept, so 4 m/s up a slope of 30 degrees become about 3.46 ahead and 2 up.
  return engine::Normalize(Cross(groundNormal, engine::Normalize(side))) * Length(desired) + groundVelocity;
}

float CalculateDistanceToTheGround(const engine::CollisionWorld& collisions, Vec3 position,
                                   const LocomotionPoseSettings::Settings& pose) {
  constexpr float kFarthest = 100;
  const Vec3 start = position + EndOf(pose, -1);
  engine::CollisionHit hit;
  if (!collisions.CastSphere(pose.ColliderRadius, start, start - Vec3{0, kFarthest, 0}, kObstacles, hit))
    return kFarthest;
  return Distance(hit.position, start - Vec3{0, pose.ColliderRadius, 0});
}

}  // namespace LocomotionRules

namespace LocomotionExtensions {

void AddImpact(LocomotionImpactState& impact, engine::Vec2 localDirection, float speedModifier, float deceleration,
               uint32_t tickStarted, uint32_t tickEnded) {
  engine::Vec2 velocity = localDirection * speedModifier;
  // The former push must reach into the new one. One of no length is left out, as its length is a
  // divisor below. The ticks are unsigned, so tickEnded mustn't lie before tickStarted.
  if (impact.TickEnded >= tickStarted && impact.TickEnded != impact.TickStarted) {
    // Players' hits are reported late, maybe after the push of a later one.
    const float progress = static_cast<float>(std::max(tickStarted, impact.TickStarted) - impact.TickStarted) /
                           static_cast<float>(impact.TickEnded - impact.TickStarted);
    // Half way through a former push of 4 m/s from tick 100 to 120, 2 m/s are left. A new one of 2
    // m/s the same way, from 110 to 130, makes 4 m/s; being twice as strong it lasts twice as
    // long, until 150.
    velocity += impact.ImpactLocalVelocity * (1 - progress);
    const float longer = speedModifier == 0 ? 1 : Length(velocity) / speedModifier;
    if (speedModifier == 0) deceleration = impact.Deceleration;  // without force, it can't stop the former push
    tickEnded = tickStarted + static_cast<uint32_t>(std::ceil(longer * static_cast<float>(tickEnded - tickStarted)));
  }
  impact = {velocity, deceleration, tickEnded, tickStarted, true};
}

bool Decelerate(LocomotionImpactState& impact, float seconds) {
  const float speed = Length(impact.ImpactLocalVelocity) - impact.Deceleration * seconds;
  // The speed is held at 0, so the tick that returns false already leaves no velocity behind.
  impact.ImpactLocalVelocity = engine::Normalize(impact.ImpactLocalVelocity) * std::max(speed, 0.0f);
  return speed > 0;
}

}  // namespace LocomotionExtensions
}  // namespace battle
