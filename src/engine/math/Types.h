#pragma once

#include <string>

#include "engine/types/TypeInfo.h"

// Data types for space: x is right, y up, z forward; left-handed, in metres. The memory layout is that of GLM, which
// only source files include. Operations are in Vector.h, Rotation.h and Matrix.h.
namespace engine {

struct Vec2 {
  ENGINE_RECORD(Vec2)
  float x = 0, y = 0;

  static constexpr Vec2 One() { return {1, 1}; }

  std::string ToString() const;  // "(1, 2.5)"

  constexpr Vec2 operator-() const { return {-x, -y}; }
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend constexpr Vec2 operator*(float f, Vec2 a) { return a * f; }
  friend constexpr Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  friend constexpr bool operator==(const Vec2&, const Vec2&) = default;
};

struct Vec3 {
  ENGINE_RECORD(Vec3)
  float x = 0, y = 0, z = 0;

  static constexpr Vec3 One() { return {1, 1, 1}; }
  static constexpr Vec3 Right() { return {1, 0, 0}; }
  static constexpr Vec3 Up() { return {0, 1, 0}; }
  static constexpr Vec3 Forward() { return {0, 0, 1}; }

  std::string ToString() const;

  constexpr Vec3 operator-() const { return {-x, -y, -z}; }
  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
  friend constexpr Vec3 operator*(float f, Vec3 a) { return a * f; }
  friend constexpr Vec3 operator/(Vec3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  constexpr Vec3& operator*=(float f) { return *this = *this * f; }
  friend constexpr bool operator==(const Vec3&, const Vec3&) = default;
};

struct Vec4 {
  ENGINE_RECORD(Vec4)
  float x = 0, y = 0, z = 0, w = 0;

  std::string ToString() const;

  constexpr Vec3 Xyz() const { return {x, y, z}; }

  constexpr Vec4 operator-() const { return {-x, -y, -z, -w}; }
  friend constexpr Vec4 operator+(Vec4 a, Vec4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
  friend constexpr Vec4 operator-(Vec4 a, Vec4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
  friend constexpr Vec4 operator*(Vec4 a, Vec4 b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }
  friend constexpr Vec4 operator*(Vec4 a, float f) { return {a.x * f, a.y * f, a.z * f, a.w * f}; }
  friend constexpr Vec4 operator*(float f, Vec4 a) { return a * f; }
  friend constexpr Vec4 operator/(Vec4 a, float f) { return {a.x / f, a.y / f, a.z / f, a.w / f}; }
  constexpr Vec4& operator+=(Vec4 b) { return *this = *this + b; }
  constexpr Vec4& operator-=(Vec4 b) { return *this = *this - b; }
  constexpr Vec4& operator*=(float f) { return *this = *this * f; }
  friend constexpr bool operator==(const Vec4&, const Vec4&) = default;
};

struct Mat4;

// A rotation: a unit quaternion, by default no rotation. Angles are in degrees; a yaw of 90 turns forward to the right,
// a pitch of 90 turns it down.
struct Quat {
  ENGINE_RECORD(Quat)
  float x = 0, y = 0, z = 0, w = 1;

  // yaw(y) * pitch(x) * roll(z): the roll is applied first.
  static Quat Euler(float x, float y, float z);
  static Quat Euler(Vec3 degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
  // The axis may have any length; a zero axis gives no rotation.
  static Quat FromAxis(Vec3 axis, float degrees);
  // The rotation of a matrix without shear or mirroring, whatever its scale.
  static Quat FromMatrix(const Mat4& matrix);
  // Rotates z to `forward`, and y as near as possible to `up`. No rotation when `forward` is zero or parallel to `up`.
  static Quat LookRotation(Vec3 forward, Vec3 up = Vec3::Up());

  std::string ToString() const;

  friend constexpr bool operator==(const Quat&, const Quat&) = default;
};

// A matrix of four columns, the last one for the translation. The identity by default.
struct Mat4 {
  Vec4 columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  friend constexpr bool operator==(const Mat4&, const Mat4&) = default;
};

struct Pose {
  ENGINE_RECORD(Pose)
  Vec3 position;
  Quat rotation;

  friend constexpr bool operator==(const Pose&, const Pose&) = default;
};

// A rectangle: its lower left corner and its size. The origin of pictures and of the screen is the bottom left, too.
struct Rect {
  ENGINE_RECORD(Rect)
  float x = 0, y = 0, width = 0, height = 0;

  constexpr Vec2 Min() const { return {x, y}; }
  constexpr Vec2 Max() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
  constexpr bool Overlaps(const Rect& b) const {
    return x < b.x + b.width && b.x < x + width && y < b.y + b.height && b.y < y + height;
  }

  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// A half-line. The direction has length 1.
struct Ray {
  Vec3 origin;
  Vec3 direction;

  constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};

// A box whose sides are parallel to the axes.
struct Aabb {
  Vec3 min, max;

  constexpr Vec3 Center() const { return (min + max) * 0.5f; }
  constexpr Vec3 Size() const { return max - min; }
  constexpr bool Contains(Vec3 p) const {
    return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z;
  }
  constexpr bool Overlaps(const Aabb& b) const {
    return min.x <= b.max.x && b.min.x <= max.x && min.y <= b.max.y && b.min.y <= max.y && min.z <= b.max.z &&
           b.min.z <= max.z;
  }

  friend constexpr bool operator==(const Aabb&, const Aabb&) = default;
};

}  // namespace engine
