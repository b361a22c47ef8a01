/*
 * Derives look directions and lines from the aim's angles, and rounds and registers those angles
 * for replication. Rounding and registration share the factor kAngleSteps, so a rounded angle is
 * already on the grid on which it is sent. The rounding functions change the state in place and
 * have to run after the angles change, before points are calculated from them.
 */
#include "battle/rules/character/AimingState.h"

#include "engine/math/Rotation.h"
#include "engine/replication/LayoutRegistry.h"

namespace battle {

namespace {

// Steps per degree: 12.34561 becomes 12.3456.
constexpr float kAngleSteps = 10'000;

std::pair<engine::Vec3, engine::Vec3> PointsAlong(engine::Vec3 start, engine::Vec3 way) {
  // Start and end are rounded separately, so the line can differ very slightly from the exact
  // direction and length.
  return {core::Quantization::Trim(start, core::Quantization::kTranslationQuantization),
          core::Quantization::Trim(start + way, core::Quantization::kTranslationQuantization)};
}

}  // namespace

engine::Vec3 AimingState::GetLookDirection() const {
  return engine::ForwardOf(AimRotation());
}

std::pair<engine::Vec3, engine::Vec3> AimingState::CalculateStartEndLookingPoints(float distance) const {
  return PointsAlong(CameraPoint, GetLookDirection() * distance);
}
std::pair<engine::Vec3, engine::Vec3> AimingState::CalculateStartEndLookingPointsInFrontOfEyes(float distance) const {
  // Leaves the pitch out, so the line stays level even when the character looks up or down.
  return PointsAlong(EyePosition, engine::ForwardOf(engine::Quat::Euler(0, Yaw, 0)) * distance);
}

void AimingState::ClampAndQuantizeAngles() {
  Pitch = core::Quantization::Trim(core::MathUtils::Clamp(Pitch, -90.0f, 90.0f), kAngleSteps);
  // Yaw wraps while pitch stops at its limits: a yaw of 370 becomes 10, a pitch of 100 becomes 90.
  Yaw = core::Quantization::Trim(core::RotationUtils::ClampTo360(Yaw), kAngleSteps);
}

void AimingState::QuantizeOffsetAngles() {
  for (float* angle : {&OffsetYaw, &OffsetPitch, &ViewRollOffset, &LocalAimOffsetPitch, &LocalAimOffsetYaw})
    *angle = core::Quantization::Trim(*angle, kAngleSteps);
}

void RegisterAimingStateLayout(engine::LayoutRegistry& layouts) {
  const engine::FieldOptions angle = engine::Factor(kAngleSteps, engine::Smoothing::Interpolate);
  // Yaw needs smoothing that knows the full circle. Halfway from 350 to 10 is 0, but plain
  // interpolation would swing round to 180.
  const engine::FieldOptions yaw = engine::Factor(kAngleSteps, engine::Smoothing::Angle);
  // Fields that aren't listed stay local to each world. AimPoint has a coarser factor than the
  // angles, with steps of 0.01.
  layouts.Component<AimingState>("AimingState")
      .Field("Yaw", &AimingState::Yaw, yaw)
      .Field("Pitch", &AimingState::Pitch, angle)
      .Field("ViewYaw", &AimingState::ViewYaw, yaw)
      .Field("ViewPitch", &AimingState::ViewPitch, angle)
      .Field("OffsetYaw", &AimingState::OffsetYaw, angle)
      .Field("OffsetPitch", &AimingState::OffsetPitch, angle)
      .Field("ViewRollOffset", &AimingState::ViewRollOffset, angle)
      .Field("LocalAimOffsetYaw", &AimingState::LocalAimOffsetYaw, angle)
      .Field("LocalAimOffsetPitch", &AimingState::LocalAimOffsetPitch, angle)
      .Field("AdsOffsetCounter", &AimingState::AdsOffsetCounter, angle)
      .Field("AimPoint", &AimingState::AimPoint, engine::Factor(100, engine::Smoothing::Interpolate));
}

}  // namespace battle
