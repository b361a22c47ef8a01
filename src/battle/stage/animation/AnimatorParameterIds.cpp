#include "battle/stage/animation/AnimatorParameterIds.h"

#include "battle/stage/animation/AnimatorLink.h"

namespace battle {

void AnimatorParameterIds::Init() {
  VelocityMagnitude = Utils::StringToHash("VelocityMagnitude");
  MoveAnimationSpeedModifier = Utils::StringToHash("MoveAnimationSpeedModifier");
  HorizontalVelocity = Utils::StringToHash("HorizontalVelocity");
  VerticalVelocity = Utils::StringToHash("VerticalVelocity");
  IsArmed = Utils::StringToHash("IsArmed");
  IsAiming = Utils::StringToHash("IsAiming");
  IsCrouching = Utils::StringToHash("IsCrouching");
  IsGrounded = Utils::StringToHash("IsGrounded");
  IsDead = Utils::StringToHash("IsDead");
  IsOnLadder = Utils::StringToHash("IsOnLadder");
  LadderDirection = Utils::StringToHash("LadderDirection");
  WeaponHandleType = Utils::StringToHash("WeaponHandleType");
  WeaponTacticalHandleType = Utils::StringToHash("WeaponTacticalHandleType");
  WeaponReloadType = Utils::StringToHash("WeaponReloadType");
  WeaponShotType = Utils::StringToHash("WeaponShotType");
  WeaponTakeType = Utils::StringToHash("WeaponTakeType");
  WeaponRemoveType = Utils::StringToHash("WeaponRemoveType");
  WeaponTakeInAdsType = Utils::StringToHash("WeaponTakeInAdsType");
  AimingType = Utils::StringToHash("AimingType");
  AimingAngle = Utils::StringToHash("Aiming Angle");
  Reload = Utils::StringToHash("Reload");
  Pose = Utils::StringToHash("Pose");
}

}  // namespace battle
