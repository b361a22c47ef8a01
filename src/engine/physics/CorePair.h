#pragma once

#include "engine/math/Types.h"
#include "engine/physics/ConvexSolid.h"

// Distances between the cores of convex solids, without their skins. Only for the source files of ConvexPair.h.
namespace engine {

// The distance and the closest points of two cores. The normal points to the asker.
struct CorePair {
  float distance = 0;  // negative for an overlap: the way along the normal that separates them
  Vec3 onSolid;
  Vec3 normal;
};

CorePair Apart(Vec3 onSolid, Vec3 onAsker);

struct LinePoints {
  Vec3 first, second;
};

LinePoints NearestOfLines(Vec3 a, Vec3 b, Vec3 c, Vec3 d);

// `asker` has to be a point or a line, `solid` may be of any kind.
CorePair NearestToLine(const ConvexSolid& solid, const ConvexSolid& asker);
// Both have to be triangles or boxes.
CorePair NearestOfFlatSided(const ConvexSolid& solid, const ConvexSolid& asker);

}  // namespace engine
