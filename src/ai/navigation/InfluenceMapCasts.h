#pragma once

#include <cstdint>

#include "battle/rules/world/InteractiveObject.h"
#include "engine/physics/CollisionWorld.h"

// What influence maps ask of the bodies around them.
namespace ai::InfluenceMapCasts {

// The map and the doors and containers on it can hide somebody. Some things only stop walkers.
constexpr uint32_t kCovers = 1 | battle::InteractiveObjectCollidersUtils::kInteractionCategory;
constexpr uint32_t kObstacles = kCovers | 1 << 6;

inline bool Ray(const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to, uint32_t collidesWith,
                engine::CollisionHit& hit) {
  return collisionWorld.CastRay(from, to, {.collidesWith = collidesWith}, hit);
}

}  // namespace ai::InfluenceMapCasts
