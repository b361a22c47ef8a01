/*
 * Registers the fields of the space types under their names and writes vectors and rotations as
 * text, with DescribeAxes and Join doing the work that the vectors and Quat share.
 */
#include "engine/math/Types.h"

#include "engine/base/Text.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

std::string Join(std::initializer_list<float> values) {
  std::string out;
  // The bracket or comma goes in before each number, depending on whether the text is still empty:
  // 1 and 2.5 become "(1, 2.5)".
  for (float value : values) AppendNumber(out += out.empty() ? "(" : ", ", value);
  return out + ')';
}

template <class V>
void DescribeAxes(TypeBuilder<V>& t) {
  t.Field("x", &V::x);
  t.Field("y", &V::y);
  // Vec2 has neither z nor w and Vec3 has no w; these checks at compile time leave them out.
  if constexpr (requires { &V::z; }) t.Field("z", &V::z);
  if constexpr (requires { &V::w; }) t.Field("w", &V::w);
}

}  // namespace

void Vec2::Describe(TypeBuilder<Vec2>& t) {
  DescribeAxes(t);
}
void Vec3::Describe(TypeBuilder<Vec3>& t) {
  DescribeAxes(t);
}
void Vec4::Describe(TypeBuilder<Vec4>& t) {
  DescribeAxes(t);
}
void Quat::Describe(TypeBuilder<Quat>& t) {
  DescribeAxes(t);
}
void Rect::Describe(TypeBuilder<Rect>& t) {
  t.Field("x", &Rect::x);
  t.Field("y", &Rect::y);
  t.Field("width", &Rect::width);
  t.Field("height", &Rect::height);
}
void Pose::Describe(TypeBuilder<Pose>& t) {
  t.Field("position", &Pose::position);
  t.Field("rotation", &Pose::rotation);
}

std::string Vec2::ToString() const {
  return Join({x, y});
}
std::string Vec3::ToString() const {
  return Join({x, y, z});
}
std::string Vec4::ToString() const {
  return Join({x, y, z, w});
}
std::string Quat::ToString() const {
  return Join({x, y, z, w});
}

}  // namespace engine
