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

// --- Which hits count, for those who look for the closest one. The caster and its parts never do.

class ClosestHitCollectorIgnoreCaster : public engine::HitCollector {
 public:
  ClosestHitCollectorIgnoreCaster(const engine::World& world, engine::Entity caster) : _world(world), _caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 protected:
  bool IsSelfHit(const engine::CollisionHit& hit) const;

  const engine::World& _world;
  const engine::Entity _caster;
};

// Passes through what can be seen through, as far as a shot of that power would pierce it.
class ClosestHitCollectorIgnoreCasterAndTransparentSurfaces final : public ClosestHitCollectorIgnoreCaster {
 public:
  ClosestHitCollectorIgnoreCasterAndTransparentSurfaces(const engine::World& world, engine::Entity caster,
                                                        float piercingPower)
      : ClosestHitCollectorIgnoreCaster(world, caster), _piercingPower(piercingPower) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const float _piercingPower;
};

// Whether the way to a part of the target's body is free: all of others is in the way, of the target's only that part.
class BodyPartHitCollector final : public ClosestHitCollectorIgnoreCaster {
 public:
  // -1: to any part, and then walls count, too.
  BodyPartHitCollector(const engine::World& world, engine::Entity caster, engine::Entity target, int32_t bodyPartId)
      : ClosestHitCollectorIgnoreCaster(world, caster), _target(target), _bodyPartId(bodyPartId) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::Entity _target;
  const int32_t _bodyPartId;
};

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
