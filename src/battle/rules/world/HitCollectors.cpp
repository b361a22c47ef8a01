/*
 * Each AddHit here returns false for hits that its query should pass through and hands the others
 * to Accept, so that a farther hit can still become the closest one. The variants with an owner
 * check use IsSelfHit, which also covers the caster's hit boxes.
 */
#include "battle/rules/world/HitCollectors.h"

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/World.h"

namespace battle {

using engine::CollisionHit;
using HitColliderQuery::IsSelfHit;

bool ClosestHitCollectorIgnoreCaster::AddHit(const CollisionHit& hit) {
  return hit.entity != _caster && Accept(hit);
}

bool ClosestHitCollectorIgnoreCasterWithOwnerCheck::AddHit(const CollisionHit& hit) {
  return !IsSelfHit(_world, _caster, hit) && Accept(hit);
}

bool ClosestHitCollectorIgnoreCasterAndTransparentSurfaces::AddHit(const CollisionHit& hit) {
  if (hit.entity == _caster) return false;
  const auto* surface = _world.Get<SurfaceMaterial>(hit.entity);
  // A resistance below 1 stops the ray at any power. With a resistance of 2, a power of 2 passes
  // and 1.5 doesn't.
  const bool isPierceable = surface && surface->IsTransparent && surface->PiercingResistance >= 1 &&
                            _piercingPower >= static_cast<float>(surface->PiercingResistance);
  return !isPierceable && Accept(hit);
}

bool ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks::AddHit(const CollisionHit& hit) {
  return !IsSelfHit(_world, _caster, hit) && ClosestHitCollectorIgnoreCasterAndTransparentSurfaces::AddHit(hit);
}

bool BodyPartHitCollector::AddHit(const CollisionHit& hit) {
  if (IsSelfHit(_world, _caster, hit)) return false;
  const auto* owner = _world.Get<HitColliderOwner>(hit.entity);
  const bool isOfOthers = owner && owner->Value != _target;
  const auto* part = _world.Get<BodyPartLink>(hit.entity);
  // A hit box of another character counts whatever its part is. With a part id, a hit that has
  // neither an owner nor a BodyPartLink is passed through.
  return (isOfOthers || _bodyPartId == -1 || (part && part->Id == _bodyPartId)) && Accept(hit);
}

}  // namespace battle
