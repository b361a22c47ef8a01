#pragma once

#include "engine/entity/DynamicList.h"
#include "engine/math/Types.h"

// Areas are entities with boxes that lie in any direction.
namespace ai {

struct AreaBoxElement {
  engine::Vec3 Center;
  engine::Vec3 Extents;  // half its size along its own axes
  engine::Vec3 AxisX = engine::Vec3::Right();
  engine::Vec3 AxisY = engine::Vec3::Up();
  engine::Vec3 AxisZ = engine::Vec3::Forward();
};
using AreaBoxesList = engine::DynamicList<AreaBoxElement>;

// Around all of them.
struct AreaBounds {
  engine::Aabb Aabb;
};

namespace AreaUtils {

bool IsAreaBoxContainsPoint(const AreaBoxElement& box, engine::Vec3 point);
// The default is for an area without boxes, or none (null).
bool IsAreaContainsPoint(const AreaBoxesList* boxes, const AreaBounds& bounds, engine::Vec3 point, bool defaultResult);
// Each box grows by the extension along its own axes.
bool IsExtendedAreaContainsPoint(const AreaBoxesList* boxes, engine::Vec3 areaExtends, engine::Vec3 point,
                                 bool defaultResult);

}  // namespace AreaUtils
}  // namespace ai
