/*
 * Tests points against the boxes of an area by measuring the offset from the centre along each box
 * axis, so turned boxes need no special case. The plain test is the extended one with zero
 * extension.
 */
#include "ai/navigation/AreaUtils.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Vector.h"

namespace ai {

bool AreaUtils::IsAreaBoxContainsPoint(const AreaBoxElement& box, engine::Vec3 point) {
  const engine::Vec3 way = point - box.Center;
  return std::abs(engine::Dot(way, box.AxisX)) <= box.Extents.x &&
         std::abs(engine::Dot(way, box.AxisY)) <= box.Extents.y &&
         std::abs(engine::Dot(way, box.AxisZ)) <= box.Extents.z;
}

bool AreaUtils::IsAreaContainsPoint(const AreaBoxesList* boxes, const AreaBounds& bounds, engine::Vec3 point,
                                    bool defaultResult) {
  // Spares testing every box when the point is far away; with a single box, its own test is
  // enough.
  if (boxes && boxes->Count() > 1 && !bounds.Aabb.Contains(point)) return false;
  return IsExtendedAreaContainsPoint(boxes, {}, point, defaultResult);
}

bool AreaUtils::IsExtendedAreaContainsPoint(const AreaBoxesList* boxes, engine::Vec3 areaExtends, engine::Vec3 point,
                                            bool defaultResult) {
  if (!boxes || boxes->IsEmpty()) return defaultResult;
  // Takes the box by value, so that the extension doesn't change the stored area.
  return std::ranges::any_of(*boxes, [&](AreaBoxElement box) {
    box.Extents = box.Extents + areaExtends;
    return IsAreaBoxContainsPoint(box, point);
  });
}

}  // namespace ai
