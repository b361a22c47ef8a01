#pragma once

#include "engine/math/Types.h"

// Operations on matrices that place things in space.
namespace engine {

// a * b applies b first.
Mat4 operator*(const Mat4& a, const Mat4& b);
Vec4 operator*(const Mat4& m, Vec4 v);

// Scaled first, then rotated, then moved. An all-zero rotation counts as none.
Mat4 ToMatrix(Vec3 position, const Quat& rotation, Vec3 scale = Vec3::One());
inline Mat4 ToMatrix(const Pose& pose) {
  return ToMatrix(pose.position, pose.rotation);
}
Pose ToPose(const Mat4& m);   // without the scale
Vec3 ScaleOf(const Mat4& m);  // the columns' lengths

Vec3 TransformPoint(const Mat4& m, Vec3 point);
Vec3 TransformVector(const Mat4& m, Vec3 v);  // unmoved, but scaled
// All zeros when there is none: a scale was 0.
Mat4 Inverse(const Mat4& m);

}  // namespace engine
