/*
 * Brings spheres, capsules, boxes and triangles into one form, a core of corners and axes with a
 * skin, so that distances and sweeps needn't know the collider. Moving and converting return
 * changed copies.
 */
#include "engine/physics/ConvexSolid.h"

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {

ConvexSolid::ConvexSolid(const ColliderShape& shape, const Pose& pose) : radius(shape.radius) {
  corners[0] = corners[1] = corners[2] = TransformPoint(pose, shape.center);
  if (shape.kind == ColliderKind::Capsule) {
    core = Core::Line;
    // For a capsule, `halfSize` holds the second end of its line, not an extent, so it is
    // transformed as a point.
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
  // Adds each axis without its signs: an axis (0.6, -0.8, 0) with half 2 adds (1.2, 1.6, 0). Other
  // cores have zero halves and add only the radius.
  for (int i = 0; i < 3; ++i) reach += Max(axes[i], -axes[i]) * half[i];
  return {Min(corners[0], Min(corners[1], corners[2])) - reach, Max(corners[0], Max(corners[1], corners[2])) + reach};
}

}  // namespace engine
