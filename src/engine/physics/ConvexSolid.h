#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/physics/ShapeContact.h"

namespace engine {

// A point, line, triangle or box with a skin of `radius`, placed in some space.
struct ConvexSolid {
  enum class Core : uint8_t { Point, Line, Triangle, Box };

  Core core = Core::Point;
  float radius = 0;
  Vec3 corners[3];  // as many as the core has, the last one repeated; of a box its centre
  Vec3 axes[3];     // of a box
  float half[3] = {};

  // Of a sphere, capsule or box.
  explicit ConvexSolid(const ColliderShape& shape, const Pose& pose = {});
  explicit ConvexSolid(const Triangle& triangle);

  ConvexSolid MovedBy(Vec3 way) const;
  ConvexSolid In(const Pose& pose) const;  // seen from that pose's own space
  Aabb Bounds() const;
};

}  // namespace engine
