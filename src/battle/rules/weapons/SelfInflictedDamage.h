#pragma once

#include <cstdint>
#include <vector>

#include "items/model/DamageData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace items {
class SelfInflictDamageComponent;
}

namespace battle {

// On a tool or weapon that hurts its user.
struct SelfInflictDamage {
  static constexpr size_t kMaxBodyParts = 15;

  items::DamageData DamageData;
  items::DamageEffectData DamageEffectData;
  int32_t HitEffectDataId = 0;
  std::vector<int32_t> BodyPartIds;
};

namespace SelfInflictDamageComponentExtensions {

// Leaves out body parts beyond kMaxBodyParts.
SelfInflictDamage CreateEntityComponent(const items::SelfInflictDamageComponent& component);

}  // namespace SelfInflictDamageComponentExtensions

// For servers: hits the user in the tick in which he fires.
class HandleSelfInflictedDamageFromItemUsageSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(HandleSelfInflictedDamageFromItemUsageSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _items;
};

}  // namespace battle
