#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
struct CollisionHit;
class CollisionWorld;
}  // namespace engine

namespace battle {

// For rays that only ground and walls of the map stop.
constexpr engine::CollisionFilter kMapRay{.belongsTo = 1 << 7, .collidesWith = 1};

// What lies between two points, beyond what CollisionWorld answers itself.
namespace CollisionCasts {

// Adds all hits to the list and sorts the whole of it, nearest first. False when it is empty.
bool RayCastAll(const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
                std::vector<engine::CollisionHit>& allHits, uint32_t belongsTo, uint32_t collidesWith);
// The closest thing that a ball meets on its way; zeroed for none.
bool CollisionCastWithRadiusIgnoreCaster(const engine::CollisionWorld& collisionWorld, engine::Entity caster,
                                         float colliderRadius, engine::Vec3 from, engine::Vec3 to,
                                         engine::CollisionHit& closestHit, uint32_t belongsTo, uint32_t collidesWith);

}  // namespace CollisionCasts
}  // namespace battle
