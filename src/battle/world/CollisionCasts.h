#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
struct CollisionHit;
class CollisionWorld;
}  // namespace engine

// What lies between two points, beyond what CollisionWorld answers itself.
namespace battle::CollisionCasts {

// Adds all hits to the list and sorts the whole of it, nearest first. False when it is empty.
bool RayCastAll(const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
                std::vector<engine::CollisionHit>& allHits, uint32_t belongsTo, uint32_t collidesWith);
// The closest thing that a ball meets on its way; zeroed for none.
bool CollisionCastWithRadiusIgnoreCaster(const engine::CollisionWorld& collisionWorld, engine::Entity caster,
                                         float colliderRadius, engine::Vec3 from, engine::Vec3 to,
                                         engine::CollisionHit& closestHit, uint32_t belongsTo, uint32_t collidesWith);

}  // namespace battle::CollisionCasts
