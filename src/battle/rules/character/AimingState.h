#pragma once

#include <utility>

#include "core/values/MathUtils.h"
#include "engine/math/Types.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

// How the aim wanders while the character looks through the sight: WeaponAdsAnimationSystem calculates it after each
// tick for the next one. Not sent: clients keep the values of their ticks in a CommandRing.
struct AimingSway {
  bool AdsModeActive = false;
  uint32_t AdsOffsetTick = 0;     // when AdsModeActive last changed
  float AdsOffsetMultiplier = 0;  // the weight of both angles
  float AdsOffsetYaw = 0;
  float AdsOffsetPitch = 0;
};

// On every character: where it looks and aims, and the points from which it does so. Angles are degrees; a positive
// pitch looks down. Control writes the angles in every tick; all points follow from the angles.
struct AimingState {
  float Yaw = 0;  // of the aim, from 0 to 360
  float Pitch = 0;
  float ViewYaw = 0;
  float ViewPitch = 0;
  float OffsetYaw = 0;  // how far recoil has moved the view
  float OffsetPitch = 0;
  float ViewRollOffset = 0;
  float LocalAimOffsetYaw = 0;  // from the view to the aim
  float LocalAimOffsetPitch = 0;
  float AdsOffsetCounter = 0;  // the phase of the sway while the character looks through the sight
  engine::Vec3 AimPoint;

  // --- Not sent: each world calculates these fields

  engine::Vec3 EyePosition;
  engine::Vec3 CameraPoint;                // where the player's camera is
  engine::Vec3 HandlePoint;                // where the weapon is held
  engine::Vec3 BarrelPoint;                // the weapon's muzzle
  engine::Vec3 ProjectileSpawnPoint;       // as far to the side as the muzzle, but no farther ahead than the handle
  engine::Vec3 ProjectileTargetPoint;      // set by bots: replaces AimPoint
  engine::Pose AimReferencePointLocal;     // from where the arms aim ahead, relative to the character's feet
  bool ObstacleWarning = false;            // an obstacle is between the weapon and the aim
  engine::Vec3 ObstacleCollisionPosition;  // of the last obstacle
  bool ResetOffsetYaw = false;             // the player has turned against the recoil
  bool ResetOffsetPitch = false;
  float LastYaw = 0;  // Yaw in the tick before
  float LastPitch = 0;
  AimingSway Sway;

  engine::Quat AimRotation() const { return engine::Quat::Euler(Pitch, Yaw, 0); }
  engine::Quat LastAimRotation() const { return engine::Quat::Euler(LastPitch, LastYaw, 0); }
  engine::Vec3 GetLookDirection() const;

  // Start and end of a line along the view: from the camera, and from the eyes straight ahead.
  std::pair<engine::Vec3, engine::Vec3> CalculateStartEndLookingPoints(float distance) const;
  std::pair<engine::Vec3, engine::Vec3> CalculateStartEndLookingPointsInFrontOfEyes(float distance) const;

  // Call it after every change of the aim's angles.
  void ClampAndQuantizeAngles();
  void QuantizeOffsetAngles();

  // Whether the player has moved the view on purpose, not by a tremble.
  static bool HadLookMovement(float delta) { return std::abs(delta) > 0.03f; }
};

void RegisterAimingStateLayout(engine::LayoutRegistry& layouts);

}  // namespace battle
