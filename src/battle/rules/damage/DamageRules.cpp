/*
 * Turns hits into lost health, disabled or severed body parts and death. Before a hit lands, the
 * Reduce functions rewrite its DamageEvent in place for distance, attributes and immortality.
 * HandleDamageEvent then applies it: area damage is shared among the working parts, other damage
 * goes to the part that was hit, and what that part passes on collects in the context's
 * DamageToSpread for the receivers. The context carries its sums from hit to hit, so one context
 * must serve the hits on a character in a tick. RegisterBodyPartLastHit leaves chances on the
 * parts, against which DismemberBodyPart rolls.
 */
#include "battle/rules/damage/DamageRules.h"

#include <algorithm>
#include <vector>

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"

namespace battle::DamageRules {

using engine::MaxFirst;
using engine::MinFirst;
using engine::Xorshift32;
using items::DamageData;
using items::DamageEffectData;
using items::OnDisabledEffect;

namespace {

const engine::Logger kLog = engine::Logger::Get("DamageSystem");

// Damage this small counts as none: ApplySpreadDamage ignores an amount up to it, and
// ReduceDamageFromAttributes turns anything below it into 0.
constexpr float kLeastDamage = 0.01f;

// Tells a step of a damage event, when the log is to have them.
template <class... Args>
void LogEvent(const HandleDamageContext& context, std::string_view text, const Args&... args) {
  if (context.LogDamageEventEnabled) kLog.Info(text, args...);
}

// What one step did to the parts. DeathTriggered means that a rule kills the character whatever
// health is left; death because the tick's damage has used up the health is decided in
// HandleDamageEvent.
struct Damage {
  float Applied = 0;
  bool DeathTriggered = false;
};

const BodyPart* FindPart(std::span<const BodyPart> parts, int32_t id) {
  const auto part = std::ranges::find(parts, id, &BodyPart::Id);
  return part == parts.end() ? nullptr : &*part;
}

// Sums of floats seldom come out exact, and results are compared with exactly 0, so health is
// brought to the quantization of the body parts.
float TrimHealth(float health) {
  return engine::Trim(health, items::BodyPartState::kQuantization);
}

// Leaves out the separate head even when `counts` accepts it. ApplySpreadDamage skips the same
// part, so the shares it gives out add up to the whole.
template <class Counts>
float SumHealth(std::span<const BodyPart> parts, const Counts& counts) {
  float health = 0;
  for (const BodyPart& part : parts)
    if (part.Id != BodyPart::kSeparateHeadId && counts(part)) health += part.State.Health;
  return TrimHealth(health);
}

// Returns the chance at a distance: all of it before the falloff range, none beyond.
float ChanceAt(float distance, float chance, const core::MinMaxRange& falloff) {
  // A chance of 0.4 at a distance where the falloff multiplier is 0.5 gives 0.2.
  return chance * (1 - falloff.GetMultiplier(distance));
}
float CalculateDismemberChanceFromDistance(const DamageEvent& event) {
  const DamageEffectData& effect = event.DamageEffectData;
  return ChanceAt(event.Distance, effect.DismemberChance, effect.DismemberChanceFalloffByDistanceRange);
}

// Damages a body part and returns how much health it has lost. A critical hit takes all of its health.
float ApplyBodyPartDamage(const HandleDamageContext& context, BodyPart& part, float amount, bool canBeDisabled,
                          bool canBeLethal, bool isCriticalHit, float minHealthAmount, uint32_t tick) {
  const float applied =
      part.State.ApplyDamage(isCriticalHit ? part.State.Health : amount, canBeDisabled, canBeLethal, minHealthAmount);
  if (part.IsImmortal) {
    part.State.Reset();
  } else if (!part.IsDisabled()) {
    // 0 marks a part that works, so the tick is stored anew the next time the part gets disabled.
    part.LastHitDisabledTick = 0;
  } else if (part.LastHitDisabledTick == 0) {
    // Later hits don't move this tick, because HitDisabledPart compares with it to tell the hits
    // of the disabling tick from others.
    part.LastHitDisabledTick = tick;
  }
  if (part.IsDisabled())
    LogEvent(context, "[DamageEvent] Apply DISABLED status for BodyPartId: {0}, tick: {1}", part.Id,
             part.LastHitDisabledTick);
  return applied;
}

// Shares damage among body parts in proportion to their health: among all parts that still work, or only among those
// that receive spread damage.
Damage ApplySpreadDamage(std::span<BodyPart> parts, const HandleDamageContext& context, const DamageEvent& event,
                         bool forAllAliveParts, float damageToSpread) {
  Damage result;
  if (damageToSpread <= kLeastDamage) return result;
  const bool canBeLethal = !event.DamageData.IsNotLethal;
  const auto receives = [&](const BodyPart& part) {
    return forAllAliveParts ? !part.IsDisabled() : part.IsSpreadDamageReceiver;
  };
  const float overall = SumHealth(parts, receives);
  // Damage that must not kill stops here when the receivers are nearly empty. This has to come
  // before the test for 0, which would turn it into a death.
  if (!canBeLethal && overall < MaxFirst(event.MinHealthAmount, 1)) return result;
  // Only lethal damage gets here: there is damage to pass on, but no receiver has health to take
  // it. Returning also keeps the shares below from being divided by 0.
  if (overall == 0) {
    LogEvent(context, "[DamageEvent] Apply instant death due of no alive body part");
    return {0, true};
  }
  LogEvent(context, "[DamageEvent] Apply spread damage: {0}, overall health: {1}", damageToSpread, overall);

  float remaining = overall;
  for (BodyPart& part : parts) {
    if (part.Id == BodyPart::kSeparateHeadId || !receives(part)) continue;
    const float before = part.State.Health;
    // With health 60 and 40 and 50 to spread, overall is 100 and the parts take 30 and 20. The
    // damage is capped at `overall`, so a part isn't asked for more than it has.
    float amount = before / overall * MinFirst(damageToSpread, overall);
    // Leaves at least 1 health on a part whose loss would kill. With less than 1 left the amount
    // turns negative, and the part is skipped below.
    if (!canBeLethal && part.OnDisabledEffect == OnDisabledEffect::InstantDeath) amount = MinFirst(amount, before - 1);
    // Area damage also has a floor for the sum of the parts. `remaining` shrinks as parts are
    // damaged: with 12 left and a minimum of 10, the next part loses 2 at most.
    if (!canBeLethal && event.DamageData.IsSpreadDamage) amount = MinFirst(amount, remaining - event.MinHealthAmount);
    if (amount <= 0) continue;
    const float applied =
        ApplyBodyPartDamage(context, part, amount, !forAllAliveParts, canBeLethal, false, 1, event.Tick);
    LogEvent(context, "[DamageEvent] Spread damage applied {0} for BodyPathId: {1}, Part Health: {2} -> {3}", applied,
             part.Id, before, part.State.Health);
    result.Applied += applied;
    remaining -= applied;
  }
  return result;
}

// Applies area damage, such as that of explosions: every working part takes its share, and none gets disabled.
Damage ApplyAreaDamage(std::span<BodyPart> parts, const HandleDamageContext& context, const DamageEvent& event) {
  // ApplySpreadDamage returns only a sum, so the earlier health is kept to find out which parts
  // were hurt.
  std::vector<float> before;
  for (const BodyPart& part : parts) before.push_back(part.State.Health);
  Damage result = ApplySpreadDamage(parts, context, event, true, event.DamageReduced);
  if (event.DamageEffectData.EnableDismemberEffect || context.AlwaysDismember) {
    for (size_t i = 0; i < parts.size(); ++i) {
      if (parts[i].State.Health >= before[i]) continue;
      parts[i].LastHitDismemberChance = context.AlwaysDismember ? 1 : CalculateDismemberChanceFromDistance(event);
      parts[i].LastHitTick = event.Tick;
    }
  }
  const DamageData& data = event.DamageData;
  if (data.InstantKill && !data.IsNotLethal && !event.IsResistedByArmor) result.DeathTriggered = true;
  return result;
}

// A number is drawn only if the hit can be critical at all; for other hits the generator doesn't
// move.
bool IsCriticalHit(const BodyPart& part, const DamageEvent& event, Xorshift32& random) {
  const DamageEffectData& effect = event.DamageEffectData;
  if (event.IsResistedByArmor || part.IgnoreCriticalHits || !part.CanBeDismembered() ||
      !effect.EnableKillFromDismemberEffect)
    return false;
  return random.NextFloat() <
         ChanceAt(event.Distance, effect.KillFromDismemberChance, effect.KillFromDismemberChanceFalloffByDistanceRange);
}

// Handles a hit on a disabled part: adds the damage that other parts take to `toSpread`. Returns whether the hit kills.
bool HitDisabledPart(const HandleDamageContext& context, const BodyPart& part, const DamageEvent& event,
                     float& toSpread) {
  LogEvent(context, "[DamageEvent] Apply direct damage for DISABLED BodyPartId: {0}", part.Id);
  switch (part.OnDisabledEffect) {
    // The part swallows the hit: no health is lost and nothing is passed on.
    case OnDisabledEffect::None:
      return false;
    case OnDisabledEffect::InstantDeath: {
      // Hits in the tick that disabled the part don't kill. All others do, also one from an earlier tick that arrives
      // late.
      const bool isDeadly = event.Tick != part.LastHitDisabledTick;
      LogEvent(context, "[DamageEvent] Instant death triggered: {0}", isDeadly);
      return isDeadly;
    }
    default: {
      // A multiplier of 0.5 sends 15 of a hit of 30 on to other parts. The damage is only
      // collected here; HandleDamageEvent spreads it afterwards, unless the character has died.
      const float multiplier = event.DamageData.IgnoreBodyPartDamageResistance ? 1 : part.SpreadDamageMultiplier;
      toSpread += multiplier * event.DamageReduced;
      LogEvent(context, "[DamageEvent] Damage to spread {0}", multiplier * event.DamageReduced);
      return false;
    }
  }
}

// Applies the damage to the part that was hit.
Damage ApplyDirectDamage(std::span<BodyPart> parts, const HandleDamageContext& context, const DamageEvent& event,
                         float& toSpread) {
  const auto part = std::ranges::find(parts, event.BodyPartId, &BodyPart::Id);
  // A hit on an id that no part has ends here: no damage, no death and nothing to spread.
  if (part == parts.end()) return {};
  const DamageData& data = event.DamageData;
  const float before = part->State.Health;
  // The seed comes with the event, so the same event on the same parts rolls the same results. The
  // critical roll and the dismemberment below draw from this one sequence in turn.
  Xorshift32 random = Xorshift32::FromSeed(event.RandomSeed);
  const bool isCritical = IsCriticalHit(*part, event, random);

  Damage result;
  // A critical hit takes the other branch even on a disabled part, so that it can still cut the
  // part off.
  if (part->IsDisabled() && !isCritical) {
    result.DeathTriggered = HitDisabledPart(context, *part, event, toSpread);
  } else {
    const float amount = (data.IgnoreBodyPartDamageResistance ? 1 : part->ApplyDamageMultiplier) * event.DamageReduced;
    LogEvent(context, "[DamageEvent] Apply direct damage {0} for BodyPartId: {1}, critical: {2}", amount, part->Id,
             isCritical);
    result.Applied = ApplyBodyPartDamage(context, *part, amount, !data.IsNotLethal, !data.IsNotLethal, isCritical,
                                         MaxFirst(event.MinHealthAmount, 1), event.Tick);
    // Tested after the damage, so the hit that disables the part already passes on its rest: if 30
    // of 50 was applied, 20 goes on. Later hits on the part go through HitDisabledPart.
    if (part->IsDisabled() && part->OnDisabledEffect == OnDisabledEffect::DamageSpreadInstant) {
      // A critical hit may take more than `amount`, and that must not lessen what is to be spread.
      const float left = MaxFirst(0, amount - result.Applied);
      toSpread += left;
      LogEvent(context, "[DamageEvent] Spread left damage for BodyPartId: {0} DamageToSpread: {1}", part->Id, left);
    }
    // With a chance of 1 the part comes off now instead of waiting for the rolls after death.
    if (isCritical && !data.IsNotLethal) {
      part->LastHitDismemberChance = 1;
      part->LastHitTick = std::max(part->LastHitTick, event.Tick);
      DismemberBodyPart(*part, random, context.AlwaysDismember);
    }
  }
  // IsNotLethal overrules each cause of death. Armor that resisted the hit stops InstantKill, but
  // not a death from hitting a disabled part.
  result.DeathTriggered =
      !data.IsNotLethal && (result.DeathTriggered || isCritical || (data.InstantKill && !event.IsResistedByArmor));
  LogEvent(context, "[DamageEvent] Direct damage applied: {0}, Part Health: {1} -> {2}, death triggered: {3}",
           result.Applied, before, part->State.Health, result.DeathTriggered);
  return result;
}

void LogOverallDamage(const HandleDamageContext& context, float healthBefore) {
  LogEvent(context, "[DamageEvent] Overall damage applied: {0}, Health: {1} -> {2}, death triggered: {3}",
           context.DamageAmountPerEvent, healthBefore, healthBefore - context.DamageAmountPerEvent,
           context.DeathTriggered);
}

}  // namespace

// --- Damage reduction

float CalculateDamageEfficiencyMultiplier(const DamageData& damageData, float distance) {
  const float start = static_cast<float>(damageData.DecreaseDamageStartDistance);
  const float end = static_cast<float>(damageData.DecreaseDamageEndDistance);
  // These two tests also cover a start equal to the end, so the division below never has a range
  // of 0. With a start of 10 and an end of 30, a distance of 20 gives 0.5.
  if (distance <= start) return 1;
  if (distance >= end) return 0;
  return 1 - (distance - start) / (end - start);
}

float CalculateDamageFromDistance(float initialDamage, float minimumDamage, float efficiencyMultiplier) {
  // From 40 with a minimum of 10, an efficiency of 0.5 gives 25. If both amounts are equal,
  // distance changes nothing, and damage from falling relies on that.
  return (initialDamage - minimumDamage) * efficiencyMultiplier + minimumDamage;
}

// Overwrites the amounts it reads, so it should run once for an event: a second call would reduce
// the reduced damage again. DamageReduced isn't touched, and a melee hit also keeps its
// ImpactPowerReduced.
void ReduceDamageFromDistance(DamageEvent& event) {
  DamageData& data = event.DamageData;
  if (data.IsMeleeDamage) return;
  const float efficiency = CalculateDamageEfficiencyMultiplier(data, event.Distance);
  data.Damage = CalculateDamageFromDistance(data.Damage, data.MinDamage, efficiency);
  data.ArmorDamage = CalculateDamageFromDistance(data.ArmorDamage, data.MinArmorDamage, efficiency);
  data.ArmorPenetratedDamage =
      CalculateDamageFromDistance(data.ArmorPenetratedDamage, data.MinArmorPenetratedDamage, efficiency);
  event.ImpactPowerReduced = CalculateImpactPowerFromDistance(event);
}

float CalculateImpactPowerFromDistance(const DamageEvent& event) {
  const DamageData& data = event.DamageData;
  // The multiplier grows with distance, so it is turned round: near hits land towards the end of
  // ImpactPowerRange, far ones towards its start.
  const float nearness = 1 - data.ImpactPowerDecreaseByDistanceRange.GetMultiplier(event.Distance);
  return engine::Trim(data.ImpactPowerRange.Lerp01(nearness) * event.ImpactPowerLeftPercentage,
                      DamageData::kImpactPowerQuantization);
}

void ReduceDamageFromAttributes(DamageEvent& event, float radiationResistance) {
  // The resistance is a percentage: 25 turns 40 into 30.
  if (event.DamageData.ImpactType == items::DamageImpactType::Radiation)
    event.DamageReduced *= 1 - radiationResistance / 100;
  // Also catches the negative amount that a resistance above 100 gives. At 0,
  // HandleDamageEventSystem takes the hit for harmless unless it has InstantKill.
  if (event.DamageReduced < kLeastDamage) event.DamageReduced = 0;
}

void ReduceDamageFromImmortality(DamageEvent& event, std::span<const BodyPart> parts) {
  const BodyPart* part = FindPart(parts, event.BodyPartId);
  if (!part || !part->IsImmortal) return;
  event.DamageReduced = 0;
  // Presents the hit as stopped by armor, without naming a piece of it. IsResistedByArmor then
  // rules out critical hits, leaks and InstantKill on body parts.
  event.ArmorHit = event.IsResistedByArmor = true;
  event.ArmorIndex = -1;
  // An amount above 0 lets HandleHarmlessHit count the hit as a use of the item, though it hurts
  // nobody.
  event.ArmorDamageApplied = event.DamageData.Damage;
}

// --- Damage to the target

void HandleDamageEvent(std::span<BodyPart> parts, HandleDamageContext& context, const DamageEvent& event) {
  LogEvent(context,
           "[DamageEvent] Handle damage event in World: {0}, Tick: {1}, Target PlayerId: {2}, Assaulter PlayerId: {3}, "
           "projectileId: {4}, bodyPartId: {5}, hitBoxType: {6}",
           context.WorldName, event.Tick, context.LogTargetPlayerId, context.LogAssaulterPlayerId, event.ProjectileId,
           event.BodyPartId, event.HitBoxType);
  // OverallHealth stays at its value from before the first hit, so the losses to earlier hits of
  // the tick are subtracted. Only the log needs the result.
  const float healthBefore = context.OverallHealth - context.DamageAmountPerTick;
  const Damage direct = event.DamageData.IsSpreadDamage
                            ? ApplyAreaDamage(parts, context, event)
                            : ApplyDirectDamage(parts, context, event, context.DamageToSpread);
  context.DamageAmountPerEvent = direct.Applied;
  context.DamageAmountPerTick += direct.Applied;
  context.DeathTriggered =
      context.DeathTriggered || direct.DeathTriggered || context.DamageAmountPerTick >= context.OverallHealth;
  if (context.DeathTriggered) return LogOverallDamage(context, healthBefore);

  const Damage spread = ApplySpreadDamage(parts, context, event, false, context.DamageToSpread);
  // What the receivers couldn't take waits for the next hit of the tick. If 20 of 30 was taken, 10
  // stays; should a lethal hit then find the receivers without health, this rest kills.
  context.DamageToSpread = MaxFirst(0, context.DamageToSpread - spread.Applied);
  context.DamageAmountPerEvent += spread.Applied;
  context.DamageAmountPerTick += spread.Applied;
  context.DeathTriggered = spread.DeathTriggered || context.DamageAmountPerTick >= context.OverallHealth;
  LogOverallDamage(context, healthBefore);
}

void HandleDamageEvent(HealthState& health, HandleDamageContext& context, const DamageEvent& event) {
  LogEvent(
      context,
      "[DamageEvent] Handle damage event in World: {0}, Tick: {1}, Damaged PlayerId: {2}, Assaulter PlayerId: {3}, "
      "projectileId: {4}",
      context.WorldName, event.Tick, context.LogTargetPlayerId, context.LogAssaulterPlayerId, event.ProjectileId);
  const float before = health.Health;
  // With a health of 10 and a minimum of 1, a hit that isn't lethal takes 9 at most. If health is
  // already below the minimum, this is negative and the next line makes it 0.
  const float most = event.DamageData.IsNotLethal ? before - MaxFirst(event.MinHealthAmount, 1) : before;
  const float damage = MaxFirst(0, MinFirst(most, event.DamageReduced));
  health.Health = event.DamageData.InstantKill ? 0 : TrimHealth(MaxFirst(0, before - damage));
  context.DamageAmountPerEvent = damage;
  context.DamageAmountPerTick += damage;
  context.DeathTriggered =
      context.DeathTriggered || health.Health == 0 || context.DamageAmountPerTick >= context.OverallHealth;
  LogEvent(context, "[DamageEvent] Damage applied: {0}, health: {1} -> {2}, death triggered: {3}", damage, before,
           health.Health, health.Health == 0);
}

float CalculateOverallHealthForAllAliveParts(std::span<const BodyPart> parts) {
  return SumHealth(parts, [](const BodyPart& part) { return !part.IsDisabled(); });
}

void RegisterBodyPartLastHit(std::span<BodyPart> parts, const DamageEvent& event, bool alwaysDismember) {
  if (!event.DamageEffectData.EnableDismemberEffect && !alwaysDismember) return;
  const float chance = alwaysDismember ? 1 : CalculateDismemberChanceFromDistance(event);
  for (BodyPart& part : parts) {
    if (!event.DamageData.IsSpreadDamage && part.Id != event.BodyPartId) continue;
    // A weaker or more distant hit doesn't lower the chance that an earlier one has left.
    part.LastHitDismemberChance = MaxFirst(part.LastHitDismemberChance, chance);
    part.LastHitTick = std::max(part.LastHitTick, event.Tick);
  }
}

void DismemberBodyPart(BodyPart& part, Xorshift32& random, bool alwaysDismember) {
  using enum BodyPartJointType;
  // Both numbers are drawn before the part is looked at. A part that stays on thus uses up as many
  // as one that comes off, and the results of the parts after it don't shift.
  const float variation = random.NextFloat();
  const float trigger = alwaysDismember ? 0 : random.NextFloat();
  // A stored chance of 0.3 holds against a roll of 0.2 and fails against 0.7. With
  // `alwaysDismember` the trigger is 0, so only CanBeDismembered can keep the part on.
  if (!part.CanBeDismembered() || part.LastHitDismemberChance < trigger) {
    part.DismemberedJointTypes = None;
    return;
  }
  const bool hasMember = HasAny(part.SupportedJointTypes, ToMemberConnection);
  // A part that supports ToMemberConnection gets it for a variation below 0.5, about half of the
  // time. Other parts come off at ToBodyConnection.
  part.DismemberedJointTypes = hasMember && variation < 0.5f ? ToMemberConnection : ToBodyConnection;
  part.State.Status = part.State.Status | items::BodyPartStatus::Destroyed;
}

}  // namespace battle::DamageRules
