#pragma once

#include "engine/math/Types.h"

namespace engine {

class Transform;

// Inverse kinematics: rotates the tip's two parents so that the tip reaches the goal in world space, or gets near it.
// The joint keeps its side, and the tip its rotation. A weight below 1 moves the tip only part of the way.
void ReachWith(Transform& tip, Vec3 goal, float weight);

}  // namespace engine
