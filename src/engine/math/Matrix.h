#pragma once

#include "engine/math/Types.h"

// Operations on transformation matrices.
namespace engine {

// a * b applies b first.
Mat4 operator*(const Mat4& a, const Mat4& b);
Vec4 operator*(const Mat4& m, Vec4 v);

// Makes a matrix that scales first, then rotates, then moves. An all-zero rotation means no rotation.
Mat4 ToMatrix(Vec3 position, const Quat& rotation, Vec3 scale = Vec3::One());
inline Mat4 ToMatrix(const Pose& pose) {
  return ToMatrix(pose.position, pose.rotation);
}
Pose ToPose(const Mat4& m);   // without the scale
Vec3 ScaleOf(const Mat4& m);  // the columns' lengths

Vec3 TransformPoint(const Mat4& m, Vec3 point);
Vec3 TransformVector(const Mat4& m, Vec3 v);  // scales and rotates, but doesn't move
// All zeros for a matrix without an inverse, such as one with a scale of 0.
Mat4 Inverse(const Mat4& m);

}  // namespace engine
