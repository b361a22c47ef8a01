#include "battle/world/HitColliderQuery.h"

#include <algorithm>

#include "engine/entity/World.h"
#include "engine/physics/CollisionWorld.h"

namespace battle {

using engine::Entity;

Entity OwnerOf(const engine::World& world, Entity entity) {
  const auto* owner = world.Get<HitColliderOwner>(entity);
  return owner ? owner->Value : entity;
}

namespace {

struct ClosestHitCollectorIgnoreCaster final : engine::HitCollector {
  ClosestHitCollectorIgnoreCaster(const engine::World& world, Entity caster) : World(world), Caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override {
    return hit.entity != Caster && OwnerOf(World, hit.entity) != Caster && Accept(hit);
  }

  const engine::World& World;
  const Entity Caster;
};

}  // namespace

bool HitColliderQuery::Query(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity caster,
                             engine::Vec3 from, engine::Vec3 to, const engine::CollisionFilter& filter,
                             HitResult& closestHit) {
  ClosestHitCollectorIgnoreCaster collector(world, caster);
  closestHit = {};
  if (!collisionWorld.CastRay(from, to, filter, collector)) return false;
  closestHit = {OwnerOf(world, collector.closest.entity), collector.closest.position};
  return true;
}

std::vector<HitColliderQuery::HitResult> HitColliderQuery::QueryAll(const engine::World& world,
                                                                    const engine::CollisionWorld& collisionWorld,
                                                                    Entity caster, engine::Vec3 from, engine::Vec3 to,
                                                                    const engine::CollisionFilter& filter) {
  std::vector<engine::CollisionHit> hits;
  collisionWorld.CastRay(from, to, filter, hits);
  std::ranges::stable_sort(hits, {}, &engine::CollisionHit::fraction);
  std::vector<HitResult> results;
  for (const engine::CollisionHit& hit : hits) {
    const Entity owner = OwnerOf(world, hit.entity);
    if (hit.entity != caster && owner != caster) results.push_back({owner, hit.position});
  }
  return results;
}

}  // namespace battle
