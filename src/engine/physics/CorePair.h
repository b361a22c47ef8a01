#pragma once

#include "engine/math/Types.h"
#include "engine/physics/ConvexSolid.h"

// Distances between the cores of convex solids, without their skins. For the sources of ConvexPair.h only.
namespace engine {

// What two cores are to each other. The normal points to the asker.
struct CorePair {
  float distance = 0;  // negative: how far the asker has to leave along the normal
  Vec3 onSolid;
  Vec3 normal;
};

CorePair Apart(Vec3 onSolid, Vec3 onAsker);

struct LinePoints {
  Vec3 first, second;
};

LinePoints NearestOfLines(Vec3 a, Vec3 b, Vec3 c, Vec3 d);

// The asker is a point or line, the solid of any kind.
CorePair NearestToLine(const ConvexSolid& solid, const ConvexSolid& asker);
// Both are triangles or boxes.
CorePair NearestOfFlatSided(const ConvexSolid& solid, const ConvexSolid& asker);

}  // namespace engine
