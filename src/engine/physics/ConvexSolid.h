#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/physics/ShapeContact.h"

namespace engine {

// A point, line, triangle or box with a skin of `radius` around it.
struct ConvexSolid {
  enum class Core : uint8_t { Point, Line, Triangle, Box };

  Core core = Core::Point;
  float radius = 0;
  Vec3 corners[3];  // the corners of the core, the last one repeated; for a box its centre
  Vec3 axes[3];     // only for a box
  float half[3] = {};

  // Accepts a sphere, capsule or box.
  explicit ConvexSolid(const ColliderShape& shape, const Pose& pose = {});
  explicit ConvexSolid(const Triangle& triangle);

  ConvexSolid MovedBy(Vec3 way) const;
  ConvexSolid In(const Pose& pose) const;  // converts it to the local space of the pose
  Aabb Bounds() const;
};

}  // namespace engine
