#pragma once

#include <array>

#include "engine/math/Types.h"

namespace engine {

// The space that a camera sees, between six planes.
class Frustum {
 public:
  // From the world to -1 .. 1 along each axis.
  explicit Frustum(const Mat4& viewProjection);

  // Also true for some that lie just outside of an edge.
  bool Overlaps(const Aabb& box) const;
  bool Overlaps(Vec3 center, float radius) const;

 private:
  std::array<Vec4, 6> _planes;  // of length 1, pointing inwards
};

}  // namespace engine
