#pragma once

#include "engine/math/Types.h"

namespace engine {
class CollisionWorld;
}

namespace battle::ProjectilesSystem::Utils {

// Where a bullet is that many seconds after the start.
engine::Vec3 CalculateBallisticTrajectory(engine::Vec3 start, engine::Vec3 velocity, float gravity, float time);
// The same for one that flies straight up to its zeroing distance. It falls the faster the later that is.
engine::Vec3 CalculateBallisticTrajectoryAtZeroing(engine::Vec3 start, engine::Vec3 velocity, float gravity,
                                                   float zeroingDistance, float time);

// Everything that there is, and the sky above it. What leaves it is gone.
engine::Aabb WorldBounds(const engine::CollisionWorld& collisions);

// Turns z that way.
engine::Quat RotationAlong(engine::Vec3 direction);

}  // namespace battle::ProjectilesSystem::Utils
