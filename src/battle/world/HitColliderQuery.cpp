/*
 * Decides which hits of a ray count, and turns them into results that name the owner of the
 * collider. The collectors drop hits on the caster first; those that look for the closest hit then
 * apply their own test and pass the rest to Accept. Query reads the collector's closest hit after
 * the cast, while QueryAll gathers its hits in a list and sorts it.
 */
#include "battle/world/HitColliderQuery.h"

#include <algorithm>
#include <tuple>

#include "battle/damage/BodyPartLink.h"
#include "battle/world/SurfaceMaterial.h"
#include "engine/entity/World.h"

namespace battle {

using engine::CollisionHit;
using engine::Entity;

// Goes up one step only: the owner of an owner isn't looked for.
Entity OwnerOf(const engine::World& world, Entity entity) {
  const auto* owner = world.Get<HitColliderOwner>(entity);
  return owner ? owner->Value : entity;
}

bool ClosestHitCollectorIgnoreCaster::IsSelfHit(const CollisionHit& hit) const {
  // The first test matters when the caster itself has an owner, since OwnerOf then returns that
  // one.
  return hit.entity == _caster || OwnerOf(_world, hit.entity) == _caster;
}

bool ClosestHitCollectorIgnoreCaster::AddHit(const CollisionHit& hit) {
  return !IsSelfHit(hit) && Accept(hit);
}

bool ClosestHitCollectorIgnoreCasterAndTransparentSurfaces::AddHit(const CollisionHit& hit) {
  if (IsSelfHit(hit)) return false;
  const auto* surface = _world.Get<SurfaceMaterial>(hit.entity);
  // A resistance below 1 stops the ray whatever the power. At resistance 3, a power of 3 passes
  // and 2.5 doesn't.
  const bool isPierceable = surface && surface->IsTransparent && surface->PiercingResistance >= 1 &&
                            _piercingPower >= static_cast<float>(surface->PiercingResistance);
  return !isPierceable && Accept(hit);
}

bool BodyPartHitCollector::AddHit(const CollisionHit& hit) {
  if (IsSelfHit(hit)) return false;
  const auto* owner = _world.Get<HitColliderOwner>(hit.entity);
  // What has no owner, such as a wall, doesn't count as others'. A ray meant for part 3 thus
  // passes walls and the target's part 2, but stops at part 3 or at any part of another body.
  const bool isOfOthers = owner && owner->Value != _target;
  const auto* part = _world.Get<BodyPartLink>(hit.entity);
  return (isOfOthers || _bodyPartId == -1 || (part && part->Id == _bodyPartId)) && Accept(hit);
}

namespace HitColliderQuery {

static HitResult ResultOf(const engine::World& world, const CollisionHit& hit) {
  const Entity owner = OwnerOf(world, hit.entity);
  return {.Fraction = hit.fraction,
          .RigidBodyIndex = hit.body,
          .ColliderKey = hit.colliderKey,
          .Entity = owner,
          .HitColliderEntity = world.Has<HitColliderOwner>(hit.entity) ? hit.entity : Entity(),
          .Position = hit.position,
          .SurfaceNormal = hit.normal};
}

bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity caster, engine::Vec3 from,
           engine::Vec3 to, const engine::CollisionFilter& filter, HitResult& closestHit) {
  ClosestHitCollectorIgnoreCaster collector(world, caster);
  return Query(world, collisionWorld, from, to, filter, collector, closestHit);
}

bool Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, engine::Vec3 from, engine::Vec3 to,
           const engine::CollisionFilter& filter, engine::HitCollector& collector, HitResult& closestHit) {
  const bool isHit = collisionWorld.CastRay(from, to, filter, collector);
  // Written on a miss, too, so nothing remains from an earlier query.
  closestHit = isHit ? ResultOf(world, collector.closest) : HitResult();
  return isHit;
}

void QueryAll(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity caster,
              engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter,
              std::vector<HitResult>& results) {
  struct Every final : ClosestHitCollectorIgnoreCaster {
    Every(const engine::World& world, Entity caster, std::vector<HitResult>& results)
        : ClosestHitCollectorIgnoreCaster(world, caster), Results(results) {}
    // Takes hits near and far as they come; the order is made after the cast.
    bool AddHit(const CollisionHit& hit) override {
      if (IsSelfHit(hit)) return false;
      Results.push_back(ResultOf(_world, hit));
      return true;
    }
    std::vector<HitResult>& Results;
  };
  results.clear();
  Every collector(world, caster, results);
  collisionWorld.CastRay(from, to, filter, collector);
  // Hits at the same fraction are ordered by body and collider key, so ties don't depend on the
  // order in which the cast reported them.
  std::ranges::sort(results, {},
                    [](const HitResult& hit) { return std::tuple(hit.Fraction, hit.RigidBodyIndex, hit.ColliderKey); });
}

}  // namespace HitColliderQuery
}  // namespace battle
