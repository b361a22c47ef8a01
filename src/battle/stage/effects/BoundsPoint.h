#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

// Finds a point of an entity's bounding box in world space, for markers on the entity.
namespace battle {

enum class BoundsPointType : int32_t {
  TopFaceCenter = 0,  // of the face that points up most, however the entity is turned
  Center = 1
};
void Describe(engine::TypeBuilder<BoundsPointType>& t);

namespace BoundsUtils {

engine::Vec3 GetBoundsPoint(const engine::Mat4& localToWorld, const engine::Aabb& aabb, BoundsPointType type);
engine::Vec3 GetCenterPointOnUpFace(const engine::Mat4& localToWorld, const engine::Aabb& aabb);
engine::Vec3 GetLocalCenterPointOnUpFace(const engine::Mat4& localToWorld, const engine::Aabb& aabb);

}  // namespace BoundsUtils
}  // namespace battle
