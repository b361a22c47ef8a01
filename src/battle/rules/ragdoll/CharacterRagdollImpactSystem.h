#pragma once

#include <vector>

#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "engine/base/Random.h"
#include "engine/physics/CollisionWorld.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Pushes each ragdoll once: by the hits that killed its character, or by a default push when no client saw the death.
// Then cuts off the limbs that the hits have cut off.
class CharacterRagdollImpactSystem final : public net::SystemBaseWithCommandBuffer<engine::EndFixedStepPoint> {
 public:
  ENGINE_TYPE(CharacterRagdollImpactSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ApplyImpulse(engine::Entity character);
  // False when no bone is near the hit.
  bool Push(const PhysicsImpactData& impact, engine::Entity ragdoll);
  void ApplyDismember(engine::Entity character);

  engine::EntityQuery _living, _dead, _dismembered;
  std::vector<engine::CollisionHit> _near;
  engine::Xorshift32 _random;
};

}  // namespace battle
