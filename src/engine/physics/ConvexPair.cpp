#include "engine/physics/ConvexPair.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {
namespace {

using Core = ConvexSolid::Core;

// What two cores, without their skins, are to each other. The normal points to the asker.
struct CorePair {
  float distance = 0;  // negative: how far the asker has to leave along the normal
  Vec3 onSolid;
  Vec3 normal;
};

CorePair Apart(Vec3 onSolid, Vec3 onAsker) {
  const Vec3 way = onAsker - onSolid;
  const float distance = Length(way);
  return {distance, onSolid, distance > 0 ? way / distance : Vec3()};
}

struct LinePoints {
  Vec3 first, second;
};

LinePoints NearestOfLines(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
  const Vec3 ab = b - a;
  const Vec3 cd = d - c;
  const Vec3 ca = a - c;
  const float abSquared = LengthSquared(ab);
  const float cdSquared = LengthSquared(cd);
  const float both = Dot(ab, cd);
  const float slant = abSquared * cdSquared - both * both;
  float s = 0.5f;  // parallel: any place will do
  if (slant > 1e-6f * abSquared * cdSquared)
    s = std::clamp((both * Dot(cd, ca) - cdSquared * Dot(ab, ca)) / slant, 0.0f, 1.0f);
  const Vec3 second = NearestOnLine(c, d, a + ab * s);
  return {NearestOnLine(a, b, second), second};
}

CorePair LineToLine(const ConvexSolid& solid, const ConvexSolid& asker) {
  const LinePoints points = NearestOfLines(solid.corners[0], solid.corners[1], asker.corners[0], asker.corners[1]);
  CorePair pair = Apart(points.first, points.second);
  if (pair.distance > 0) return pair;
  pair.normal = Normalize(Cross(solid.corners[1] - solid.corners[0], asker.corners[1] - asker.corners[0]));
  if (pair.normal == Vec3()) pair.normal = Vec3::Up();
  return pair;
}

// Seen from the triangle.
CorePair TriangleToLine(const Triangle& t, Vec3 start, Vec3 end) {
  const Vec3 normal = Normalize(Cross(t.b - t.a, t.c - t.a));
  const float startHeight = Dot(start - t.a, normal);
  const float endHeight = Dot(end - t.a, normal);
  if (startHeight * endHeight < 0) {
    const Vec3 crossing = start + (end - start) * (startHeight / (startHeight - endHeight));
    if (DistanceSquared(NearestOnTriangle(t, crossing), crossing) < 1e-10f) {
      // Pierced: the shorter end goes back.
      const bool below = std::abs(startHeight) < std::abs(endHeight) ? startHeight < 0 : endHeight < 0;
      const Vec3 out = below ? normal : -normal;
      return {-std::min(std::abs(startHeight), std::abs(endHeight)), crossing, out};
    }
  }
  CorePair best = Apart(NearestOnTriangle(t, start), start);
  const auto take = [&](Vec3 onTriangle, Vec3 onLine) {
    if (DistanceSquared(onTriangle, onLine) < best.distance * best.distance) best = Apart(onTriangle, onLine);
  };
  take(NearestOnTriangle(t, end), end);
  for (const auto& [a, b] : {std::pair(t.a, t.b), std::pair(t.b, t.c), std::pair(t.c, t.a)}) {
    const LinePoints points = NearestOfLines(a, b, start, end);
    take(points.first, points.second);
  }
  if (best.distance == 0) best.normal = startHeight + endHeight < 0 ? -normal : normal;
  return best;
}

// How fast the squared distance from a box around the origin grows along a line, halved.
float GrowthAt(const float (&start)[3], const float (&way)[3], const float (&half)[3], float at) {
  float growth = 0;
  for (int i = 0; i < 3; ++i) {
    const float x = start[i] + way[i] * at;
    growth += way[i] * (x - std::clamp(x, -half[i], half[i]));
  }
  return growth;
}

// Seen from the box. Along the line the squared distance is a smooth valley made of parabolas, which meet where the
// line crosses the planes of the sides.
CorePair BoxToLine(const ConvexSolid& box, Vec3 lineStart, Vec3 lineEnd) {
  const auto& axes = box.axes;
  const auto& half = box.half;
  float start[3], way[3], places[8] = {0, 1};
  int count = 2;
  for (int i = 0; i < 3; ++i) {
    start[i] = Dot(lineStart - box.corners[0], axes[i]);
    way[i] = Dot(lineEnd - lineStart, axes[i]);
    if (way[i] == 0) continue;
    for (const float side : {-half[i], half[i]}) {
      const float place = (side - start[i]) / way[i];
      if (!(place > 0 && place < 1)) continue;
      int at = count++;
      for (; places[at - 1] > place; --at) places[at] = places[at - 1];  // kept in order
      places[at] = place;
    }
  }

  // The valley's floor, which may be flat.
  float first = GrowthAt(start, way, half, 0) >= 0 ? 0.0f : 1.0f;
  float last = first;
  float before = GrowthAt(start, way, half, 0);
  for (int i = 1; i < count; ++i) {
    const float after = GrowthAt(start, way, half, places[i]);
    if (before < 0 && after >= 0)
      first = last = places[i - 1] + (places[i] - places[i - 1]) * (before / (before - after));
    if (before == 0 && after == 0) last = places[i];
    before = after;
  }
  const float at = (first + last) / 2;

  const auto toSpace = [&](const float(&p)[3]) {
    return box.corners[0] + axes[0] * p[0] + axes[1] * p[1] + axes[2] * p[2];
  };
  float onLine[3], onBox[3];
  for (int i = 0; i < 3; ++i) {
    onLine[i] = start[i] + way[i] * at;
    onBox[i] = std::clamp(onLine[i], -half[i], half[i]);
  }
  const CorePair apart = Apart(toSpace(onBox), toSpace(onLine));
  if (apart.distance > 1e-6f) return apart;

  // It runs through the box: out by the nearest side.
  CorePair out{-INFINITY, {}, {}};
  for (int i = 0; i < 3; ++i) {
    for (const float side : {-1.0f, 1.0f}) {
      const float distance = std::min(start[i] * side, (start[i] + way[i]) * side) - half[i];
      if (distance > out.distance) out = {distance, toSpace(onLine), axes[i] * side};
    }
  }
  return out;
}

Triangle TriangleOf(const ConvexSolid& solid) {
  return {solid.corners[0], solid.corners[1], solid.corners[2]};
}

// The core's farthest point in a direction.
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

// The directions of a box's or triangle's edges, and those that its sides look to.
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

// For boxes and triangles that overlap: the shortest way out is along a side or across two edges.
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
    for (int corner = 0; corner < 8; ++corner) {  // its bits tell the side along each axis
      corners[corner] = solid.corners[0];
      for (int i = 0; i < 3; ++i) {
        const bool above = corner >> i & 1;
        corners[corner] += solid.axes[i] * (above ? solid.half[i] : -solid.half[i]);
        if (above) edges[edgeCount++] = {corner & ~(1 << i), corner};
      }
    }
  }
};

// Of boxes and triangles that are apart, either a corner or two edges are closest to each other.
CorePair AnyToAny(const ConvexSolid& solid, const ConvexSolid& asker) {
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
  if (best.distance < 1e-4f) best.normal = out.normal;  // so near, the direction between them is noise
  return best;
}

// Swaps the two sides.
CorePair Turned(const CorePair& pair) {
  return {pair.distance, pair.onSolid + pair.normal * pair.distance, -pair.normal};
}

bool IsLine(const ConvexSolid& solid) {
  return solid.core == Core::Point || solid.core == Core::Line;
}

CorePair NearestCores(const ConvexSolid& solid, const ConvexSolid& asker) {
  if (IsLine(asker)) {
    if (solid.core == Core::Triangle) return TriangleToLine(TriangleOf(solid), asker.corners[0], asker.corners[1]);
    if (solid.core == Core::Box) return BoxToLine(solid, asker.corners[0], asker.corners[1]);
    return LineToLine(solid, asker);
  }
  return IsLine(solid) ? Turned(NearestCores(asker, solid)) : AnyToAny(solid, asker);
}

}  // namespace

ConvexSolid::ConvexSolid(const ColliderShape& shape, const Pose& pose) : radius(shape.radius) {
  corners[0] = corners[1] = corners[2] = TransformPoint(pose, shape.center);
  if (shape.kind == ColliderKind::Capsule) {
    core = Core::Line;
    corners[1] = corners[2] = TransformPoint(pose, shape.halfSize);
  } else if (shape.kind == ColliderKind::Box) {
    core = Core::Box;
    const Quat rotation = pose.rotation * shape.rotation;
    axes[0] = RightOf(rotation);
    axes[1] = UpOf(rotation);
    axes[2] = ForwardOf(rotation);
    half[0] = shape.halfSize.x;
    half[1] = shape.halfSize.y;
    half[2] = shape.halfSize.z;
  }
}

ConvexSolid::ConvexSolid(const Triangle& triangle) : core(Core::Triangle) {
  corners[0] = triangle.a;
  corners[1] = triangle.b;
  corners[2] = triangle.c;
}

ConvexSolid ConvexSolid::MovedBy(Vec3 way) const {
  ConvexSolid moved = *this;
  for (Vec3& corner : moved.corners) corner += way;
  return moved;
}

ConvexSolid ConvexSolid::In(const Pose& pose) const {
  ConvexSolid seen = *this;
  for (Vec3& corner : seen.corners) corner = InverseTransformPoint(pose, corner);
  for (Vec3& axis : seen.axes) axis = Rotate(Inverse(pose.rotation), axis);
  return seen;
}

Aabb ConvexSolid::Bounds() const {
  Vec3 reach = Vec3::One() * radius;
  for (int i = 0; i < 3; ++i) reach += Max(axes[i], -axes[i]) * half[i];
  return {Min(corners[0], Min(corners[1], corners[2])) - reach, Max(corners[0], Max(corners[1], corners[2])) + reach};
}

ShapeContact Nearest(const ConvexSolid& solid, const ConvexSolid& asker) {
  const CorePair cores = NearestCores(solid, asker);
  return {cores.distance - solid.radius - asker.radius, cores.onSolid + cores.normal * solid.radius, cores.normal};
}

bool CastConvex(const ConvexSolid& solid, const ConvexSolid& asker, Vec3 way, float gap, float slack, float max,
                ShapeContact& contact) {
  // The plane between the closest points parts the two solids: up to it the asker can go without a look, and when it
  // doesn't approach the plane, it never meets the solid.
  constexpr int kSteps = 32;
  constexpr float kClose = 1e-5f;
  float fraction = 0;
  float approach = 0;
  for (int step = 0; step < kSteps; ++step) {
    contact = Nearest(solid, asker.MovedBy(way * fraction));
    if (step == 0 && gap == 0 && contact.fraction < 0) {
      contact.fraction = 0;
      contact.normal = -Normalize(way);
      return true;
    }
    const float left = contact.fraction - gap + slack;
    approach = -Dot(way, contact.normal);
    if (approach <= 0) return false;
    if (left > 0) fraction += left / approach;
    if (fraction > max) return false;
    if (left <= kClose) break;
  }
  contact.fraction = std::max(fraction - slack / approach, 0.0f);
  return true;
}

}  // namespace engine
