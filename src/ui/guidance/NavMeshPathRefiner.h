#pragma once

#include <vector>

#include "engine/math/Types.h"

namespace engine {
class CollisionWorld;
}

namespace ui {

// Lays a path of the navigation mesh, which knows only its corners, onto the ground near its start.
struct NavMeshPathRefiner {
  const engine::CollisionWorld& CollisionWorld;
  float RefineMaxDistance;  // metres of the path; a stretch that begins within them is refined whole
  float SamplingStep;       // metres

  std::vector<engine::Vec3> Execute(const std::vector<engine::Vec3>& pathPoints) const;

 private:
  void SampleSegment(engine::Vec3 from, engine::Vec3 to, std::vector<engine::Vec3>& refinePoints) const;
};

}  // namespace ui
