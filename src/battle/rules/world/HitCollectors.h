#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/physics/CollisionWorld.h"

namespace engine {
class World;
}

// Which hits count, for those who look for the closest one. The caster never does.
namespace battle {

class ClosestHitCollectorIgnoreCaster final : public engine::HitCollector {
 public:
  explicit ClosestHitCollectorIgnoreCaster(engine::Entity caster) : _caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::Entity _caster;
};

// Nor do the caster's hit boxes.
class ClosestHitCollectorIgnoreCasterWithOwnerCheck final : public engine::HitCollector {
 public:
  ClosestHitCollectorIgnoreCasterWithOwnerCheck(const engine::World& world, engine::Entity caster)
      : _world(world), _caster(caster) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::World& _world;
  const engine::Entity _caster;
};

// Passes through what can be seen through, as far as a shot of that power would pierce it.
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

// And through the caster's hit boxes.
class ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks final
    : public ClosestHitCollectorIgnoreCasterAndTransparentSurfaces {
 public:
  using ClosestHitCollectorIgnoreCasterAndTransparentSurfaces::ClosestHitCollectorIgnoreCasterAndTransparentSurfaces;
  bool AddHit(const engine::CollisionHit& hit) override;
};

// Whether the way to a part of the target's body is free: all of others is in the way, of the target's only that part.
class BodyPartHitCollector final : public engine::HitCollector {
 public:
  // -1: to any part, and then walls count, too.
  BodyPartHitCollector(const engine::World& world, engine::Entity caster, engine::Entity target, int32_t bodyPartId)
      : _world(world), _caster(caster), _target(target), _bodyPartId(bodyPartId) {}
  bool AddHit(const engine::CollisionHit& hit) override;

 private:
  const engine::World& _world;
  const engine::Entity _caster, _target;
  const int32_t _bodyPartId;
};

}  // namespace battle
