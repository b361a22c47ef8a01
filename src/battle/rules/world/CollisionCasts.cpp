/*
 * Builds on CollisionWorld's ray, sphere and overlap queries to answer three questions: what a ray
 * passes through, what a moving ball meets first apart from its caster, and whether a place lies
 * under the whole map.
 */
#include "battle/rules/world/CollisionCasts.h"

#include <algorithm>

#include "battle/rules/world/HitCollectors.h"
#include "engine/math/Vector.h"

namespace battle::CollisionCasts {

using engine::CollisionHit;
using engine::Vec3;

bool RayCastAll(const engine::CollisionWorld& collisionWorld, Vec3 from, Vec3 to, std::vector<CollisionHit>& allHits,
                uint32_t belongsTo, uint32_t collidesWith) {
  collisionWorld.CastRay(from, to, {.belongsTo = belongsTo, .collidesWith = collidesWith}, allHits);
  // Squared distances give the same order as real ones without a square root. Hits that were in
  // the list before the call are sorted along, by their distance from this start.
  std::ranges::stable_sort(allHits, {},
                           [from](const CollisionHit& hit) { return engine::DistanceSquared(from, hit.position); });
  return !allHits.empty();
}

bool CollisionCastWithRadiusIgnoreCaster(const engine::CollisionWorld& collisionWorld, engine::Entity caster,
                                         float colliderRadius, Vec3 from, Vec3 to, CollisionHit& closestHit,
                                         uint32_t belongsTo, uint32_t collidesWith) {
  ClosestHitCollectorIgnoreCaster collector(caster);
  const bool isHit = collisionWorld.CastSphere(colliderRadius, from, to,
                                               {.belongsTo = belongsTo, .collidesWith = collidesWith}, collector);
  // Copied even without a hit, so the caller's old value never survives.
  closestHit = collector.closest;
  return isHit;
}

bool IsBelowMap(const engine::CollisionWorld& collisionWorld, Vec3 place) {
  const engine::Aabb bounds = collisionWorld.Bounds();
  CollisionHit ground;  // nearly always there, and found much faster than all bodies of the map
  if (collisionWorld.CastRay(place, {place.x, bounds.min.y, place.z}, kMapRay, ground)) return false;
  std::vector<int> map;
  collisionWorld.Overlap(bounds, kMapRay, engine::BodyChoice::All, map);
  // A missed ray alone proves little, as the place may be beside the map. With bodies whose lowest
  // points are -8 and 0, a place at -5 isn't below the map, but one at -9 is. The check for an
  // empty list is needed because all_of is true for no bodies.
  return !map.empty() &&
         std::ranges::all_of(map, [&](int body) { return place.y < collisionWorld.Body(body).bounds.min.y; });
}

}  // namespace battle::CollisionCasts
