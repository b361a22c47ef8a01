/*
 * Measures angles between directions and moves single values towards a target, by a fixed step or
 * smoothly with a velocity that the caller keeps.
 */
#include "engine/math/Vector.h"

#include <algorithm>

#include "engine/base/DetMath.h"

namespace engine {

float Angle(Vec3 from, Vec3 to) {
  const float lengths = std::sqrt(LengthSquared(from) * LengthSquared(to));
  if (lengths < 1e-15f) return 0;
  // Rounding can push the cosine just past 1, where there is no arc cosine.
  return det::Acos(std::clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * 57.29578f;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
  const float angle = Angle(from, to);
  return Dot(axis, Cross(from, to)) < 0 ? -angle : angle;
}

float MoveTowards(float current, float target, float step) {
  const float way = target - current;
  return std::abs(way) <= step ? target : current + std::copysign(step, way);
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime, float maxSpeed) {
  if (deltaTime <= 0) return current;
  smoothTime = std::max(smoothTime, 0.0001f);
  const float omega = 2 / smoothTime;
  const float x = omega * deltaTime;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // near exp(-x), and never negative

  // Limits the speed by shortening the distance; the infinite default changes nothing.
  const float longest = maxSpeed * smoothTime;
  const float way = std::clamp(current - target, -longest, longest);
  const float pull = (velocity + omega * way) * deltaTime;
  velocity = (velocity - omega * pull) * decay;
  const float result = current - way + (way + pull) * decay;

  if (way > 0 ? result < target : way < 0 && result > target) {  // past the target
    velocity = 0;
    return target;
  }
  return result;
}

}  // namespace engine
