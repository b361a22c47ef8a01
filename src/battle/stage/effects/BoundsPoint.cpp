/*
 * Computes a marker's position from an entity's matrix and its local bounding box. For the top
 * face it picks the face in local space and then transforms that point to the world; otherwise it
 * shifts the box's centre by the entity's position.
 */
#include "battle/stage/effects/BoundsPoint.h"

#include <algorithm>
#include <utility>

#include "engine/math/Matrix.h"
#include "engine/math/Rotation.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Aabb;
using engine::Mat4;
using engine::Vec3;

void Describe(engine::TypeBuilder<BoundsPointType>& t) {
  t.Value("TopFaceCenter", BoundsPointType::TopFaceCenter).Value("Center", BoundsPointType::Center);
}

Vec3 BoundsUtils::GetBoundsPoint(const Mat4& localToWorld, const Aabb& aabb, BoundsPointType type) {
  if (type == BoundsPointType::TopFaceCenter) return GetCenterPointOnUpFace(localToWorld, aabb);
  // Column 3 holds the translation, so scale is left out too: position (5, 0, 0) and centre (0, 1,
  // 0) give (5, 1, 0).
  return localToWorld.columns[3].Xyz() + aabb.Center();  // not rotated: the marker doesn't turn with the object
}

Vec3 BoundsUtils::GetCenterPointOnUpFace(const Mat4& localToWorld, const Aabb& aabb) {
  return engine::TransformPoint(localToWorld, GetLocalCenterPointOnUpFace(localToWorld, aabb));
}

Vec3 BoundsUtils::GetLocalCenterPointOnUpFace(const Mat4& localToWorld, const Aabb& aabb) {
  const engine::Quat rotation = engine::Quat::FromMatrix(localToWorld);
  // The world y of a local axis tells how far it points up: 1 is straight up, 0 level, -1 straight
  // down.
  const float up = UpOf(rotation).y, forward = ForwardOf(rotation).y, right = RightOf(rotation).y;
  const Vec3 center = aabb.Center();
  // If the entity is tipped until its forward axis points straight up, forward is 1 while up and
  // right are 0, so the max.z face wins.
  const std::pair<float, Vec3> faces[] = {
      // how much each face points up; of equal ones the first is taken
      {up, {center.x, aabb.max.y, center.z}},      {-up, {center.x, aabb.min.y, center.z}},
      {forward, {center.x, center.y, aabb.max.z}}, {-forward, {center.x, center.y, aabb.min.z}},
      {right, {aabb.max.x, center.y, center.z}},   {-right, {aabb.min.x, center.y, center.z}}};
  return std::ranges::max_element(faces, {}, &std::pair<float, Vec3>::first)->second;
}

}  // namespace battle
