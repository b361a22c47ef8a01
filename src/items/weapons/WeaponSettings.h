#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

// The spread and the recoil of firearms.
namespace items {

// The cone in which shots spread. Angles are in degrees, from side to side.
struct ConeOfFireSettingsData {
  ENGINE_RECORD(ConeOfFireSettingsData)

  struct Settings {
    ENGINE_RECORD(Settings)
    float MinAngle = 0;
    float MaxAngle = 0;
    float MovementIncreaseFactor = 0;  // per unit of speed, each tick
    float RotationIncreaseFactorPerAngle = 0;
    float ChangeAimingModeIncrease = 0;
    float ShotIncrease = 0;
    float CooldownTime = 0;  // seconds
  };

  Settings NormalGripSettings;
  Settings AimDownSightGripSettings;
};

// Recoil values are positive. A random value between two limits is used; the limits may stand in any order.
struct RecoilSettingsData {
  ENGINE_RECORD(RecoilSettingsData)
  uint32_t RecoilSeed = 0;
  float ViewKickPitchVelocityMin = 0;
  float ViewKickPitchVelocityMax = 0;
  float ViewKickYawVelocityMin = 0;
  float ViewKickYawVelocityMax = 0;
  float ViewKickOffsetDecay = 0;
  float ViewKickVelocityDecay = 0;
  float ViewKickRollVelocityMin = 0;
  float ViewKickRollVelocityMax = 0;
  float ViewKickRollSpringForce = 0;
  float ViewKickRollDamping = 0;
  float ViewKickRollMinMagnitude = 0;
  float GunKickPitchVelocityMin = 0;
  float GunKickPitchVelocityMax = 0;
  float GunKickYawVelocityMin = 0;
  float GunKickYawVelocityMax = 0;
  float GunKickOffsetDecay = 0;
  float GunKickVelocityDecay = 0;
};

}  // namespace items
