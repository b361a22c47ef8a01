#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/math/Vector.h"
#include "engine/physics/CorePair.h"

namespace engine {

CorePair Apart(Vec3 onSolid, Vec3 onAsker) {
  const Vec3 way = onAsker - onSolid;
  const float distance = Length(way);
  return {distance, onSolid, distance > 0 ? way / distance : Vec3()};
}

LinePoints NearestOfLines(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
  const Vec3 ab = b - a;
  const Vec3 cd = d - c;
  const Vec3 ca = a - c;
  const float abSquared = LengthSquared(ab);
  const float cdSquared = LengthSquared(cd);
  const float both = Dot(ab, cd);
  const float slant = abSquared * cdSquared - both * both;
  float s = 0.5f;  // parallel lines: any place will do
  if (slant > 1e-6f * abSquared * cdSquared)
    s = std::clamp((both * Dot(cd, ca) - cdSquared * Dot(ab, ca)) / slant, 0.0f, 1.0f);
  const Vec3 second = NearestOnLine(c, d, a + ab * s);
  return {NearestOnLine(a, b, second), second};
}

namespace {

CorePair LineToLine(const ConvexSolid& solid, const ConvexSolid& asker) {
  const LinePoints points = NearestOfLines(solid.corners[0], solid.corners[1], asker.corners[0], asker.corners[1]);
  CorePair pair = Apart(points.first, points.second);
  if (pair.distance > 0) return pair;
  pair.normal = Normalize(Cross(solid.corners[1] - solid.corners[0], asker.corners[1] - asker.corners[0]));
  if (pair.normal == Vec3()) pair.normal = Vec3::Up();
  return pair;
}

// Finds the closest points of a triangle and a line, with the normal from the triangle to the line.
CorePair TriangleToLine(const Triangle& t, Vec3 start, Vec3 end) {
  const Vec3 normal = Normalize(Cross(t.b - t.a, t.c - t.a));
  const float startHeight = Dot(start - t.a, normal);
  const float endHeight = Dot(end - t.a, normal);
  if (startHeight * endHeight < 0) {
    const Vec3 crossing = start + (end - start) * (startHeight / (startHeight - endHeight));
    if (DistanceSquared(NearestOnTriangle(t, crossing), crossing) < 1e-10f) {
      // The line pierces the triangle: its shorter end goes back.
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

// Returns how fast the squared distance from a box around the origin grows along a line, halved.
float GrowthAt(const float (&start)[3], const float (&way)[3], const float (&half)[3], float at) {
  float growth = 0;
  for (int i = 0; i < 3; ++i) {
    const float x = start[i] + way[i] * at;
    growth += way[i] * (x - std::clamp(x, -half[i], half[i]));
  }
  return growth;
}

// Finds the closest points of a box and a line. Along the line the squared distance is a smooth valley made of
// parabolas, which meet where the line crosses the planes of the box's sides.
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
      for (; places[at - 1] > place; --at) places[at] = places[at - 1];  // keeps the places sorted
      places[at] = place;
    }
  }

  // Finds the valley's floor, which may be flat.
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

  // The line runs through the box: out by the nearest side.
  CorePair out{-INFINITY, {}, {}};
  for (int i = 0; i < 3; ++i) {
    for (const float side : {-1.0f, 1.0f}) {
      const float distance = std::min(start[i] * side, (start[i] + way[i]) * side) - half[i];
      if (distance > out.distance) out = {distance, toSpace(onLine), axes[i] * side};
    }
  }
  return out;
}

}  // namespace

CorePair NearestToLine(const ConvexSolid& solid, const ConvexSolid& asker) {
  const Vec3 start = asker.corners[0];
  const Vec3 end = asker.corners[1];
  if (solid.core == ConvexSolid::Core::Triangle)
    return TriangleToLine({solid.corners[0], solid.corners[1], solid.corners[2]}, start, end);
  return solid.core == ConvexSolid::Core::Box ? BoxToLine(solid, start, end) : LineToLine(solid, asker);
}

}  // namespace engine
