#pragma once

#include <vector>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class CollisionWorld;
}

namespace ui {

// For rays that look for the ground.
inline constexpr engine::CollisionFilter kGroundRay{
    .belongsTo = engine::kAllCategories,
    .collidesWith = battle::CollisionCategory::kMap | battle::CollisionCategory::kWalkerBlockers};

// Fits the start of a navigation path, which only has corners, to the height of the ground.
struct NavMeshPathRefiner {
  const engine::CollisionWorld& CollisionWorld;
  float RefineMaxDistance;  // metres along the path; a stretch that begins within this distance is refined whole
  float SamplingStep;       // metres

  std::vector<engine::Vec3> Execute(const std::vector<engine::Vec3>& pathPoints) const;

 private:
  void SampleSegment(engine::Vec3 from, engine::Vec3 to, std::vector<engine::Vec3>& refinePoints) const;
};

}  // namespace ui
