#pragma once

#include "engine/math/Types.h"
#include "engine/physics/ShapeContact.h"

// Distances and sweeps between two solids of any kind, for which there is no closed formula of the way.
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

// The distance of `asker` from `solid`, negative when they overlap.
ShapeContact Nearest(const ConvexSolid& solid, const ConvexSolid& asker);

// The asker moves along `way`, which isn't zero, until it is `gap` away from the solid. False when it gets that near
// nowhere up to `max`. Who is nearer already is stopped at 0, but only if it goes on approaching; who would come nearer
// by less than `slack` passes: it glides along the solid. Without a gap a start inside always counts, as it does for
// rays: a contact at 0 with the normal against the way.
bool CastConvex(const ConvexSolid& solid, const ConvexSolid& asker, Vec3 way, float gap, float slack, float max,
                ShapeContact& contact);

}  // namespace engine
