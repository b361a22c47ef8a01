#pragma once

#include <vector>

#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "engine/base/Random.h"
#include "engine/physics/CollisionWorld.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Pushes ragdolls once: by the hits of which their characters died, or anyhow when nobody has seen them die. Limbs that
// are to be cut off come off after that.
class CharacterRagdollImpactSystem final : public net::SystemBaseWithCommandBuffer<engine::EndFixedStepPoint> {
 public:
  ENGINE_TYPE(CharacterRagdollImpactSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ApplyImpulse(engine::Entity character);
  // False while there is no ragdoll near the hit.
  bool Push(const PhysicsImpactData& impact, engine::Entity ragdoll);
  void ApplyDismember(engine::Entity character);

  engine::EntityQuery _living, _dead, _dismembered;
  std::vector<engine::CollisionHit> _near;
  engine::Xorshift32 _random;
};

}  // namespace battle
