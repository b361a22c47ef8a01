#pragma once

#include <span>
#include <string_view>

#include "battle/rules/damage/DamageEvent.h"
#include "battle/rules/damage/Health.h"
#include "engine/base/Random.h"

// What hits do to bodies.
namespace battle::DamageRules {

// --- On the way to the target

// From 1 to where damage begins to fall with the distance, down to 0.
float CalculateDamageEfficiencyMultiplier(const items::DamageData& damageData, float distance);
// Damage and what armor takes, unless it was a blow. Also gives the event its ImpactPowerReduced.
void ReduceDamageFromDistance(DamageEvent& damageEvent);
float CalculateDamageFromDistance(float initialDamage, float minimumDamage, float efficiencyMultiplier);
// How hard it strikes.
float CalculateImpactPowerFromDistance(const DamageEvent& damageEvent);
void ReduceDamageFromAttributes(DamageEvent& damageEvent, float radiationResistance);
void ReduceDamageFromImmortality(DamageEvent& damageEvent, std::span<const BodyPart> parts);

// --- On the target

// One character in one tick, over all its hits.
struct HandleDamageContext {
  std::string_view WorldName;
  float OverallHealth = 0;  // before the first one
  float DamageAmountPerEvent = 0;
  float DamageAmountPerTick = 0;
  float DamageToSpread = 0;  // what the other parts haven't taken yet
  bool DeathTriggered = false;
  bool AlwaysDismember = false;
  bool LogDamageEventEnabled = false;
  int32_t LogAssaulterPlayerId = -1;
  int32_t LogTargetPlayerId = -1;
};

// The hit part takes it, and may pass some on to those that receive it.
void HandleDamageEvent(std::span<BodyPart> parts, HandleDamageContext& context, const DamageEvent& damageEvent);
// For bodies of one piece.
void HandleDamageEvent(HealthState& health, HandleDamageContext& context, const DamageEvent& damageEvent);

float CalculateOverallHealthForAllAliveParts(std::span<const BodyPart> parts);

// Remembers on the parts that were hit how likely that cuts them off, should it be the end.
void RegisterBodyPartLastHit(std::span<BodyPart> parts, const DamageEvent& damageEvent, bool alwaysDismember);
void DismemberBodyPart(BodyPart& part, engine::Xorshift32& random, bool alwaysDismember);

}  // namespace battle::DamageRules
