#pragma once

#include <span>

#include "engine/math/Types.h"
#include "engine/physics/ColliderShape.h"

// Formulas for rays, balls and points against single solids. All arguments are in the solid's local space.
namespace engine {

// The contact or the closest points of two shapes.
struct ShapeContact {
  float fraction = 0;  // of the way; for distances in metres, negative inside
  Vec3 position;       // on the solid
  Vec3 normal;         // of the solid's surface, towards the asker
};

struct Triangle {
  Vec3 a, b, c;
};

// Moves a ball (a ray when the radius is 0) from `from` to `from + way`; `way` mustn't be zero. False without a contact
// up to `max`. A start inside the solid is a contact at 0, with the normal against the way.
bool CastBall(const ColliderShape& solid, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact);
bool CastBall(const Triangle& triangle, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact);

ShapeContact Nearest(const ColliderShape& solid, Vec3 point);
ShapeContact Nearest(const Triangle& triangle, Vec3 point);

// The closest points on a line and on a triangle.
Vec3 NearestOnLine(Vec3 start, Vec3 end, Vec3 point);
Vec3 NearestOnTriangle(const Triangle& triangle, Vec3 point);

}  // namespace engine
