#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/math/Vector.h"
#include "engine/physics/CorePair.h"

namespace engine {
namespace {

using Core = ConvexSolid::Core;

Triangle TriangleOf(const ConvexSolid& solid) {
  return {solid.corners[0], solid.corners[1], solid.corners[2]};
}

// Returns the core's farthest point in a direction.
Vec3 Farthest(const ConvexSolid& solid, Vec3 direction) {
  Vec3 best = solid.corners[0];
  if (solid.core == Core::Box) {
    for (int i = 0; i < 3; ++i) best += solid.axes[i] * std::copysign(solid.half[i], Dot(solid.axes[i], direction));
  } else {
    for (const Vec3 corner : solid.corners)
      if (Dot(corner, direction) > Dot(best, direction)) best = corner;
  }
  return best;
}

Vec3 NearestOnCore(const ConvexSolid& solid, Vec3 point) {
  if (solid.core == Core::Triangle) return NearestOnTriangle(TriangleOf(solid), point);
  Vec3 nearest = solid.corners[0];
  for (int i = 0; i < 3; ++i)
    nearest += solid.axes[i] * std::clamp(Dot(point - solid.corners[0], solid.axes[i]), -solid.half[i], solid.half[i]);
  return nearest;
}

// The directions of a box's or triangle's edges, and the normals of its sides.
struct Directions {
  Vec3 edges[3];
  Vec3 sides[4];

  explicit Directions(const ConvexSolid& solid) {
    if (solid.core == Core::Box) {
      for (int i = 0; i < 3; ++i) edges[i] = sides[i] = solid.axes[i];
      return;
    }
    sides[3] = Cross(solid.corners[1] - solid.corners[0], solid.corners[2] - solid.corners[0]);
    for (int i = 0; i < 3; ++i) {
      edges[i] = solid.corners[(i + 1) % 3] - solid.corners[i];
      sides[i] = Cross(edges[i], sides[3]);
    }
  }
};

// Finds the shortest way out when boxes or triangles overlap: along the normal of a side or across two edges.
CorePair ShortestWayOut(const ConvexSolid& solid, const ConvexSolid& asker) {
  CorePair out{-INFINITY, {}, {}};
  const auto tryAlong = [&](Vec3 axis) {
    const float squared = LengthSquared(axis);
    if (squared < 1e-10f) return;
    axis = axis / std::sqrt(squared);
    for (const Vec3 normal : {axis, -axis}) {
      const float distance = Dot(Farthest(asker, -normal) - Farthest(solid, normal), normal);
      if (distance > out.distance) out = {distance, {}, normal};
    }
  };
  const Directions ofSolid(solid);
  const Directions ofAsker(asker);
  for (const Vec3 side : ofSolid.sides) tryAlong(side);
  for (const Vec3 side : ofAsker.sides) tryAlong(side);
  for (const Vec3 edge : ofSolid.edges)
    for (const Vec3 other : ofAsker.edges) tryAlong(Cross(edge, other));

  const Vec3 deepest = Farthest(asker, -out.normal);
  out.onSolid = NearestOnCore(solid, deepest - out.normal * out.distance);
  return out;
}

// The corners and edges of a box or triangle.
struct Frame {
  Vec3 corners[8];
  int cornerCount = 3;
  std::pair<int, int> edges[12] = {{0, 1}, {1, 2}, {2, 0}};
  int edgeCount = 3;

  explicit Frame(const ConvexSolid& solid) {
    std::copy(std::begin(solid.corners), std::end(solid.corners), corners);
    if (solid.core != Core::Box) return;
    cornerCount = 8;
    edgeCount = 0;
    for (int corner = 0; corner < 8; ++corner) {  // the corner's bits tell its side along each axis
      corners[corner] = solid.corners[0];
      for (int i = 0; i < 3; ++i) {
        const bool above = corner >> i & 1;
        corners[corner] += solid.axes[i] * (above ? solid.half[i] : -solid.half[i]);
        if (above) edges[edgeCount++] = {corner & ~(1 << i), corner};
      }
    }
  }
};

}  // namespace

// Finds the closest points of two boxes or triangles. When they are apart, these are on a corner or on two edges.
CorePair NearestOfFlatSided(const ConvexSolid& solid, const ConvexSolid& asker) {
  const CorePair out = ShortestWayOut(solid, asker);
  if (out.distance <= 0) return out;
  CorePair best;
  float least = INFINITY;
  const auto take = [&](Vec3 onSolid, Vec3 onAsker) {
    const float squared = DistanceSquared(onSolid, onAsker);
    if (squared >= least) return;
    least = squared;
    best = Apart(onSolid, onAsker);
  };
  const Frame ofSolid(solid);
  const Frame ofAsker(asker);
  for (int i = 0; i < ofAsker.cornerCount; ++i) take(NearestOnCore(solid, ofAsker.corners[i]), ofAsker.corners[i]);
  for (int i = 0; i < ofSolid.cornerCount; ++i) take(ofSolid.corners[i], NearestOnCore(asker, ofSolid.corners[i]));
  for (int i = 0; i < ofSolid.edgeCount; ++i) {
    for (int j = 0; j < ofAsker.edgeCount; ++j) {
      const auto [a, b] = ofSolid.edges[i];
      const auto [c, d] = ofAsker.edges[j];
      const LinePoints points =
          NearestOfLines(ofSolid.corners[a], ofSolid.corners[b], ofAsker.corners[c], ofAsker.corners[d]);
      take(points.first, points.second);
    }
  }
  if (best.distance < 1e-4f) best.normal = out.normal;  // so near, the direction between the points is noise
  return best;
}

}  // namespace engine
