/*
 * Casts rays through a CollisionWorld and reports what they hit in terms of the entity that takes
 * the hit. The collector filters hits during the cast; ResultOf then replaces a hit box by its
 * owner and keeps the box itself in HitColliderEntity. Query gives one hit and QueryAll a sorted
 * list.
 */
#include "battle/rules/world/HitColliderQuery.h"

#include <algorithm>
#include <tuple>

#include "battle/rules/world/HitCollectors.h"
#include "engine/entity/World.h"

namespace battle {

using engine::CollisionHit;
using engine::Entity;

// Follows one link only: if the owner had a HitColliderOwner too, it wouldn't be looked up.
Entity OwnerOf(const engine::World& world, Entity entity) {
  const auto* owner = world.Get<HitColliderOwner>(entity);
  return owner ? owner->Value : entity;
}

namespace HitColliderQuery {

static HitResult ResultOf(const engine::World& world, const CollisionHit& hit) {
  const auto* owner = world.Get<HitColliderOwner>(hit.entity);
  return {.Fraction = hit.fraction,
          .RigidBodyIndex = hit.body,
          .ColliderKey = hit.colliderKey,
          .Entity = owner ? owner->Value : hit.entity,
          .HitColliderEntity = owner ? hit.entity : Entity(),
          .Position = hit.position,
          .SurfaceNormal = hit.normal};
}

bool IsSelfHit(const engine::World& world, Entity caster, const CollisionHit& hit) {
  // The first test matters when the caster has an owner itself: OwnerOf then gives that owner and
  // not the caster.
  return hit.entity == caster || OwnerOf(world, hit.entity) == caster;
}

bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity caster, engine::Vec3 from,
           engine::Vec3 to, const engine::CollisionFilter& filter, HitResult& closestHit) {
  ClosestHitCollectorIgnoreCasterWithOwnerCheck collector(world, caster);
  return Query(world, collisionWorld, from, to, filter, collector, closestHit);
}

bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
           const engine::CollisionFilter& filter, engine::HitCollector& collector, HitResult& closestHit) {
  const bool isHit = collisionWorld.CastRay(from, to, filter, collector);
  // The collector's closest hit is read only after a hit. On a miss the caller's old result is
  // overwritten too.
  closestHit = isHit ? ResultOf(world, collector.closest) : HitResult();
  return isHit;
}

void QueryAll(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity caster,
              engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter,
              std::vector<HitResult>& results) {
  struct Every final : engine::HitCollector {
    Every(const engine::World& world, Entity caster, std::vector<HitResult>& results)
        : World(world), Caster(caster), Results(results) {}
    bool AddHit(const CollisionHit& hit) override {
      // Stores hits itself instead of calling Accept, because the list needs more than the closest
      // one.
      if (IsSelfHit(World, Caster, hit)) return false;
      Results.push_back(ResultOf(World, hit));
      return true;
    }
    const engine::World& World;
    const Entity Caster;
    std::vector<HitResult>& Results;
  };
  results.clear();
  Every collector(world, caster, results);
  collisionWorld.CastRay(from, to, filter, collector);
  // Equal fractions are ordered by body, then by collider key, so ties don't depend on the order
  // in which the cast reports them: 0.5 on body 3 comes before 0.5 on body 7.
  std::ranges::sort(results, {},
                    [](const HitResult& hit) { return std::tuple(hit.Fraction, hit.RigidBodyIndex, hit.ColliderKey); });
}

}  // namespace HitColliderQuery
}  // namespace battle
