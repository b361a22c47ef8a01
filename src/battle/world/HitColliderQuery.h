#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

namespace battle {

// On a collider that is an entity of its own: what it is a part of. Whoever hits it has hit that.
struct HitColliderOwner {
  engine::Entity Value;
};

// The entity, or what it is a part of.
engine::Entity OwnerOf(const engine::World& world, engine::Entity entity);

// Rays that pass through whoever casts them.
namespace HitColliderQuery {

struct HitResult {
  engine::Entity Entity;  // the owner of what was hit
  engine::Vec3 Position;
};

// The closest hit. False, and a zeroed result, for none.
bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity caster,
           engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter, HitResult& closestHit);
// All hits, nearest first.
std::vector<HitResult> QueryAll(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                engine::Entity caster, engine::Vec3 from, engine::Vec3 to,
                                const engine::CollisionFilter& filter);

}  // namespace HitColliderQuery
}  // namespace battle
