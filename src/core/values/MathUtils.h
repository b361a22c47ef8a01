#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

#include "engine/base/Numeric.h"
#include "engine/math/Types.h"

namespace core {

namespace MathUtils {

// If `min` is greater than `max`, returns `min`.
template <class T>
constexpr T Clamp(T value, T min, T max) {
  return std::max(min, std::min(value, max));
}

// The nearest number that T can hold. Use it for sums of values from design data and peers, which may be too large.
template <class T>
constexpr T Saturate(int64_t value) {
  return static_cast<T>(std::clamp<int64_t>(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

inline bool Approx(float a, float b) {
  return std::abs(b - a) < 0.0001f;
}

}  // namespace MathUtils

// Rounds floats of the predicted simulation toward zero to steps of 1 / quantization, so that client and server have
// the same values. The product with `quantization` must fit into 32 bits.
namespace Quantization {

constexpr float kTranslationQuantization = 1000;  // for positions

constexpr int32_t Do(float value, float quantization) {
  return engine::Quantize(value, quantization);
}
constexpr float Restore(int32_t value, float quantization) {
  return static_cast<float>(value) / quantization;
}
constexpr float Trim(float value, float quantization) {
  return engine::Trim(value, quantization);
}
constexpr engine::Vec2 Trim(engine::Vec2 value, float quantization) {
  return {Trim(value.x, quantization), Trim(value.y, quantization)};
}
constexpr engine::Vec3 Trim(engine::Vec3 value, float quantization) {
  return {Trim(value.x, quantization), Trim(value.y, quantization), Trim(value.z, quantization)};
}

}  // namespace Quantization

// Functions for angles in degrees.
namespace RotationUtils {

float GetYaw(const engine::Quat& rotation);
float GetPitch(const engine::Quat& rotation);
// The same angle in [0, 360).
float ClampTo360(float angle);
// Limits an angle to `angleToClamp` degrees on both sides of the target. `currentAngle` has to be in [0, 360); the
// result is near the target and may be outside of that range.
float ClampToCustomAngle(float targetAngle, float angleToClamp, float currentAngle);

}  // namespace RotationUtils

}  // namespace core
