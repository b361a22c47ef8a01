#pragma once

#include <array>

#include "engine/math/Types.h"

namespace engine {

// The visible space of a camera, between six planes.
class Frustum {
 public:
  // The matrix converts from world space to -1 .. 1 along each axis.
  explicit Frustum(const Mat4& viewProjection);

  // May also return true for objects slightly outside an edge.
  bool Overlaps(const Aabb& box) const;
  bool Overlaps(Vec3 center, float radius) const;
  bool Contains(Vec3 center, float radius) const { return Overlaps(center, -radius); }
  // Whether the box would enter the visible space if it moved in that direction: then its shadow can be seen.
  bool OverlapsPath(const Aabb& box, Vec3 direction) const;

 private:
  std::array<Vec4, 6> _planes;  // with normals of length 1 that point inwards
};

}  // namespace engine
