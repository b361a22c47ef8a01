/*
 * Computes where a projectile is at a given time from closed formulas over start, velocity and
 * gravity; no state is kept, so times can be asked for in any order.
 */
#include "battle/projectiles/ProjectileTrajectory.h"

#include "engine/math/Vector.h"

namespace battle::ProjectilesSystem::Utils {

using engine::Vec3;

Vec3 CalculateBallisticTrajectory(Vec3 start, Vec3 velocity, float gravity, float time) {
  return start + velocity * time - Vec3{0, 0.5f * gravity * time * time, 0};
}

Vec3 CalculateBallisticTrajectoryAtZeroing(Vec3 start, Vec3 velocity, float gravity, float zeroingDistance,
                                           float time) {
  // The flight is straight up to the zeroing distance: 50 at speed 100 takes 0.5, after which
  // gravity counts 1.5 times. Without the test, a zero velocity would divide by zero.
  const float zeroingTime = velocity == Vec3() ? 0 : zeroingDistance / engine::Length(velocity);
  if (zeroingTime > time) return start + velocity * time;
  return CalculateBallisticTrajectory(start + velocity * zeroingTime, velocity,
                                      gravity * (1 + 2 * zeroingTime * zeroingTime), time - zeroingTime);
}

}  // namespace battle::ProjectilesSystem::Utils
