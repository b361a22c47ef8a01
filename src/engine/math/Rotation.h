#pragma once

#include "engine/math/Types.h"

// Operations on rotations. Quat has the functions that make rotations (Euler, FromAxis, LookRotation ...).
namespace engine {

// a * b applies b first.
Quat operator*(const Quat& a, const Quat& b);
Vec3 Rotate(const Quat& rotation, Vec3 v);
// The opposite rotation. For an all-zero rotation, returns no rotation.
Quat Inverse(const Quat& rotation);
// Normalizes the length to 1; all zeros become no rotation. Use it for rotations from data, which may be all zeros.
Quat Normalize(const Quat& rotation);
constexpr float Dot(const Quat& a, const Quat& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// Interpolates along the shorter way. The factor isn't clamped.
Quat Slerp(const Quat& from, const Quat& to, float factor);
// The angle between two rotations in degrees, 0 to 180.
float Angle(const Quat& a, const Quat& b);
// The angles for Quat::Euler, each in [0, 360). When looking straight up or down, the roll is a part of the yaw.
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

// Convert points from the pose's local space to its parent space, and back.
inline Vec3 TransformPoint(const Pose& pose, Vec3 point) {
  return pose.position + Rotate(pose.rotation, point);
}
inline Vec3 InverseTransformPoint(const Pose& pose, Vec3 point) {
  return Rotate(Inverse(pose.rotation), point - pose.position);
}
// Combines two poses: `local` is relative to `parent`, the result to the parent's parent.
inline Pose operator*(const Pose& parent, const Pose& local) {
  return {TransformPoint(parent, local.position), parent.rotation * local.rotation};
}

}  // namespace engine
