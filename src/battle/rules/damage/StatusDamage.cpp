/*
 * Makes characters on the server pay health for body parts that are disabled, jammed or leaking. A
 * handled hit adds entries to the character's BodyPartStatusEffects, and each entry then lives
 * until Update returns false. Update picks the rule by status and kind of limb; the rule asks
 * LimbUse what the character does, and IsDue whether a period is over. Pay turns the result into a
 * DamageEvent, so health isn't changed here. The settings are scaled once in InjectFrom, which has
 * to run before the first update.
 */
#include "battle/rules/damage/StatusDamage.h"

#include <algorithm>

#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/AttributesHolders.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"

namespace battle {

using engine::Entity;
using items::BodyPartStatus;
using items::BodyPartType;
using items::DamageData;

namespace {

// Works on its own copy, so the settings passed in stay as they are. Fields other than the four
// amounts are kept.
DamageData Multiply(DamageData data, float factor) {
  for (float DamageData::*amount :
       {&DamageData::Damage, &DamageData::MinDamage, &DamageData::ArmorDamage, &DamageData::MinArmorDamage})
    data.*amount *= factor;
  return data;
}

}  // namespace

void HandleBodyPartStatusDamageSystem::Describe(engine::TypeBuilder<HandleBodyPartStatusDamageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleBodyPartStatusDamageSystem::Place(engine::SystemPlace& p) {
  p.In("HandleBodyPartDamagePhaseSystemGroup").On(engine::WorldKind::Server).NeedsServices();
  p.Requires<net::GlobalGameTime>();
}

void HandleBodyPartStatusDamageSystem::InjectFrom(engine::Scope& scope) {
  _isEnabled = scope.Get<IBattleSessionConfiguration>().IsStatusEffectsEnabled;
  const items::DamageSettingsData& settings =
      scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting;
  _rightArmBodyPartId = settings.RightArmBodyPartId;
  // These are copies, because the scaling below mustn't reach the shared data of the repository.
  _disabledSettings = settings.DisabledSettings;
  _jammedSettings = settings.JammedSettings;
  _leakageSettings = settings.LeakageSettings;
  // Design data has damage per second, the fields have damage per period.
  for (DamageData* data : {&_disabledSettings.RegularWalkDamage, &_disabledSettings.RegularSprintDamage,
                           &_disabledSettings.RegularAdsDamage})
    *data = Multiply(*data, _disabledSettings.RegularDamageApplyPeriod);
  // Instant damages aren't scaled, since they are paid for each use and not by time.
  for (DamageData* data : {&_jammedSettings.RegularSprintDamage, &_jammedSettings.RegularAdsDamage})
    *data = Multiply(*data, _jammedSettings.RegularDamageApplyPeriod);
  // With 2 damage a second and a period of 0.5 seconds, each payment is 1.
  _leakageSettings.RegularDamage = Multiply(_leakageSettings.RegularDamage, _leakageSettings.RegularDamageApplyPeriod);
}

void HandleBodyPartStatusDamageSystem::OnCreate() {
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
  _characters = NewQuery().All<BodyPartsList, HealthState, DamageLastHit, BodyPartStatusEffects>();
}

void HandleBodyPartStatusDamageSystem::OnUpdate() {
  if (!_isEnabled) return;
  engine::World& world = GetWorld();
  _time = world.Single<net::GlobalGameTime>()->Time;
  Each(_characters, [&](Entity character) {
    auto& effects = *world.Get<BodyPartStatusEffects>(character);
    // The index moves on only past entries that stay, as the next entry to check can be in the
    // place of a removed one.
    for (int i = 0; i < effects.Count();) {
      if (Update(character, effects[i])) {
        ++i;
      } else {
        effects.RemoveAt(i);
      }
    }
    // Comes after the loop, so a new entry is first updated in the next tick. Predicted hits and
    // dead characters add none.
    const auto& lastHit = *world.Get<DamageLastHit>(character);
    if (lastHit.DamageHandled && !lastHit.IsPredicted && world.Get<HealthState>(character)->Health > 0)
      AddEffects(character, effects);
  });
}

void HandleBodyPartStatusDamageSystem::AddEffects(Entity character, BodyPartStatusEffects& effects) {
  for (const BodyPart& part : *GetWorld().Get<BodyPartsList>(character)) {
    const auto add = [&](BodyPartStatus status, bool isEnabled) {
      // One entry for each pair of part and status: a part that leaks and is disabled has two,
      // each with its own timer and use. Without this check further hits would add the same entry
      // again.
      const bool isKnown = std::ranges::any_of(effects, [&](const BodyPartStatusEffect& effect) {
        return effect.BodyPartId == part.Id && effect.Status == status;
      });
      if (isEnabled && part.Has(status) && !isKnown) effects.Add({.BodyPartId = part.Id, .Status = status});
    };
    add(BodyPartStatus::Leaking, _leakageSettings.Enabled);
    add(BodyPartStatus::Disabled, _disabledSettings.Enabled);
    // Disabled outranks jammed: such a part gets no jammed entry, and Update ends one it already
    // has.
    if (!part.IsDisabled()) add(BodyPartStatus::Jammed, _jammedSettings.Enabled);
  }
}

bool HandleBodyPartStatusDamageSystem::Update(Entity character, BodyPartStatusEffect& effect) {
  engine::World& world = GetWorld();
  BodyPartsList& parts = *world.Get<BodyPartsList>(character);
  const BodyPart* part = FindBodyPart(parts, effect.BodyPartId);
  if (!part || !part->Has(effect.Status)) return false;
  const auto* overweight = world.Get<CharacterOverweightState>(character);
  // Refers to the part and the entry instead of copying them, because the timer and the use have
  // to be kept for the next tick.
  Sufferer sufferer{character, *part, effect, 1, overweight ? overweight->OverweightPercentage : 0};
  if (effect.Status == BodyPartStatus::Leaking) {
    HurtLeakingPart(sufferer);
    return true;
  }
  const bool isDisabled = effect.Status == BodyPartStatus::Disabled;
  if (world.Get<HealthState>(character)->DeathTick != 0 || (!isDisabled && part->IsDisabled())) return false;
  // Each part pays with the factor by itself: with two disabled legs, 2 damage and a factor of
  // 1.5, each leg pays 3, together 6.
  if (IsAllPartsHasStatus(parts, effect.Status, part->Type))
    sufferer.Summary =
        isDisabled ? _disabledSettings.RegularDamageSummaryMultiplier : _jammedSettings.RegularDamageSummaryMultiplier;
  // Disabled or jammed parts of other kinds keep their entry but cost nothing.
  if (part->Type == BodyPartType::Leg) isDisabled ? HurtDisabledLeg(sufferer) : HurtJammedLeg(sufferer);
  if (part->Type == BodyPartType::Arm) isDisabled ? HurtDisabledArm(sufferer) : HurtJammedArm(sufferer);
  return true;
}

void HandleBodyPartStatusDamageSystem::HurtDisabledLeg(const Sufferer& sufferer) {
  const items::DisabledStatusDamageData& settings = _disabledSettings;
  // Half overweight with a factor of 0.4 gives 1 + 0.5 * 0.4 = 1.2 times the damage.
  const auto withLoad = [&](float factor) { return sufferer.Summary * (1 + sufferer.Overweight * factor); };
  const float walk = LimbUse::GetWalkIntensity(GetWorld(), sufferer.Character);
  if (IsDue(sufferer, LimbUse::IsSprinting(GetWorld(), sufferer.Character), settings.RegularDamageApplyPeriod)) {
    Pay(sufferer, settings.RegularSprintDamage, withLoad(settings.OverweightSprintDamageMultiplier));
  } else if (IsDue(sufferer, walk > 0, settings.RegularDamageApplyPeriod)) {
    // Walking at half of the highest speed costs half.
    Pay(sufferer, settings.RegularWalkDamage, withLoad(settings.OverweightWalkDamageMultiplier) * walk);
  }
  if (sufferer.Effect.Use.HasJumped(GetWorld(), sufferer.Character))
    Pay(sufferer, settings.InstantJumpDamage, withLoad(settings.OverweightJumpDamageMultiplier));
}

void HandleBodyPartStatusDamageSystem::HurtDisabledArm(const Sufferer& sufferer) {
  const items::DisabledStatusDamageData& settings = _disabledSettings;
  if (IsDue(sufferer, LimbUse::IsAimingDownSight(GetWorld(), sufferer.Character), settings.RegularDamageApplyPeriod))
    Pay(sufferer, settings.RegularAdsDamage, sufferer.Summary);
  // A result of 0 is a shot as well, and -1 isn't. With 3 projectiles and a multiplier of 0.5 the
  // damage is taken 1.5 times; a single projectile ignores the multiplier.
  if (const int32_t projectiles = sufferer.Effect.Use.TakeShot(GetWorld(), sufferer.Character, false); projectiles >= 0)
    Pay(sufferer, settings.InstantShotDamage,
        sufferer.Summary * static_cast<float>(projectiles) *
            (projectiles >= 2 ? settings.InstantShotDamageSummaryMultiplier : 1));
  // Blows and throws are charged to the right arm alone; with both arms disabled they would
  // otherwise be paid twice.
  if (sufferer.Part.Id != _rightArmBodyPartId) return;
  // For a weapon of the other kind TakeShot leaves LastFireTick alone, so this call and the one
  // above don't take each other's shots.
  if (sufferer.Effect.Use.TakeShot(GetWorld(), sufferer.Character, true) >= 0) {
    Pay(sufferer, settings.InstantMeleeAttackDamage, sufferer.Summary);
  } else if (sufferer.Effect.Use.HasThrown(GetWorld(), sufferer.Character)) {
    Pay(sufferer, settings.InstantThrowActionDamage, sufferer.Summary);
  }
}

// Unlike a disabled leg, a jammed one costs nothing while walking.
void HandleBodyPartStatusDamageSystem::HurtJammedLeg(const Sufferer& sufferer) {
  const items::JammedStatusDamageData& settings = _jammedSettings;
  const auto withLoad = [&](float factor) { return sufferer.Summary * (1 + sufferer.Overweight * factor); };
  if (sufferer.Effect.Use.HasJumped(GetWorld(), sufferer.Character))
    Pay(sufferer, settings.InstantJumpDamage, withLoad(settings.OverweightJumpDamageMultiplier));
  if (IsDue(sufferer, LimbUse::IsSprinting(GetWorld(), sufferer.Character), settings.RegularDamageApplyPeriod))
    Pay(sufferer, settings.RegularSprintDamage, withLoad(settings.OverweightSprintDamageMultiplier));
}

// Shots are free here, unlike with a disabled arm.
void HandleBodyPartStatusDamageSystem::HurtJammedArm(const Sufferer& sufferer) {
  const items::JammedStatusDamageData& settings = _jammedSettings;
  if (IsDue(sufferer, LimbUse::IsAimingDownSight(GetWorld(), sufferer.Character), settings.RegularDamageApplyPeriod))
    Pay(sufferer, settings.RegularAdsDamage, sufferer.Summary);
  if (sufferer.Part.Id != _rightArmBodyPartId) return;
  if (sufferer.Effect.Use.TakeShot(GetWorld(), sufferer.Character, true) >= 0) {
    Pay(sufferer, settings.InstantMeleeAttackDamage, sufferer.Summary);
  } else if (sufferer.Effect.Use.HasThrown(GetWorld(), sufferer.Character)) {
    Pay(sufferer, settings.InstantThrowActionDamage, sufferer.Summary);
  }
}

void HandleBodyPartStatusDamageSystem::HurtLeakingPart(const Sufferer& sufferer) {
  const items::LeakageStatusDamageData& settings = _leakageSettings;
  // The percentage is a fraction: with 80 maximum health and 0.25 the limit is 20.
  const float minHealth = settings.UseMinHealthPercentage ? sufferer.Part.State.MaxHealth * settings.MinHealthPercentage
                                                          : settings.MinHealth;
  if (IsDue(sufferer, true, settings.RegularDamageApplyPeriod))
    Pay(sufferer, settings.RegularDamage, sufferer.Part.LeakageDamageMultiplier, minHealth);
}

// The event is queued on a new entity with a random seed of its own. It is sent even if the
// multiplier is 0.
void HandleBodyPartStatusDamageSystem::Pay(const Sufferer& sufferer, const DamageData& damageData, float multiplier,
                                           float minHealthAmount) {
  Commands().Add(Commands().Create(), DamageEvent{.Target = sufferer.Character,
                                                  .RandomSeed = _random.NextUInt(),
                                                  .Tick = _time.Tick,
                                                  .BodyPartId = sufferer.Part.Id,
                                                  .DamageData = Multiply(damageData, multiplier),
                                                  .MinHealthAmount = minHealthAmount,
                                                  .IsHiddenForTarget = true});
}

bool HandleBodyPartStatusDamageSystem::IsDue(const Sufferer& sufferer, bool isActive, float period) {
  if (!isActive) return false;
  float& timer = sufferer.Effect.DamageTimer;
  timer += _time.TickDuration;
  if (timer < period) return false;
  // The rest is carried over: at 1.03 with a period of 1, 0.03 stays, so payments don't fall
  // behind. A pause in the activity keeps the timer too.
  timer -= period;
  return true;
}

}  // namespace battle
