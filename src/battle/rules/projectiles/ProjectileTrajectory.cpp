/*
 * Computes bullet positions directly from the flight time, so a moment can be sampled without the
 * ones before it.
 */
#include "battle/rules/projectiles/ProjectileTrajectory.h"

#include <algorithm>

#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"

namespace battle::ProjectilesSystem::Utils {

using engine::Vec3;

Vec3 CalculateBallisticTrajectory(Vec3 start, Vec3 velocity, float gravity, float time) {
  return start + velocity * time - Vec3{0, 0.5f * gravity * time * time, 0};
}

Vec3 CalculateBallisticTrajectoryAtZeroing(Vec3 start, Vec3 velocity, float gravity, float zeroingDistance,
                                           float time) {
  // A bullet at rest would divide by zero. Speed 100 and zeroing 50 give 0.5 seconds, after which
  // gravity counts 1.5 times, starting from the zeroing point.
  const float zeroingTime = velocity == Vec3() ? 0 : zeroingDistance / engine::Length(velocity);
  if (zeroingTime > time) return start + velocity * time;
  return CalculateBallisticTrajectory(start + velocity * zeroingTime, velocity,
                                      gravity * (1 + 2 * zeroingTime * zeroingTime), time - zeroingTime);
}

engine::Aabb WorldBounds(const engine::CollisionWorld& collisions) {
  engine::Aabb bounds = collisions.Bounds();
  // Only the top is raised, so a high shot can still come down.
  bounds.max.y = std::max(bounds.max.y, bounds.Center().y + 10000);
  return bounds;
}

engine::Quat RotationAlong(Vec3 direction) {
  // Up can't be the second axis when it is parallel to the direction.
  const bool isVertical = direction.x == 0 && direction.z == 0;
  return engine::Quat::LookRotation(direction, isVertical ? Vec3::Forward() : Vec3::Up());
}

}  // namespace battle::ProjectilesSystem::Utils
