#pragma once

#include <cstdint>

#include "engine/entity/DynamicList.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace battle {

// A push that a character got from a hit. Moves the dead body if the character dies of the hit.
struct PhysicsImpactData {
  uint64_t ProjectileId = 0;
  int32_t BodyPartId = 0;
  engine::Vec3 ImpactImpulse;
  engine::Vec3 HitPosition;
  uint32_t Tick = 0;  // in which the character was pushed; hits that clients report are older
};
// On every character. One entry for each projectile, body part and tick.
using PhysicsImpacts = engine::DynamicList<PhysicsImpactData>;

// Records the pushes of this tick's hits.
class DamageImpactUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(DamageImpactUpdateSystem)
  static void Place(engine::SystemPlace& p);

  // Keeps the stronger one of two pushes by the same hit. Does nothing for a target that can't be pushed.
  static void AddOrUpdatePhysicsImpactData(engine::World& world, engine::Entity target,
                                           const PhysicsImpactData& impact);
  static void AddOrUpdatePhysicsImpactData(PhysicsImpacts& impacts, const PhysicsImpactData& impact);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _hits;
};

}  // namespace battle
