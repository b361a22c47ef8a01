/*
 * Makes, combines and measures rotations stored as quaternions. Quat::FromMatrix and
 * Quat::LookRotation first get three axes of length 1 and leave the rest to FromAxes; EulerAngles
 * goes the other way, from the rotated axes back to angles. Callers pass and get degrees, while
 * the trigonometry works in radians. Rotate expects a rotation of length 1, which Normalize
 * provides.
 */
#include "engine/math/Rotation.h"

#include <algorithm>
#include <cmath>

#include "engine/base/DetMath.h"
#include "engine/math/Vector.h"

namespace engine {

namespace {

constexpr float kRadians = 0.017453292f;
constexpr float kDegrees = 57.29578f;

Vec3 Imaginary(const Quat& q) {
  return {q.x, q.y, q.z};
}
Quat Scaled(const Quat& q, float f) {
  return {q.x * f, q.y * f, q.z * f, q.w * f};
}
Quat Sum(const Quat& a, const Quat& b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}

// Returns the rotation that turns x, y and z to the given directions. Starts with its largest part, so that nothing is
// divided by a number near 0.
Quat FromAxes(Vec3 x, Vec3 y, Vec3 z) {
  const float trace = x.x + y.y + z.z;
  // The trace is 4 * w * w - 1, so a positive one means that w is above 0.5 and s, which is 4 * w,
  // is far from 0.
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x >= y.y && x.x >= z.z) {
    const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (x.y + y.x) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  // A half turn around y has the diagonal -1, 1, -1 and ends here: s is 4 and the result (0, 1, 0,
  // 0).
  if (y.y >= z.z) {
    const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
  }
  const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

float ToFullCircle(float radians) {
  float degrees = radians * kDegrees;
  if (degrees < 0) degrees += 360;
  return degrees < 360 ? degrees : 0;  // a tiny negative angle plus 360 rounds to 360
}

}  // namespace

Quat Quat::Euler(float x, float y, float z) {
  // A quaternion holds half the angle: a yaw of 90 becomes (0, 0.7071, 0, 0.7071).
  const float pitch = x * kRadians * 0.5f, yaw = y * kRadians * 0.5f, roll = z * kRadians * 0.5f;
  return Quat{0, det::Sin(yaw), 0, det::Cos(yaw)} * Quat{det::Sin(pitch), 0, 0, det::Cos(pitch)} *
         Quat{0, 0, det::Sin(roll), det::Cos(roll)};
}

Quat Quat::FromAxis(Vec3 axis, float degrees) {
  axis = engine::Normalize(axis);
  if (axis == Vec3()) return Quat();
  const float half = degrees * kRadians * 0.5f;
  const Vec3 v = axis * det::Sin(half);
  return {v.x, v.y, v.z, det::Cos(half)};
}

Quat Quat::FromMatrix(const Mat4& m) {
  return FromAxes(engine::Normalize(m.columns[0].Xyz()), engine::Normalize(m.columns[1].Xyz()),
                  engine::Normalize(m.columns[2].Xyz()));
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
  const Vec3 z = engine::Normalize(forward);
  // The order of the factors matters: up (0, 1, 0) and forward (0, 0, 1) give right, (1, 0, 0).
  const Vec3 side = Cross(engine::Normalize(up), z);
  if (LengthSquared(side) < 1e-12f) return Quat();  // parallel directions, in spite of rounding
  const Vec3 x = engine::Normalize(side);
  return FromAxes(x, Cross(z, x), z);
}

Quat operator*(const Quat& a, const Quat& b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

Vec3 Rotate(const Quat& rotation, Vec3 v) {
  const Vec3 axis = Imaginary(rotation);
  // Equals q * v * Inverse(q) for a rotation of length 1, with fewer multiplications.
  const Vec3 turn = Cross(axis, v) * 2;
  return v + turn * rotation.w + Cross(axis, turn);
}

Quat Inverse(const Quat& q) {
  const float squared = Dot(q, q);
  if (squared == 0) return Quat();
  const float f = 1 / squared;
  return {-q.x * f, -q.y * f, -q.z * f, q.w * f};
}

Quat Normalize(const Quat& q) {
  const float squared = Dot(q, q);
  return squared > 0 ? Scaled(q, 1 / std::sqrt(squared)) : Quat();
}

Quat Slerp(const Quat& from, const Quat& to, float factor) {
  float dot = Dot(from, to);
  // q and -q are the same rotation; the sign picks the form of `to` that is nearer to `from`.
  const float sign = dot < 0 ? -1.0f : 1.0f;
  dot *= sign;
  // Nearly equal rotations would be divided by a sine near 0, so a straight blend replaces the
  // arc.
  if (dot > 0.9995f) return Normalize(Sum(Scaled(from, 1 - factor), Scaled(to, factor * sign)));
  const float angle = det::Acos(dot), sine = std::sqrt(1 - dot * dot);
  return Sum(Scaled(from, det::Sin((1 - factor) * angle) / sine), Scaled(to, det::Sin(factor * angle) / sine * sign));
}

float Angle(const Quat& a, const Quat& b) {
  const float dot = std::min(std::abs(Dot(a, b)), 1.0f);
  // Differences below about 0.16 degrees count as 0.
  return dot > 0.999999f ? 0 : det::Acos(dot) * 2 * kDegrees;
}

Vec3 EulerAngles(const Quat& rotation) {
  const Vec3 x = RightOf(rotation), y = UpOf(rotation), z = ForwardOf(rotation);
  const float level = std::sqrt(z.x * z.x + z.z * z.z);  // the cosine of the pitch
  const float pitch = det::Atan2(-z.y, level);
  // Forward is almost vertical here, its x and z too small to give a direction, so the yaw comes
  // from the right axis.
  if (level < 1e-4f) return {ToFullCircle(pitch), ToFullCircle(det::Atan2(-x.z, x.x)), 0};
  return {ToFullCircle(pitch), ToFullCircle(det::Atan2(z.x, z.z)), ToFullCircle(det::Atan2(x.y, y.y))};
}

}  // namespace engine
