/*
 * Converts an authored table of weapon poses into one that is quick to read, and tells from it
 * where a character holds its weapon. The constructor turns the Euler angles into quaternions
 * once, so that lookups needn't. A lookup chooses an entry by handle type and a list of points by
 * stance and control mode, interpolates in that list by the aim's pitch, and may blend walking
 * with running by speed. Nothing changes the table after construction, so figures can share it.
 */
#include "battle/rules/character/CharacterWeaponAttachPoints.h"

#include <algorithm>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace battle {

using Table = CharacterWeaponAttachPointsBlobAsset;
using Source = CharacterWeaponAttachPointsAsset;

static engine::Pose Blend(const engine::Pose& from, const engine::Pose& to, float factor) {
  return {from.position + (to.position - from.position) * factor, engine::Slerp(from.rotation, to.rotation, factor)};
}

Table::CharacterWeaponAttachPointsBlobAsset(const Source& asset) {
  // Has to come first: lookups fall back on the front entry, which also keeps the list from being
  // empty.
  _weaponAnimatedAttachPoints.push_back(Convert(asset.DefaultWeaponAnimatedAttachPoint));
  for (const Source::WeaponHandleAnimations& animations : asset.WeaponAnimatedAttachPoints)
    _weaponAnimatedAttachPoints.push_back(Convert(animations));
}

Table::PoseDefinition Table::Convert(const Source::PoseDefinition& pose) {
  PoseDefinition result;
  for (const Source::PointDefinition& point : pose.Points)
    result.push_back(
        {point.Angle, {point.Position, engine::Quat::Euler(point.Rotation.x, point.Rotation.y, point.Rotation.z)}});
  return result;
}

Table::WeaponHandleAnimation Table::Convert(const Source::WeaponHandleAnimations& animations) {
  return {.HandleType = animations.HandleType,
          .StandWalking = Convert(animations.StandWalking),
          .StandRunning = Convert(animations.StandRunning),
          .StandAiming = Convert(animations.StandAiming),
          .CrouchWalking = Convert(animations.CrouchWalking),
          .CrouchRunning = Convert(animations.CrouchRunning),
          .CrouchAiming = Convert(animations.CrouchAiming),
          .FirstPersonAimDownSight = Convert(animations.FirstPersonAimDownSight)};
}

// Expects the points in ascending order of angle; Convert keeps the asset's order and doesn't
// sort. An empty list gives a default pose.
engine::Pose Table::Sample(const PoseDefinition& pose, float pitch) {
  if (pose.empty()) return {};
  // Pitches outside the range are clamped: below the first angle the first pose stays, above the
  // last angle the loop ends with the last one.
  const PointDefinition* reached = &pose.front();
  for (size_t i = 0; i < pose.size(); ++i) {
    if (pitch < pose[i].Angle) continue;
    reached = &pose[i];
    // Between points at -40 and 60 degrees, a pitch of 10 gives the factor (10 + 40) / 100 = 0.5,
    // halfway between the two poses.
    if (i + 1 < pose.size() && pitch <= pose[i + 1].Angle)
      return Blend(pose[i].Pose, pose[i + 1].Pose, (pitch - pose[i].Angle) / (pose[i + 1].Angle - pose[i].Angle));
  }
  return reached->Pose;
}

Table::AttachPoint Table::GetWeaponAttachPoint(int32_t handleType, LocomotionPose pose, ControlModeType mode,
                                               float speed, float aimPitch) const {
  const auto found = std::ranges::find(_weaponAnimatedAttachPoints, handleType, &WeaponHandleAnimation::HandleType);
  const WeaponHandleAnimation& held =
      found == _weaponAnimatedAttachPoints.end() ? _weaponAnimatedAttachPoints.front() : *found;
  const bool isCrouching = pose == LocomotionPose::Crouch;
  if (mode == ControlModeType::AimDownSight) return {Sample(held.FirstPersonAimDownSight, aimPitch), true};
  if (mode == ControlModeType::ThirdPersonAimDownSight) {
    const PoseDefinition& aiming = isCrouching ? held.CrouchAiming : held.StandAiming;
    // A single point gives the same pose at each pitch, so the caller has to turn the weapon.
    return {Sample(aiming, aimPitch), aiming.size() == 1};
  }
  const PoseDefinition& walking = isCrouching ? held.CrouchWalking : held.StandWalking;
  const PoseDefinition& running = isCrouching ? held.CrouchRunning : held.StandRunning;
  if (walking.size() > 1 && running.size() > 1) {
    // Short ways for characters that stand still or run: most do, and clients play each tick many times.
    if (speed <= 0) return {Sample(walking, aimPitch), false};
    if (speed >= 1) return {Sample(running, aimPitch), false};
    // At a speed of 0.25 the result is three quarters walking and one quarter running.
    return {Blend(Sample(walking, aimPitch), Sample(running, aimPitch), speed), false};
  }
  // Unless both lists have at least two points, the running list alone decides at any speed, and
  // the caller adds the pitch.
  return {Sample(running, aimPitch), true};
}

}  // namespace battle
