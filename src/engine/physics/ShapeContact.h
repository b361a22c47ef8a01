#pragma once

#include <span>

#include "engine/math/Types.h"
#include "engine/physics/ColliderShape.h"

// Closed formulas for rays, balls and points against single solids, all in the solid's own space.
namespace engine {

// Where two shapes meet or are closest.
struct ShapeContact {
  float fraction = 0;  // of a way; of distances: metres, negative inside
  Vec3 position;       // on the solid
  Vec3 normal;         // of its surface, towards the asker
};

struct Triangle {
  Vec3 a, b, c;
};

// A ball, or a ray when the radius is 0, on its way from `from` to `from + way`, which isn't zero. False when it meets
// nothing up to `max`. A start inside is a contact at 0 with the normal against the way.
bool CastBall(const ColliderShape& solid, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact);
bool CastBall(const Triangle& triangle, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact);

ShapeContact Nearest(const ColliderShape& solid, Vec3 point);
ShapeContact Nearest(const Triangle& triangle, Vec3 point);

// The closest points of lines and triangles themselves.
Vec3 NearestOnLine(Vec3 start, Vec3 end, Vec3 point);
Vec3 NearestOnTriangle(const Triangle& triangle, Vec3 point);

}  // namespace engine
