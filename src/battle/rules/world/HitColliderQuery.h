#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionWorld.h"

namespace engine {
class World;
}

namespace battle {

// On a collider that is an entity of its own, such as a hit box: the entity that it belongs to, and that takes hits.
struct HitColliderOwner {
  engine::Entity Value;
};

// The entity's HitColliderOwner, else the entity itself.
engine::Entity OwnerOf(const engine::World& world, engine::Entity entity);

// The collision categories that stop a shot. A cartridge case that flies past the muzzle doesn't.
inline constexpr uint32_t kShotsCollideWith =
    ~(CollisionCategory::kCharacters | CollisionCategory::kFallingItems | CollisionCategory::kUsable |
      CollisionCategory::kWalkerBlockers | CollisionCategory::kCameraBlockers);

// Ray queries that ignore the caster.
namespace HitColliderQuery {

struct HitResult {
  float Fraction = 0;  // 0 at the start of the ray, 1 at its end
  int32_t RigidBodyIndex = 0;
  uint32_t ColliderKey = 0;
  engine::Entity Entity;             // the owner of the hit collider
  engine::Entity HitColliderEntity;  // the hit box; null when the entity itself was hit
  engine::Vec3 Position;
  engine::Vec3 SurfaceNormal;
};

// Whether the ray has hit the caster itself or one of its hit boxes.
bool IsSelfHit(const engine::World& world, engine::Entity caster, const engine::CollisionHit& hit);

// Finds the closest hit. False, with a zeroed result, when there is none.
bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity caster,
           engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter, HitResult& closestHit);
// Finds the closest hit that the collector accepts. The collector has to be unused.
bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
           const engine::CollisionFilter& filter, engine::HitCollector& collector, HitResult& closestHit);
// Replaces the results by all hits, nearest first.
void QueryAll(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Entity caster,
              engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter,
              std::vector<HitResult>& results);

}  // namespace HitColliderQuery
}  // namespace battle
