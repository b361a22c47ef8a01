#pragma once

#include <cstdint>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/physics/CollisionWorld.h"

// Collision masks for the ray casts of influence maps.
namespace ai::InfluenceMapCasts {

// Covers can hide a character: the map, its doors and containers. Obstacles also include bodies that only stop walkers.
constexpr uint32_t kCovers = battle::CollisionCategory::kMap | battle::CollisionCategory::kUsable;
constexpr uint32_t kObstacles = kCovers | battle::CollisionCategory::kWalkerBlockers;

inline bool Ray(const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to, uint32_t collidesWith,
                engine::CollisionHit& hit) {
  return collisionWorld.CastRay(from, to, {.collidesWith = collidesWith}, hit);
}

}  // namespace ai::InfluenceMapCasts
