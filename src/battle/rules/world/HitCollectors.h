#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/physics/CollisionWorld.h"

namespace engine {
class World;
}

// Collectors that find the closest hit of a query, and ignore some hits. All of them ignore the caster.
namespace battle {

class ClosestHitCollectorIgnoreCaster final : public engine::HitCollector {
 public:
  explicit ClosestHitCollectorIgnoreCaster(engine::Entity caster) : _caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::Entity _caster;
};

// Ignores the caster and its hit boxes.
class ClosestHitCollectorIgnoreCasterWithOwnerCheck final : public engine::HitCollector {
 public:
  ClosestHitCollectorIgnoreCasterWithOwnerCheck(const engine::World& world, engine::Entity caster)
      : _world(world), _caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::World& _world;
  const engine::Entity _caster;
};

// Ignores the caster, and transparent surfaces as far as a shot of that power would pierce them.
class ClosestHitCollectorIgnoreCasterAndTransparentSurfaces : public engine::HitCollector {
 public:
  ClosestHitCollectorIgnoreCasterAndTransparentSurfaces(const engine::World& world, engine::Entity caster,
                                                        float piercingPower)
      : _world(world), _caster(caster), _piercingPower(piercingPower) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 protected:
  const engine::World& _world;
  const engine::Entity _caster;

 private:
  const float _piercingPower;
};

// Ignores the caster, its hit boxes, and transparent surfaces that a shot would pierce.
class ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks final
    : public ClosestHitCollectorIgnoreCasterAndTransparentSurfaces {
 public:
  using ClosestHitCollectorIgnoreCasterAndTransparentSurfaces::ClosestHitCollectorIgnoreCasterAndTransparentSurfaces;
  bool AddHit(const engine::CollisionHit& hit) override;
};

// Finds the first hit on the way to a part of the target's body: that part, or another character. Ignores the caster.
class BodyPartHitCollector final : public engine::HitCollector {
 public:
  // With -1, all parts of the target count, and so do walls.
  BodyPartHitCollector(const engine::World& world, engine::Entity caster, engine::Entity target, int32_t bodyPartId)
      : _world(world), _caster(caster), _target(target), _bodyPartId(bodyPartId) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::World& _world;
  const engine::Entity _caster, _target;
  const int32_t _bodyPartId;
};

}  // namespace battle
