/*
 * Tests boxes and spheres against six planes taken from a matrix. A plane holds its normal in xyz
 * and its offset in w, so the dot product with a point plus w is the signed distance, positive on
 * the inner side.
 */
#include "engine/render/Frustum.h"

#include "engine/math/Vector.h"

namespace engine {

Frustum::Frustum(const Mat4& viewProjection) {
  const auto row = [&](float Vec4::*axis) {
    const auto& c = viewProjection.columns;
    return Vec4{c[0].*axis, c[1].*axis, c[2].*axis, c[3].*axis};
  };
  // A point is visible if -w <= x <= w after the transformation, and likewise for y and z. The
  // condition w + x >= 0 is linear in the point, so the sum of both rows is already the plane.
  const Vec4 x = row(&Vec4::x), y = row(&Vec4::y), z = row(&Vec4::z), w = row(&Vec4::w);
  _planes = {w + x, w - x, w + y, w - y, w + z, w - z};
  for (Vec4& plane : _planes) {
    // Without unit normals, the results wouldn't be distances that can be compared with a radius.
    const float length = Length(plane.Xyz());
    if (length > 0) plane = plane / length;
  }
}

bool Frustum::Overlaps(const Aabb& box) const {
  return OverlapsPath(box, {});
}

bool Frustum::OverlapsPath(const Aabb& box, Vec3 direction) const {
  const Vec3 center = box.Center(), half = box.Size() * 0.5f;
  return std::ranges::all_of(_planes, [&](const Vec4& plane) {
    // How far the box extends from its centre along the normal: half sizes of 1, 2, 3 and a normal
    // along x give 1. A box wholly outside a plane passes only if the direction leads towards the
    // inner side.
    const float reach = std::abs(plane.x) * half.x + std::abs(plane.y) * half.y + std::abs(plane.z) * half.z;
    return Dot(plane.Xyz(), center) + plane.w >= -reach || Dot(plane.Xyz(), direction) > 0;
  });
}

// A negative radius demands that the centre lies that far inside, which Contains uses.
bool Frustum::Overlaps(Vec3 center, float radius) const {
  return std::ranges::all_of(_planes, [&](const Vec4& plane) { return Dot(plane.Xyz(), center) + plane.w >= -radius; });
}

}  // namespace engine
