#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionWorld.h"

namespace engine {
class World;
}

namespace battle {

// On a collider that is an entity of its own: what it is a part of. Whoever hits it has hit that.
struct HitColliderOwner {
  engine::Entity Value;
};

// The entity, or what it is a part of.
engine::Entity OwnerOf(const engine::World& world, engine::Entity entity);

// What stops a shot.
inline constexpr uint32_t kShotsCollideWith = 0xFFFFFD95;

// Rays that pass through whoever casts them.
namespace HitColliderQuery {

struct HitResult {
  float Fraction = 0;  // of the way
  int32_t RigidBodyIndex = 0;
  uint32_t ColliderKey = 0;
  engine::Entity Entity;             // the owner of what was hit
  engine::Entity HitColliderEntity;  // the part of it that was hit; null for what has no owner
  engine::Vec3 Position;
  engine::Vec3 SurfaceNormal;
};

// Whether the caster itself or one of its parts was hit.
bool IsSelfHit(const engine::World& world, engine::Entity caster, const engine::CollisionHit& hit);

// The closest hit. False, and a zeroed result, for none.
bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity caster,
           engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter, HitResult& closestHit);
// That of a fresh collector.
bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
           const engine::CollisionFilter& filter, engine::HitCollector& collector, HitResult& closestHit);
// Replaces the results by all hits, nearest first.
void QueryAll(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity caster,
              engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter,
              std::vector<HitResult>& results);

}  // namespace HitColliderQuery
}  // namespace battle
