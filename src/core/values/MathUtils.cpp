/*
 * Takes yaw and pitch from quaternions, and limits angles in degrees across the border between 360
 * and 0.
 */
#include "core/values/MathUtils.h"

#include "engine/base/DetMath.h"

namespace core::RotationUtils {

constexpr float kDegreesPerRadian = 57.29578f;

float GetYaw(const engine::Quat& q) {
  return engine::det::Atan2(2 * (q.y * q.w - q.x * q.z), 1 - 2 * q.y * q.y - 2 * q.z * q.z) * kDegreesPerRadian;
}

float GetPitch(const engine::Quat& q) {
  // For directions straight up or down, rounding may exceed the range of the arcsine.
  return engine::det::Asin(MathUtils::Clamp(-2 * (q.y * q.z - q.x * q.w), -1.0f, 1.0f)) * kDegreesPerRadian;
}

float ClampTo360(float angle) {
  // The remainder keeps the sign of the angle: -450 leaves -90, which becomes 270.
  const float rest = std::fmod(angle, 360.0f);
  return rest < 0 ? rest + 360 : rest;
}

float ClampToCustomAngle(float targetAngle, float angleToClamp, float currentAngle) {
  // Shifts the current angle by a full turn when it lies beyond the point opposite the target, so
  // that plain comparisons work. For target 350, limit 30 and current 10, the opposite is 170, 10
  // becomes 370, and the bounds 320 and 380 let it pass.
  const float opposite = ClampTo360(targetAngle - 180);
  if (targetAngle >= 180 && currentAngle < opposite) currentAngle += 360;
  if (targetAngle < 180 && currentAngle > opposite) currentAngle -= 360;
  const float highest = targetAngle + angleToClamp, lowest = targetAngle - angleToClamp;
  return engine::MaxFirst(lowest, engine::MinFirst(highest, currentAngle));
}

}  // namespace core::RotationUtils
