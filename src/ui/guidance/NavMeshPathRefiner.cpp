/*
 * Adds ground points between the corners of a path, so that its first part follows slopes and
 * steps.
 */
#include "ui/guidance/NavMeshPathRefiner.h"

#include "engine/base/Numeric.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"

namespace ui {

using engine::Vec3;

std::vector<Vec3> NavMeshPathRefiner::Execute(const std::vector<Vec3>& pathPoints) const {
  std::vector<Vec3> refinePoints;
  float length = 0;
  for (size_t i = 0; i < pathPoints.size(); ++i) {
    refinePoints.push_back(pathPoints[i]);
    // With a limit of 12 and stretches of 10 metres, those beginning at 0 and 10 are sampled, but
    // not the one at 20.
    if (i + 1 == pathPoints.size() || length > RefineMaxDistance) continue;
    SampleSegment(pathPoints[i], pathPoints[i + 1], refinePoints);
    length += engine::Distance(pathPoints[i], pathPoints[i + 1]);
  }
  return refinePoints;
}

void NavMeshPathRefiner::SampleSegment(Vec3 from, Vec3 to, std::vector<Vec3>& refinePoints) const {
  // A stretch of 3.5 metres with a step of 1 gives samples at 1 and 2 metres; the corners
  // themselves come from Execute.
  const int32_t count = engine::TruncToInt32(engine::Distance(from, to) / SamplingStep);
  const Vec3 direction = engine::NormalizeOrZero(to - from);
  float height = from.y;
  for (int32_t i = 1; i < count; ++i) {
    const float way = SamplingStep * static_cast<float>(i);
    const Vec3 sample{from.x + direction.x * way, height, from.z + direction.z * way};
    engine::CollisionHit ground;
    const bool isHit = CollisionWorld.CastRay(sample + Vec3{0, 1, 0}, sample - Vec3{0, 1, 0}, kGroundRay, ground);
    if (!isHit || ground.fraction == 0) continue;  // at 0, the ray begins in a shut door
    refinePoints.push_back(ground.position);
    // The next ray starts from this height, so a long slope stays within its reach of 1 metre up
    // and down.
    height = ground.position.y;
  }
}

}  // namespace ui
