/*
 * Finds where a moving ball first touches a solid or a triangle, and which point of their surface
 * is nearest to a given point. A ball is cast as a ray against a solid that is thicker by the
 * ball's radius; afterwards the hit is moved back by that radius onto the real surface. Boxes are
 * handled in their own space, and the result is turned back. Casts measure in fractions of `way`,
 * which needn't have length 1, and a ball that overlaps at the start hits at fraction 0.
 */
#include "engine/physics/ShapeContact.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {
namespace {

// Returns the contact of an asker that is `distance` away from the surface.
ShapeContact At(Vec3 point, Vec3 normal, float distance) {
  // The first field is a fraction of the way in casts, but a distance here, negative inside the
  // solid.
  return {distance, point - normal * distance, normal};
}

ShapeContact StartInside(Vec3 from, Vec3 way) {
  return {0, from, -Normalize(way)};
}

// Measures from the ray's closest approach, so that small solids far away don't drown in rounding.
bool CastAtSphere(Vec3 center, float radius, Vec3 from, Vec3 way, float max, ShapeContact& contact) {
  const Vec3 start = from - center;
  const float waySquared = LengthSquared(way);
  // From (-5, 0, 0) along (10, 0, 0) to a sphere of radius 1 at the origin, approach is 0.5, depth
  // is 1 and the hit is at 0.5 - 0.1 = 0.4. A negative approach means that the sphere lies behind.
  const float approach = -Dot(start, way) / waySquared;
  if (approach < 0) return false;
  const float depth = radius * radius - LengthSquared(start + way * approach);
  if (depth < 0) return false;
  const float fraction = std::max(approach - std::sqrt(depth / waySquared), 0.0f);
  if (fraction > max) return false;
  const Vec3 normal = Normalize(start + way * fraction);
  contact = {fraction, center + normal * radius, normal};
  return true;
}

bool CastAtCapsule(Vec3 a, Vec3 b, float radius, Vec3 from, Vec3 way, float max, ShapeContact& contact) {
  const Vec3 axis = b - a;
  const float axisSquared = LengthSquared(axis);
  if (axisSquared <= 0) return CastAtSphere(a, radius, from, way, max, contact);

  // Seen along the axis the capsule is a circle.
  const Vec3 start = from - a;
  // Places along the axis count from 0 at a to 1 at b.
  const float startAlong = Dot(start, axis) / axisSquared;
  const float wayAlong = Dot(way, axis) / axisSquared;
  const Vec3 across = way - axis * wayAlong;
  const Vec3 startAcross = start - axis * startAlong;
  const float acrossSquared = LengthSquared(across);
  float entry = 0;
  // A ray nearly parallel to the axis has no usable entry into the circle; it skips to the round
  // ends, since dividing by acrossSquared would blow up.
  if (acrossSquared > 1e-12f * LengthSquared(way)) {
    const float approach = -Dot(startAcross, across) / acrossSquared;
    const float depth = radius * radius - LengthSquared(startAcross + across * approach);
    if (depth < 0) return false;
    entry = approach - std::sqrt(depth / acrossSquared);
    const float along = startAlong + wayAlong * entry;
    if (entry >= 0 && along >= 0 && along <= 1) {
      if (entry > max) return false;
      const Vec3 normal = Normalize(startAcross + across * entry);
      contact = {entry, a + axis * along + normal * radius, normal};
      return true;
    }
  }
  // A ray that enters the circle beyond an end can only meet the round cap there: 1.3 at the entry
  // means b. If the entry lies behind the start, the place of the start decides.
  const float along = startAlong + wayAlong * std::max(entry, 0.0f);
  return CastAtSphere(along < 0.5f ? a : b, radius, from, way, max, contact);
}

float Component(Vec3 v, int axis) {
  return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}
Vec3 Axis(int axis, float length) {
  return {axis == 0 ? length : 0, axis == 1 ? length : 0, axis == 2 ? length : 0};
}

// Casts a ray at a box around the origin, along the axes.
bool CastAtSharpBox(Vec3 half, Vec3 from, Vec3 way, float max, ShapeContact& contact) {
  float entry = -1;
  float exit = max;
  int side = 0;
  for (int axis = 0; axis < 3; ++axis) {
    const float start = Component(from, axis);
    const float step = Component(way, axis);
    const float size = Component(half, axis);
    // Without movement on this axis the ray stays between the two planes or outside of them for
    // its whole length.
    if (step == 0) {
      if (std::abs(start) > size) return false;
      continue;
    }
    // Copysign picks the plane that the ray meets first, whatever its direction. For size 1, start
    // -3 and step 4, it enters at 0.5 and leaves at 1. The latest entry over the axes is the hit,
    // if it comes before the earliest exit.
    const float in = (-std::copysign(size, step) - start) / step;
    const float out = (std::copysign(size, step) - start) / step;
    if (in > entry) {
      entry = in;
      side = axis;
    }
    exit = std::min(exit, out);
  }
  // The entry stays negative for a start inside the box, which counts as a miss here.
  if (entry < 0 || !(entry <= exit)) return false;
  const Vec3 normal = Axis(side, -std::copysign(1.0f, Component(way, side)));
  contact = {entry, from + way * entry, normal};
  return true;
}

bool CastAtRoundBox(Vec3 half, float radius, Vec3 from, Vec3 way, float max, ShapeContact& contact) {
  const Vec3 outer = half + Vec3::One() * radius;
  if (CastAtSharpBox(outer, from, way, max, contact)) {
    const Vec3 p = contact.position;
    // Exactly one coordinate beyond the core means a flat side. With half sizes 1 and radius 0.5,
    // (1.5, 0.2, 0) is flat, while (1.5, 1.2, 0) lies near an edge, where the outer box sticks out
    // of the rounded one.
    if ((std::abs(p.x) > half.x) + (std::abs(p.y) > half.y) + (std::abs(p.z) > half.z) == 1) return true;
  } else if (!Aabb{-outer, outer}.Contains(from)) {
    return false;
  }
  // A ray that misses the flat sides can only meet the round edges.
  bool any = false;
  // Tries the 12 edges as capsules, whose caps also cover the corners. The bits of `corner` choose
  // the signs on the other two axes: axis 0 with corner 2 is the edge at -half.y and +half.z.
  // Lowering max after a hit leaves the earliest one.
  for (int axis = 0; axis < 3; ++axis) {
    for (int corner = 0; corner < 4; ++corner) {
      Vec3 end = half;
      const float first = corner & 1 ? 1.0f : -1.0f;
      const float second = corner & 2 ? 1.0f : -1.0f;
      if (axis == 0) end = {half.x, half.y * first, half.z * second};
      if (axis == 1) end = {half.x * first, half.y, half.z * second};
      if (axis == 2) end = {half.x * first, half.y * second, half.z};
      if (CastAtCapsule(end - Axis(axis, 2 * Component(half, axis)), end, radius, from, way, max, contact)) {
        max = contact.fraction;
        any = true;
      }
    }
  }
  return any;
}

ShapeContact NearestOfBox(Vec3 half, float radius, Vec3 point) {
  const Vec3 inside = Max(-half, Min(point, half));
  const Vec3 out = point - inside;
  const float distance = Length(out);
  if (distance > 0) return At(point, out / distance, distance - radius);
  // Inside the core there is no direction outwards, so the nearest side gives it. With half sizes
  // (1, 2, 3) and the point (0.5, 0, 0), that is +x with depth 0.5.
  int side = 0;
  float depth = INFINITY;
  for (int axis = 0; axis < 3; ++axis) {
    const float toSide = Component(half, axis) - std::abs(Component(point, axis));
    if (toSide < depth) {
      depth = toSide;
      side = axis;
    }
  }
  return At(point, Axis(side, std::copysign(1.0f, Component(point, side))), -depth - radius);
}

ShapeContact NearestOfPoint(Vec3 core, float radius, Vec3 point) {
  const Vec3 out = point - core;
  const float distance = Length(out);
  // A point right on the core has no direction either; up stands in for it.
  return At(point, distance > 0 ? out / distance : Vec3::Up(), distance - radius);
}

}  // namespace

Vec3 NearestOnLine(Vec3 start, Vec3 end, Vec3 point) {
  const Vec3 line = end - start;
  const float squared = LengthSquared(line);
  // A line without length would divide by zero, so it counts as its start.
  return squared > 0 ? start + line * std::clamp(Dot(point - start, line) / squared, 0.0f, 1.0f) : start;
}

Vec3 NearestOnTriangle(const Triangle& t, Vec3 point) {
  const Vec3 ab = t.b - t.a;
  const Vec3 ac = t.c - t.a;
  const Vec3 normal = Cross(ab, ac);
  const float squared = LengthSquared(normal);
  if (squared > 0) {
    const Vec3 ap = point - t.a;
    // v and w are the weights of corners b and c. If they and the rest for a are all at least 0,
    // the point lies above the face and is projected onto it; otherwise, or without an area, the
    // nearest point is on an edge.
    const float v = Dot(Cross(ap, ac), normal) / squared;
    const float w = Dot(Cross(ab, ap), normal) / squared;
    if (v >= 0 && w >= 0 && v + w <= 1) return point - normal * (Dot(ap, normal) / squared);
  }
  Vec3 best = NearestOnLine(t.a, t.b, point);
  for (const Vec3 other : {NearestOnLine(t.b, t.c, point), NearestOnLine(t.c, t.a, point)})
    if (DistanceSquared(other, point) < DistanceSquared(best, point)) best = other;
  return best;
}

bool CastBall(const ColliderShape& solid, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact) {
  // Has to come first, as the casts below can miss a solid that they start in.
  if (Nearest(solid, from).fraction < radius) {
    contact = StartInside(from, way);
    return true;
  }
  const float reach = solid.radius + radius;
  contact = {};
  bool hit = false;
  if (solid.kind == ColliderKind::Sphere) {
    hit = CastAtSphere(solid.center, reach, from, way, max, contact);
  } else if (solid.kind == ColliderKind::Capsule) {
    // A capsule keeps its two ends in center and halfSize.
    hit = CastAtCapsule(solid.center, solid.halfSize, reach, from, way, max, contact);
  } else if (solid.kind == ColliderKind::Box) {
    // Turning changes no lengths, so the fraction holds in both spaces.
    const Quat turn = Inverse(solid.rotation);
    const Vec3 boxFrom = Rotate(turn, from - solid.center);
    const Vec3 boxWay = Rotate(turn, way);
    hit = reach > 0 ? CastAtRoundBox(solid.halfSize, reach, boxFrom, boxWay, max, contact)
                    : CastAtSharpBox(solid.halfSize, boxFrom, boxWay, max, contact);
    if (hit) {
      contact.position = solid.center + Rotate(solid.rotation, contact.position);
      contact.normal = Rotate(solid.rotation, contact.normal);
    }
  }
  if (hit) contact.position -= contact.normal * radius;
  return hit;
}

bool CastBall(const Triangle& t, Vec3 from, Vec3 way, float radius, float max, ShapeContact& contact) {
  const Vec3 normal = Cross(t.b - t.a, t.c - t.a);
  if (radius <= 0) {
    // Two triangles get the same numbers, negated, for an edge that they share: no ray slips through between them.
    const Vec3 a = t.a - from;
    const Vec3 b = t.b - from;
    const Vec3 c = t.c - from;
    const float u = Dot(way, Cross(c, b));
    const float v = Dot(way, Cross(a, c));
    const float w = Dot(way, Cross(b, a));
    // Mixed signs mean that the ray passes outside. A zero, for a ray right through an edge, still
    // counts as a hit, and so do both directions through the triangle.
    if ((u < 0 || v < 0 || w < 0) && (u > 0 || v > 0 || w > 0)) return false;
    const float speed = Dot(way, normal);
    // The ray runs along the plane, or the triangle has no area.
    if (speed == 0) return false;
    const float fraction = Dot(a, normal) / speed;
    if (!(fraction >= 0 && fraction <= max)) return false;
    contact = {fraction, from + way * fraction, Normalize(speed < 0 ? normal : -normal)};
    return true;
  }

  if (DistanceSquared(NearestOnTriangle(t, from), from) < radius * radius) {
    contact = StartInside(from, way);
    return true;
  }
  const Vec3 up = Normalize(Dot(from - t.a, normal) < 0 ? -normal : normal);
  const float speed = -Dot(way, up);
  if (speed > 0) {
    // Uses the moment when the ball touches the plane: from height 3 with radius 0.5 and speed 5,
    // that is 0.5. It counts only if the touched point lies in the triangle.
    const float fraction = (Dot(from - t.a, up) - radius) / speed;
    const Vec3 touch = from + way * fraction - up * radius;
    if (fraction >= 0 && DistanceSquared(NearestOnTriangle(t, touch), touch) < 1e-10f) {
      // No edge can be met earlier, as the edges lie in the same plane.
      if (fraction > max) return false;
      contact = {fraction, touch, up};
      return true;
    }
  }
  bool any = false;
  const Vec3 corners[] = {t.a, t.b, t.c, t.a};
  for (int i = 0; i < 3; ++i) {
    if (CastAtCapsule(corners[i], corners[i + 1], radius, from, way, max, contact)) {
      max = contact.fraction;
      any = true;
    }
  }
  // The capsules are as thick as the ball, so their hit is the ball's center; this moves it onto
  // the edge.
  if (any) contact.position -= contact.normal * radius;
  return any;
}

ShapeContact Nearest(const ColliderShape& solid, Vec3 point) {
  if (solid.kind == ColliderKind::Capsule)
    return NearestOfPoint(NearestOnLine(solid.center, solid.halfSize, point), solid.radius, point);
  if (solid.kind == ColliderKind::Sphere) return NearestOfPoint(solid.center, solid.radius, point);
  ShapeContact contact =
      NearestOfBox(solid.halfSize, solid.radius, Rotate(Inverse(solid.rotation), point - solid.center));
  contact.position = solid.center + Rotate(solid.rotation, contact.position);
  contact.normal = Rotate(solid.rotation, contact.normal);
  return contact;
}

ShapeContact Nearest(const Triangle& triangle, Vec3 point) {
  const Vec3 nearest = NearestOnTriangle(triangle, point);
  const float distance = Distance(point, nearest);
  // A triangle has no inside, so the distance is never negative. For a point on it, the order of
  // the corners decides the normal.
  const Vec3 normal =
      distance > 0 ? (point - nearest) / distance : Normalize(Cross(triangle.b - triangle.a, triangle.c - triangle.a));
  return {distance, nearest, normal};
}

}  // namespace engine
