#pragma once

#include <cstdint>

namespace battle {

// The hashes of the parameters that the animators of character figures have.
struct AnimatorParameterIds {
  void Init();

  int32_t VelocityMagnitude = 0;
  int32_t MoveAnimationSpeedModifier = 0;
  int32_t HorizontalVelocity = 0;
  int32_t VerticalVelocity = 0;
  int32_t IsArmed = 0;
  int32_t IsAiming = 0;
  int32_t IsCrouching = 0;
  int32_t IsGrounded = 0;
  int32_t IsDead = 0;
  int32_t IsOnLadder = 0;
  int32_t LadderDirection = 0;
  int32_t WeaponHandleType = 0;
  int32_t WeaponTacticalHandleType = 0;
  int32_t WeaponReloadType = 0;
  int32_t WeaponShotType = 0;
  int32_t WeaponTakeType = 0;
  int32_t WeaponRemoveType = 0;
  int32_t WeaponTakeInAdsType = 0;
  int32_t AimingType = 0;
  int32_t AimingAngle = 0;
  int32_t Reload = 0;
  int32_t Pose = 0;
};

}  // namespace battle
