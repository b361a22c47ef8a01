/*
 * Builds, combines, takes apart and inverts transformation matrices made of four columns, with the
 * vector standing on the right of the product. ToMatrix puts the turned and scaled axes into the
 * first three columns and the position into the last; ToPose and ScaleOf read them from there.
 * TransformPoint and TransformVector leave out the bottom row, while Inverse works with all
 * sixteen numbers.
 */
#include "engine/math/Matrix.h"

#include <array>
#include <bit>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {

Vec4 operator*(const Mat4& m, Vec4 v) {
  return m.columns[0] * v.x + m.columns[1] * v.y + m.columns[2] * v.z + m.columns[3] * v.w;
}

// Computes the same sums as for a single vector, four at once.
Mat4 operator*(const Mat4& a, const Mat4& b) {
  using Column = float __attribute__((vector_size(16)));
  // Needs Mat4 to be sixteen floats without gaps; bit_cast refuses to compile when the sizes
  // differ.
  const auto columns = std::bit_cast<std::array<Column, 4>>(a);
  auto column = [&](const Vec4& v) {
    return std::bit_cast<Vec4>(columns[0] * v.x + columns[1] * v.y + columns[2] * v.z + columns[3] * v.w);
  };
  return {{column(b.columns[0]), column(b.columns[1]), column(b.columns[2]), column(b.columns[3])}};
}

Mat4 ToMatrix(Vec3 position, const Quat& rotation, Vec3 scale) {
  const float x = rotation.x, y = rotation.y, z = rotation.z, w = rotation.w;
  // An all-zero rotation makes all these products 0, which leaves the plain axes times the scale.
  const Vec3 right = Vec3{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)} * scale.x;
  const Vec3 up = Vec3{2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)} * scale.y;
  const Vec3 forward = Vec3{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)} * scale.z;
  return {{{right.x, right.y, right.z, 0},
           {up.x, up.y, up.z, 0},
           {forward.x, forward.y, forward.z, 0},
           {position.x, position.y, position.z, 1}}};
}

Pose ToPose(const Mat4& m) {
  return {m.columns[3].Xyz(), Quat::FromMatrix(m)};
}

Vec3 ScaleOf(const Mat4& m) {
  return {Length(m.columns[0].Xyz()), Length(m.columns[1].Xyz()), Length(m.columns[2].Xyz())};
}

Vec3 TransformPoint(const Mat4& m, Vec3 point) {
  return TransformVector(m, point) + m.columns[3].Xyz();
}

Vec3 TransformVector(const Mat4& m, Vec3 v) {
  return m.columns[0].Xyz() * v.x + m.columns[1].Xyz() * v.y + m.columns[2].Xyz() * v.z;
}

Mat4 Inverse(const Mat4& m) {
  const Vec4 &a = m.columns[0], &b = m.columns[1], &c = m.columns[2], &d = m.columns[3];
  // Determinants of the 2 x 2 blocks: of the upper two rows for columns a and b, c and d; of the lower two the same
  // way.
  const Vec3 ab = Cross(a.Xyz(), b.Xyz()), cd = Cross(c.Xyz(), d.Xyz());
  const Vec3 abw = a.Xyz() * b.w - b.Xyz() * a.w, cdw = c.Xyz() * d.w - d.Xyz() * c.w;
  // With a scale of 2 and no translation, ab is (0, 0, 4), cdw is (0, 0, 2) and the other two are
  // zero, so the determinant is 8.
  const float determinant = Dot(ab, cdw) + Dot(cd, abw);
  if (determinant == 0) return {{{}, {}, {}, {}}};
  const float f = 1 / determinant;

  const Vec3 row0 = (Cross(b.Xyz(), cdw) + cd * b.w) * f, row1 = (Cross(cdw, a.Xyz()) - cd * a.w) * f;
  const Vec3 row2 = (Cross(d.Xyz(), abw) + ab * d.w) * f, row3 = (Cross(abw, c.Xyz()) - ab * c.w) * f;
  // The rows found above are spread over the columns here, one part to each.
  return {{{row0.x, row1.x, row2.x, row3.x},
           {row0.y, row1.y, row2.y, row3.y},
           {row0.z, row1.z, row2.z, row3.z},
           {-Dot(b.Xyz(), cd) * f, Dot(a.Xyz(), cd) * f, -Dot(d.Xyz(), ab) * f, Dot(c.Xyz(), ab) * f}}};
}

}  // namespace engine
