#pragma once

#include "engine/math/Types.h"

// Operations on rotations. What makes them (Euler, FromAxis, LookRotation ...) belongs to Quat.
namespace engine {

// a * b applies b first.
Quat operator*(const Quat& a, const Quat& b);
Vec3 Rotate(const Quat& rotation, Vec3 v);
// The opposite rotation. All zeros, which stand for no rotation, give none.
Quat Inverse(const Quat& rotation);
// Unit length; all zeros become no rotation. Put around whatever comes from data: transforms may be all zero.
Quat Normalize(const Quat& rotation);
constexpr float Dot(const Quat& a, const Quat& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// Goes the shorter way. The factor is not clamped.
Quat Slerp(const Quat& from, const Quat& to, float factor);
// Degrees between two rotations, 0 to 180.
float Angle(const Quat& a, const Quat& b);
// The angles that Quat::Euler takes, each in [0, 360). Straight up and down, the roll counts as yaw.
Vec3 EulerAngles(const Quat& rotation);

inline Vec3 RightOf(const Quat& rotation) {
  return Rotate(rotation, Vec3::Right());
}
inline Vec3 UpOf(const Quat& rotation) {
  return Rotate(rotation, Vec3::Up());
}
inline Vec3 ForwardOf(const Quat& rotation) {
  return Rotate(rotation, Vec3::Forward());
}

// From the pose's own space to the one around it, and back.
inline Vec3 TransformPoint(const Pose& pose, Vec3 point) {
  return pose.position + Rotate(pose.rotation, point);
}
inline Vec3 InverseTransformPoint(const Pose& pose, Vec3 point) {
  return Rotate(Inverse(pose.rotation), point - pose.position);
}
// The pose, seen from outside, of something whose pose inside `parent` is `local`.
inline Pose operator*(const Pose& parent, const Pose& local) {
  return {TransformPoint(parent, local.position), parent.rotation * local.rotation};
}

}  // namespace engine
