#pragma once

#include <span>

#include "battle/damage/DamageEvent.h"
#include "battle/damage/Health.h"

// What hits do to bodies.
namespace battle::DamageRules {

// One character in one tick, over all its hits.
struct HandleDamageContext {
  float OverallHealth = 0;  // before the first one
  float DamageAmountPerTick = 0;
  float DamageToSpread = 0;  // what the other parts haven't taken yet
  bool DeathTriggered = false;
};

// From 1 to where damage begins to fall with the distance, down to 0.
float CalculateDamageEfficiencyMultiplier(const items::DamageData& damageData, float distance);
// Distance, resistance and immortality, in this order.
void ReduceDamage(DamageEvent& damageEvent, std::span<const BodyPart> parts, float radiationResistance);

// The hit part takes it, and may pass some on to those that receive it.
void HandleDamageEvent(std::span<BodyPart> parts, HandleDamageContext& context, const DamageEvent& damageEvent);
// For bodies of one piece.
void HandleDamageEvent(HealthState& health, HandleDamageContext& context, const DamageEvent& damageEvent);

float CalculateOverallHealthForAllAliveParts(std::span<const BodyPart> parts);

}  // namespace battle::DamageRules
