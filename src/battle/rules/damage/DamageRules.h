#pragma once

#include <span>
#include <string_view>

#include "battle/rules/damage/Health.h"
#include "battle/rules/state/DamageEvent.h"
#include "engine/base/Random.h"

// The rules by which hits damage bodies.
namespace battle::DamageRules {

// --- Before the hit reaches the target

// 1 up to the distance at which damage begins to fall, then less, down to 0.
float CalculateDamageEfficiencyMultiplier(const items::DamageData& damageData, float distance);
// Reduces the damage to body and armor, except for blows. Also sets the event's ImpactPowerReduced.
void ReduceDamageFromDistance(DamageEvent& damageEvent);
float CalculateDamageFromDistance(float initialDamage, float minimumDamage, float efficiencyMultiplier);
// How hard the hit pushes the target.
float CalculateImpactPowerFromDistance(const DamageEvent& damageEvent);
void ReduceDamageFromAttributes(DamageEvent& damageEvent, float radiationResistance);
void ReduceDamageFromImmortality(DamageEvent& damageEvent, std::span<const BodyPart> parts);

// --- On the target

// The hits on one character in one tick.
struct HandleDamageContext {
  std::string_view WorldName;
  float OverallHealth = 0;  // before the first hit
  float DamageAmountPerEvent = 0;
  float DamageAmountPerTick = 0;
  float DamageToSpread = 0;  // damage that no other part has taken yet
  bool DeathTriggered = false;
  bool AlwaysDismember = false;
  bool LogDamageEventEnabled = false;
  int32_t LogAssaulterPlayerId = -1;
  int32_t LogTargetPlayerId = -1;
};

// The hit part takes the damage, and may pass some on to the parts that receive its damage.
void HandleDamageEvent(std::span<BodyPart> parts, HandleDamageContext& context, const DamageEvent& damageEvent);
// For characters without body parts.
void HandleDamageEvent(HealthState& health, HandleDamageContext& context, const DamageEvent& damageEvent);

float CalculateOverallHealthForAllAliveParts(std::span<const BodyPart> parts);

// Stores on the parts that were hit how likely the hit cuts them off if the character dies of it.
void RegisterBodyPartLastHit(std::span<BodyPart> parts, const DamageEvent& damageEvent, bool alwaysDismember);
void DismemberBodyPart(BodyPart& part, engine::Xorshift32& random, bool alwaysDismember);

}  // namespace battle::DamageRules
