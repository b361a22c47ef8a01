#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
struct CollisionHit;
class CollisionWorld;
}  // namespace engine

namespace battle {

// The filter for rays that only ground and walls of the map stop.
constexpr engine::CollisionFilter kMapRay{.belongsTo = CollisionCategory::kQueries,
                                          .collidesWith = CollisionCategory::kMap};

// Queries that CollisionWorld doesn't offer.
namespace CollisionCasts {

// Adds all hits to the list and sorts the list, nearest first. False when the list is empty.
bool RayCastAll(const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
                std::vector<engine::CollisionHit>& allHits, uint32_t belongsTo, uint32_t collidesWith);
// The first hit of a ball that moves between the points; zeroed when there is none.
bool CollisionCastWithRadiusIgnoreCaster(const engine::CollisionWorld& collisionWorld, engine::Entity caster,
                                         float colliderRadius, engine::Vec3 from, engine::Vec3 to,
                                         engine::CollisionHit& closestHit, uint32_t belongsTo, uint32_t collidesWith);
// Whether the place is lower than all ground and walls, so that nothing stops a fall any more. False without a map.
bool IsBelowMap(const engine::CollisionWorld& collisionWorld, engine::Vec3 place);

}  // namespace CollisionCasts
}  // namespace battle
