/*
 * Works out how much a hit hurts and takes it from body parts or from a single pool of health.
 * ReduceDamage comes first and fills DamageReduced, which HandleDamageEvent then spends. The
 * context carries totals from one event to the next: damage applied, damage still to be spread and
 * whether death was triggered. Damage that a part passes on is shared among the spread receivers
 * by their health.
 */
#include "battle/damage/DamageRules.h"

#include <algorithm>

#include "engine/base/Numeric.h"

namespace battle::DamageRules {

using engine::MaxFirst;
using engine::MinFirst;
using items::OnDisabledEffect;

namespace {

constexpr float kLeastDamage = 0.01f;

struct Damage {
  float Applied = 0;
  bool DeathTriggered = false;
};

const BodyPart* FindPart(std::span<const BodyPart> parts, int32_t id) {
  const auto part = std::ranges::find(parts, id, &BodyPart::Id);
  return part == parts.end() ? nullptr : &*part;
}

float TrimHealth(float health) {
  return engine::Trim(health, items::BodyPartState::kQuantization);
}

template <class Counts>
float SumHealth(std::span<const BodyPart> parts, const Counts& counts) {
  float health = 0;
  // The separate head is left out here and in the loop of ApplySpreadDamage. The two have to
  // agree, or the shares wouldn't add up.
  for (const BodyPart& part : parts)
    if (part.Id != BodyPart::kSeparateHeadId && counts(part)) health += part.State.Health;
  return TrimHealth(health);
}

float ApplyBodyPartDamage(BodyPart& part, float amount, bool canBeDisabled, bool canBeLethal, float minHealthAmount,
                          uint32_t tick) {
  const float applied = part.State.ApplyDamage(amount, canBeDisabled, canBeLethal, minHealthAmount);
  // LastHitDisabledTick keeps the tick in which the part was first found disabled, and 0 while it
  // works. Later hits don't move it, so ApplyDirectDamage can tell them from the disabling one.
  if (part.IsImmortal) {
    part.State.Reset();
  } else if (!part.IsDisabled()) {
    part.LastHitDisabledTick = 0;
  } else if (part.LastHitDisabledTick == 0) {
    part.LastHitDisabledTick = tick;
  }
  return applied;
}

// Shares damage among the parts by their health: those that receive such damage, or all that still work.
Damage ApplySpreadDamage(std::span<BodyPart> parts, const DamageEvent& event, bool forAllAliveParts,
                         float damageToSpread) {
  Damage result;
  if (damageToSpread <= kLeastDamage) return result;
  const bool canBeLethal = !event.DamageData.IsNotLethal;
  const auto receives = [&](const BodyPart& part) {
    return forAllAliveParts ? !part.IsDisabled() : part.IsSpreadDamageReceiver;
  };
  const float overall = SumHealth(parts, receives);
  // Damage that isn't lethal has to leave at least 1, so it does nothing when less than the
  // required rest is there.
  if (!canBeLethal && overall < MaxFirst(event.MinHealthAmount, 1)) return result;
  // Only lethal damage gets here with 0: there is nothing left to take, so it kills.
  if (overall == 0) return {0, true};

  float remaining = overall;
  for (BodyPart& part : parts) {
    if (part.Id == BodyPart::kSeparateHeadId || !receives(part)) continue;
    // With parts of 30 and 10, damage of 20 is shared as 15 and 5. The cap at the overall health
    // means that damage of 100 asks for 30 and 10, no more than they have.
    float amount = part.State.Health / overall * MinFirst(damageToSpread, overall);
    // A part whose loss would kill keeps at least 1.
    if (!canBeLethal && part.OnDisabledEffect == OnDisabledEffect::InstantDeath)
      amount = MinFirst(amount, part.State.Health - 1);
    // With 40 in all and 10 to be left, the first part can lose 30 at most. What it loses is taken
    // off before the next part's limit is worked out.
    if (!canBeLethal && event.DamageData.IsSpreadDamage) amount = MinFirst(amount, remaining - event.MinHealthAmount);
    if (amount <= 0) continue;
    const float applied = ApplyBodyPartDamage(part, amount, !forAllAliveParts, canBeLethal, 1, event.Tick);
    result.Applied += applied;
    remaining -= applied;
  }
  return result;
}

// The part that was hit. What it doesn't keep to itself is added to `toSpread`.
Damage ApplyDirectDamage(std::span<BodyPart> parts, const DamageEvent& event, float& toSpread) {
  const auto part = std::ranges::find(parts, event.BodyPartId, &BodyPart::Id);
  if (part == parts.end()) return {};
  const items::DamageData& data = event.DamageData;
  const float applyMultiplier = data.IgnoreBodyPartDamageResistance ? 1 : part->ApplyDamageMultiplier;
  const float spreadMultiplier = data.IgnoreBodyPartDamageResistance ? 1 : part->SpreadDamageMultiplier;

  Damage result;
  if (part->IsDisabled()) {
    // A part disabled in tick 100 doesn't kill with another hit in tick 100, but does in tick 101.
    // A part with no maximum health has no disabling hit to wait for.
    if (part->OnDisabledEffect == OnDisabledEffect::InstantDeath) {
      // The hit that disables it doesn't kill yet, the next one does.
      result.DeathTriggered =
          (part->LastHitDisabledTick != 0 || part->State.MaxHealth == 0) && event.Tick > part->LastHitDisabledTick;
    } else if (part->OnDisabledEffect != OnDisabledEffect::None) {
      // A disabled part absorbs nothing, so the whole hit is passed on, scaled by the spread
      // multiplier.
      toSpread += spreadMultiplier * event.DamageReduced;
    }
  } else {
    const float amount = applyMultiplier * event.DamageReduced;
    result.Applied = ApplyBodyPartDamage(*part, amount, !data.IsNotLethal, !data.IsNotLethal,
                                         MaxFirst(event.MinHealthAmount, 1), event.Tick);
    // The hit that disables the part passes on only its excess: if 10 of 25 were applied, 15 are
    // spread.
    if (part->IsDisabled() && part->OnDisabledEffect == OnDisabledEffect::DamageSpreadInstant)
      toSpread += amount - result.Applied;
  }
  return result;
}

}  // namespace

float CalculateDamageEfficiencyMultiplier(const items::DamageData& damageData, float distance) {
  const float start = static_cast<float>(damageData.DecreaseDamageStartDistance);
  const float end = static_cast<float>(damageData.DecreaseDamageEndDistance);
  // Falls in a straight line: from 100 to 300, a distance of 150 gives 0.75. These two checks also
  // catch an equal start and end, which would divide by zero.
  if (distance <= start) return 1;
  if (distance >= end) return 0;
  return 1 - (distance - start) / (end - start);
}

void ReduceDamage(DamageEvent& event, std::span<const BodyPart> parts, float radiationResistance) {
  items::DamageData& data = event.DamageData;
  // Damage of 50 with a minimum of 10 becomes 40 at a multiplier of 0.75. The result overwrites
  // the event's Damage, so call this once for each event, or the distance counts twice.
  if (!data.IsMeleeDamage)
    data.Damage =
        data.MinDamage + CalculateDamageEfficiencyMultiplier(data, event.Distance) * (data.Damage - data.MinDamage);
  event.DamageReduced = data.Damage;
  // The resistance is a percentage: 25 leaves three quarters.
  if (data.ImpactType == items::DamageImpactType::Radiation) event.DamageReduced *= 1 - radiationResistance / 100;
  const BodyPart* part = FindPart(parts, event.BodyPartId);
  if (event.DamageReduced < kLeastDamage || (part && part->IsImmortal)) event.DamageReduced = 0;
}

void HandleDamageEvent(std::span<BodyPart> parts, HandleDamageContext& context, const DamageEvent& event) {
  const items::DamageData& data = event.DamageData;
  const Damage direct = data.IsSpreadDamage ? ApplySpreadDamage(parts, event, true, event.DamageReduced)
                                            : ApplyDirectDamage(parts, event, context.DamageToSpread);
  // Killing at once needs a part that was really hit; spread damage needs none.
  const bool isHit = data.IsSpreadDamage || FindPart(parts, event.BodyPartId);
  context.DamageAmountPerTick += direct.Applied;
  context.DeathTriggered = context.DeathTriggered ||
                           (!data.IsNotLethal && (direct.DeathTriggered || (data.InstantKill && isHit))) ||
                           context.DamageAmountPerTick >= context.OverallHealth;
  // After a death nothing more is spread.
  if (context.DeathTriggered) return;

  const Damage spread = ApplySpreadDamage(parts, event, false, context.DamageToSpread);
  // What couldn't be applied stays in the context and is tried again with the next event.
  context.DamageToSpread = MaxFirst(0, context.DamageToSpread - spread.Applied);
  context.DamageAmountPerTick += spread.Applied;
  // DeathTriggered is still false here, so assigning it loses nothing.
  context.DeathTriggered = spread.DeathTriggered || context.DamageAmountPerTick >= context.OverallHealth;
}

void HandleDamageEvent(HealthState& health, HandleDamageContext& context, const DamageEvent& event) {
  // With health 30 and 5 to be left, a hit of 40 that isn't lethal takes 25. With health 3 the
  // limit is negative, and the next line turns it into no damage.
  const float most = event.DamageData.IsNotLethal ? health.Health - MaxFirst(event.MinHealthAmount, 1) : health.Health;
  const float damage = MaxFirst(0, MinFirst(most, event.DamageReduced));
  health.Health = event.DamageData.InstantKill ? 0 : TrimHealth(MaxFirst(0, health.Health - damage));
  context.DamageAmountPerTick += damage;
  context.DeathTriggered =
      context.DeathTriggered || health.Health == 0 || context.DamageAmountPerTick >= context.OverallHealth;
}

float CalculateOverallHealthForAllAliveParts(std::span<const BodyPart> parts) {
  // The separate head doesn't count, though a direct hit can reach it.
  return SumHealth(parts, [](const BodyPart& part) { return !part.IsDisabled(); });
}

}  // namespace battle::DamageRules
