#pragma once

#include "engine/math/Types.h"

namespace engine {

class Transform;

// Turns the two objects above the tip so that it comes to a point in the world, or as near as they reach; the joint
// between them keeps its side. With a weight below 1 only that part of the way. The tip keeps its rotation.
void ReachWith(Transform& tip, Vec3 goal, float weight);

}  // namespace engine
