#include "engine/physics/ConvexPair.h"

#include <algorithm>

#include "engine/math/Vector.h"
#include "engine/physics/CorePair.h"

namespace engine {
namespace {

bool IsLine(const ConvexSolid& solid) {
  return solid.core == ConvexSolid::Core::Point || solid.core == ConvexSolid::Core::Line;
}

CorePair NearestCores(const ConvexSolid& solid, const ConvexSolid& asker) {
  if (IsLine(asker)) return NearestToLine(solid, asker);
  if (!IsLine(solid)) return NearestOfFlatSided(solid, asker);
  const CorePair turned = NearestToLine(asker, solid);
  return {turned.distance, turned.onSolid + turned.normal * turned.distance, -turned.normal};
}

}  // namespace

ShapeContact Nearest(const ConvexSolid& solid, const ConvexSolid& asker) {
  const CorePair cores = NearestCores(solid, asker);
  return {cores.distance - solid.radius - asker.radius, cores.onSolid + cores.normal * solid.radius, cores.normal};
}

bool CastConvex(const ConvexSolid& solid, const ConvexSolid& asker, Vec3 way, float gap, float slack, float max,
                ShapeContact& contact) {
  // Moves the asker up to the plane that parts the two solids between their closest points, again and again: it can't
  // meet the solid earlier. An asker that doesn't approach the plane never meets the solid.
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
    if (!(approach > 0)) return false;
    if (left > 0) fraction += left / approach;
    if (fraction > max) return false;
    if (left <= kClose) break;
  }
  contact.fraction = std::max(fraction - slack / approach, 0.0f);
  return true;
}

}  // namespace engine
