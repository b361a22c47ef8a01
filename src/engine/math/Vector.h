#pragma once

#include <cmath>
#include <concepts>

#include "engine/math/Types.h"

// Operations on vectors. Sums have the order x, y, z and single precision, so that every machine gets equal results.
namespace engine {

template <class V>
concept AnyVector = std::same_as<V, Vec2> || std::same_as<V, Vec3> || std::same_as<V, Vec4>;

constexpr float Dot(Vec2 a, Vec2 b) {
  return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vec3 a, Vec3 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr float Dot(Vec4 a, Vec4 b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr float LengthSquared(AnyVector auto v) {
  return Dot(v, v);
}
float Length(AnyVector auto v) {
  return std::sqrt(Dot(v, v));
}
template <AnyVector V>
float Distance(V a, V b) {
  return Length(a - b);
}
template <AnyVector V>
constexpr float DistanceSquared(V a, V b) {
  return LengthSquared(a - b);
}

// For the simulation: returns zero for a squared length up to 1.1754944e-38. NormalizeOrZero has another limit, so
// results depend on the choice.
template <AnyVector V>
V Normalize(V v) {
  const float squared = LengthSquared(v);
  return squared > 1.1754944e-38f ? v * (1 / std::sqrt(squared)) : V();
}
// For presentation: returns zero for a length up to 1e-5.
template <AnyVector V>
V NormalizeOrZero(V v) {
  const float length = Length(v);
  return length > 1e-5f ? v / length : V();
}

// The factor isn't clamped.
template <AnyVector V>
constexpr V Lerp(V from, V to, float factor) {
  return from + (to - from) * factor;
}
constexpr float Lerp(float from, float to, float factor) {
  return from + (to - from) * factor;
}

constexpr Vec3 Min(Vec3 a, Vec3 b) {
  return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}
constexpr Vec3 Max(Vec3 a, Vec3 b) {
  return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}

// The angle between two directions in degrees, 0 to 180; 0 when one of them is zero.
float Angle(Vec3 from, Vec3 to);
// Positive for a clockwise rotation, seen from the tip of the axis: with the up axis, a rotation to the right.
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);

// Returns exactly the target when it is within one step.
float MoveTowards(float current, float target, float step);
template <AnyVector V>
V MoveTowards(V current, V target, float step) {
  const V way = target - current;
  const float distance = Length(way);
  return distance <= step || distance == 0 ? target : current + way / distance * step;
}

// Moves a value smoothly to its target, like a critically damped spring. `smoothTime` is the approximate duration; the
// caller has to store `velocity` between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = INFINITY);

}  // namespace engine
