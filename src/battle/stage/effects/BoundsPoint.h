#pragma once

#include <cstdint>

#include "engine/math/Types.h"

// Points of boxes that entities have in their own space, for marks on things: they are given in the world.
namespace battle {

enum class BoundsPointType : int32_t {
  TopFaceCenter = 0,  // of the face that points up most, however the thing lies
  Center = 1
};

namespace BoundsUtils {

engine::Vec3 GetBoundsPoint(const engine::Mat4& localToWorld, const engine::Aabb& aabb, BoundsPointType type);
engine::Vec3 GetCenterPointOnUpFace(const engine::Mat4& localToWorld, const engine::Aabb& aabb);
engine::Vec3 GetLocalCenterPointOnUpFace(const engine::Mat4& localToWorld, const engine::Aabb& aabb);

}  // namespace BoundsUtils
}  // namespace battle
