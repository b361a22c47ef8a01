#pragma once

#include "engine/entity/DynamicList.h"
#include "engine/math/Types.h"

// Areas are entities with a list of boxes in any rotation.
namespace ai {

struct AreaBoxElement {
  engine::Vec3 Center;
  engine::Vec3 Extents;  // half the size of the box along its own axes
  engine::Vec3 AxisX = engine::Vec3::Right();
  engine::Vec3 AxisY = engine::Vec3::Up();
  engine::Vec3 AxisZ = engine::Vec3::Forward();
};
using AreaBoxesList = engine::DynamicList<AreaBoxElement>;

// The bounds of all boxes of an area.
struct AreaBounds {
  engine::Aabb Aabb;
};

namespace AreaUtils {

bool IsAreaBoxContainsPoint(const AreaBoxElement& box, engine::Vec3 point);
// Returns `defaultResult` for an area without boxes, or when `boxes` is null.
bool IsAreaContainsPoint(const AreaBoxesList* boxes, const AreaBounds& bounds, engine::Vec3 point, bool defaultResult);
// Extends each box along its own axes before the test.
bool IsExtendedAreaContainsPoint(const AreaBoxesList* boxes, engine::Vec3 areaExtends, engine::Vec3 point,
                                 bool defaultResult);

}  // namespace AreaUtils
}  // namespace ai
