#pragma once

#include "engine/math/Types.h"

namespace engine {
class CollisionWorld;
}

namespace battle::ProjectilesSystem::Utils {

// The position of a bullet `time` seconds after its start.
engine::Vec3 CalculateBallisticTrajectory(engine::Vec3 start, engine::Vec3 velocity, float gravity, float time);
// The position of a bullet that flies straight up to its zeroing distance. With a longer distance it then falls faster.
engine::Vec3 CalculateBallisticTrajectoryAtZeroing(engine::Vec3 start, engine::Vec3 velocity, float gravity,
                                                   float zeroingDistance, float time);

// The bounds of all collision shapes, and the sky above them. Projectiles that leave them are removed.
engine::Aabb WorldBounds(const engine::CollisionWorld& collisions);

// The rotation whose z axis has the direction.
engine::Quat RotationAlong(engine::Vec3 direction);

}  // namespace battle::ProjectilesSystem::Utils
