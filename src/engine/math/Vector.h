#pragma once

#include <cmath>
#include <concepts>

#include "engine/math/Types.h"

// Operations on vectors. Sums run in the order x, y, z in single precision, so that every machine gets the same bits.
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

// There are two ways to treat short vectors, and results depend on which one is taken. The simulation uses this one:
// zero up to a squared length of 1.1754944e-38.
template <AnyVector V>
V Normalize(V v) {
  const float squared = LengthSquared(v);
  return squared > 1.1754944e-38f ? v * (1 / std::sqrt(squared)) : V();
}
// Presentation uses this one: zero up to a length of 1e-5.
template <AnyVector V>
V NormalizeOrZero(V v) {
  const float length = Length(v);
  return length > 1e-5f ? v / length : V();
}

// The factor is not clamped.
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

// Degrees between two directions, 0 to 180; 0 when one has no length.
float Angle(Vec3 from, Vec3 to);
// Positive when the turn from one to the other goes clockwise, seen from the tip of the axis: to the right about up.
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);

// Lands exactly on the target when it is within one step.
float MoveTowards(float current, float target, float step);
template <AnyVector V>
V MoveTowards(V current, V target, float step) {
  const V way = target - current;
  const float distance = Length(way);
  return distance <= step || distance == 0 ? target : current + way / distance * step;
}

// Critically damped smoothing: moves towards the target like a spring that never swings over. `smoothTime` is about how
// long the way takes, `velocity` is kept by the caller between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = INFINITY);

}  // namespace engine
