/*
 * Runs damage on the server, from falls to the effects of hits. HandleBodyPartFallingDamageSystem
 * watches characters in the air and queues DamageEvents when they land or drop below the map.
 * HandleDamageEventSystem takes the events that DamageEventSystem has gathered, applies them
 * target by target in the order of the shots, and records the outcome in health, body parts and
 * DamageLastHit. It also stamps the events it has applied. HandleDamageEventEffectSystem must run
 * after it, since it picks events by that stamp and adds leaks, jams, stamina loss, pushes and
 * stuns to targets that are still alive.
 */
#include "battle/rules/damage/DamageSystems.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "battle/rules/bots/AIControllerSettings.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/damage/Armor.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/locomotion/LocomotionRules.h"
#include "battle/rules/projectiles/Projectile.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/statistics/StatisticsSystems.h"
#include "battle/rules/world/CollisionCasts.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Numeric.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using items::BodyPartStatus;

namespace {

const engine::Logger kLog = engine::Logger::Get("DamageSystem");

// Sorts hits by shot, and the hits of one shot by their order along its flight.
bool ComesBefore(const DamageEvent* a, const DamageEvent* b) {
  // Compares owner, then tick, then request, and HitIndex last. A shot from tick 10 thus comes
  // before one of the same owner from tick 11, however many hits each has.
  const auto key = [](const DamageEvent& event) {
    const ProjectileId id(event.ProjectileId);
    return std::tuple(id.OwnerId, id.Tick, id.RequestIndex, event.HitIndex);
  };
  return key(*a) < key(*b);
}

// Whether the character that was responsible for the target's death so far stays responsible after the hit.
bool KeepsAssaulter(const DamageLastHit& lastHit, const DamageEvent& event) {
  // Damage from a wound never takes over the responsibility, even if nobody has it yet.
  if (event.DamageData.ImpactType == items::DamageImpactType::Wound) return true;
  // A character that hurts itself stays the victim of who has hurt it just before, unless its own weapon kills it.
  const bool isFall = event.DamageData.ImpactType == items::DamageImpactType::Fall;
  // If another character's damage is tracked until tick 160, a fall at tick 150 is still put down
  // to that character, and one at 160 is not. A fall keeps the assaulter even when it kills; for
  // other damage to oneself, DeathTriggered must already hold the result of this very hit.
  return (isFall || (event.Assaulter == event.Target && !lastHit.DeathTriggered)) && lastHit.Assaulter &&
         lastHit.Assaulter != event.Target && event.Tick < lastHit.TrackableDamageLastTick;
}

void UpdateLastHitInfo(DamageLastHit& lastHit, const DamageEvent& event) {
  lastHit.HitTick = event.Tick;
  lastHit.BodyPart = event.BodyPartId;
  lastHit.HitBoxType = event.HitBoxType;
  lastHit.HitBoxEntity = event.HitBoxEntity;
  lastHit.HitPosition = event.HitPosition;
  // Adds up over the hits of a tick, since OnUpdate sets it back to 0, while the fields above keep
  // the latest hit.
  lastHit.ImpactPower += event.ImpactPowerReduced;
  // Once a melee hit has set this it stays set until OnUpdate clears it for the next tick in which
  // the character is a target.
  lastHit.IsMeleeDamage = lastHit.IsMeleeDamage || event.DamageData.IsMeleeDamage;
}

void UpdateLastHitEventData(DamageLastHit& lastHit, const DamageEvent& event, uint32_t trackingTicks) {
  // When the earlier assaulter stays responsible, the description of its hit stays too, from the
  // item and distance to the hit position and impact power.
  if (!KeepsAssaulter(lastHit, event)) {
    lastHit.Assaulter = event.Assaulter;
    lastHit.AssaultingItemId = event.AssaultingItemId;
    lastHit.CartridgeTemplateId = event.CartridgeTemplateId;
    lastHit.Distance = event.Distance;
    lastHit.ImpactType = event.DamageData.ImpactType;
    // Each hit that takes over the responsibility starts the tracking time afresh.
    lastHit.TrackableDamageLastTick = event.Tick + trackingTicks;
    UpdateLastHitInfo(lastHit, event);
  }
  // These change with every applied hit, whoever is responsible. RandomSeed and DamageTick decide
  // in UpdateBodyPartsDismember which parts are tried and what they roll.
  lastHit.Direction = event.Direction;
  lastHit.RandomSeed = event.RandomSeed;
  lastHit.DamageTick = event.Tick;
  lastHit.IsPredicted = lastHit.IsPredicted || event.IsPredicted;
  lastHit.DamageHandled = true;
}

// Tries to dismember the parts that were hit in the tick of the last damage or in the next one.
void UpdateBodyPartsDismember(const DamageLastHit& lastHit, std::span<BodyPart> parts, bool alwaysDismember) {
  // Seeded by the last damage, so the same hit and parts give the same result. One generator
  // serves the parts in turn, which makes their order matter.
  auto random = engine::Xorshift32::FromSeed(lastHit.RandomSeed);
  // Ticks are unsigned, so for a part last hit before DamageTick the difference wraps round to a
  // huge number and the part is left alone. A part that is already off keeps the joint it came off
  // at.
  for (BodyPart& part : parts)
    if (!part.IsDismembered() && part.LastHitTick - lastHit.DamageTick <= 1)
      DamageRules::DismemberBodyPart(part, random, alwaysDismember);
}

}  // namespace

// --- HandleDamageEventSystem

void HandleDamageEventSystem::Describe(engine::TypeBuilder<HandleDamageEventSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleDamageEventSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDamagePhaseSystemGroup").First().On(engine::WorldKind::Server).NeedsServices();
  // Both singletons are dereferenced without a check while hits are handled, hence they are
  // required here.
  p.Requires<net::GlobalGameTime>().Requires<DamageSystemSettings>();
}

void HandleDamageEventSystem::InjectFrom(engine::Scope& scope) {
  _lastHitKillTrackingDuration =
      scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting.LastHitKillTrackingDuration;
}

void HandleDamageEventSystem::OnCreate() {
  // Characters with IsDeadState drop out, so hits on a body change neither its health nor its last
  // hit.
  _characters = NewQuery().All<HealthState, DamageLastHit>().None<IsDeadState>();
}

void HandleDamageEventSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // GetOrCreate makes sure that the system exists, which is why Handle can use Find without a
  // check.
  const std::vector<Entity>& targets = world.GetOrCreate<DamageEventSystem>().GetDamageTargetEntities();
  Each(_characters, [&](Entity character) {
    DamageLastHit& lastHit = *world.Get<DamageLastHit>(character);
    // These fields are cleared even for characters without a hit, so that the results of the last
    // tick don't linger as if they were new.
    lastHit.DamageHandled = lastHit.DeathTriggered = false;
    lastHit.DamageAmountPerTick = lastHit.ImpactPower = 0;
    if (world.Get<HealthState>(character)->Health <= 0 || std::ranges::find(targets, character) == targets.end())
      return;
    // Cleared only when there are new hits; until then both flags go on describing the last tick
    // with damage.
    lastHit.IsPredicted = lastHit.IsMeleeDamage = false;
    Handle(character);
  });
}

void HandleDamageEventSystem::Handle(Entity character) {
  engine::World& world = GetWorld();
  HealthState& health = *world.Get<HealthState>(character);
  DamageLastHit& lastHit = *world.Get<DamageLastHit>(character);
  auto* partsList = world.Get<BodyPartsList>(character);
  const std::span<BodyPart> parts = partsList ? std::span(partsList->begin(), partsList->end()) : std::span<BodyPart>();
  const bool alwaysDismember = world.Single<DamageSystemSettings>()->AlwaysDismemberEnabled;
  // The list holds pointers into the events of DamageEventSystem. HandleHit writes its results
  // back through them, and they must not outlive those events.
  _hits.clear();
  for (DamageEvent& event : world.Find<DamageEventSystem>()->GetDamageEvents())
    if (event.Target == character) _hits.push_back(&event);
  // A stable sort keeps events with the same shot and HitIndex in the order in which they were
  // gathered.
  std::ranges::stable_sort(_hits, ComesBefore);

  // One context for the hits of this tick. OverallHealth is read before the first of them and
  // stays fixed, while the damage in the context adds up.
  DamageRules::HandleDamageContext context{.WorldName = world.Name(),
                                           .OverallHealth = health.Health,
                                           .AlwaysDismember = alwaysDismember && !parts.empty(),
                                           .LogDamageEventEnabled = DamageEventSystem::IsDamageDebugEnabled()};
  for (DamageEvent* event : _hits) {
    // Targets without body parts take only one hit a tick.
    if (parts.empty() && lastHit.DamageHandled && event->Tick == lastHit.DamageTick) continue;
    // InstantKill counts as a real hit even with no damage left after the reductions.
    if (event->DamageReduced <= 0 && !event->DamageData.InstantKill) {
      HandleHarmlessHit(*event, lastHit, !parts.empty());
    } else if (!lastHit.DeathTriggered) {
      HandleHit(*event, lastHit, health, parts, context);
    } else if (!parts.empty()) {
      // The character has died from an earlier hit of the tick. Later ones take no more health,
      // but still raise the chance that parts come off and push the body harder.
      DamageRules::RegisterBodyPartLastHit(parts, *event, alwaysDismember);
      lastHit.ImpactPower += event->ImpactPowerReduced;
    }
  }
  // Without body parts, HandleDamageEvent has already written the health itself.
  if (parts.empty()) return;
  // The parts hold the real health, and the total is worked out again from those that still work.
  // Death sets it to 0 even if some parts have health left.
  health.Health = lastHit.DeathTriggered ? 0 : DamageRules::CalculateOverallHealthForAllAliveParts(parts);
  if (lastHit.DeathTriggered) UpdateBodyPartsDismember(lastHit, parts, alwaysDismember);
}

void HandleDamageEventSystem::HandleHarmlessHit(const DamageEvent& event, DamageLastHit& lastHit, bool hasBodyParts) {
  // Describes a hit that did no damage only if it is newer than the last damage, so that a late
  // one can't hide who really hurt the character. DamageTick, DamageHandled and the tracking time
  // stay untouched.
  if (event.Tick > lastHit.DamageTick && !KeepsAssaulter(lastHit, event)) {
    lastHit.Assaulter = event.Assaulter;
    lastHit.Direction = event.Direction;
    lastHit.Distance = event.Distance;
    lastHit.ImpactType = event.DamageData.ImpactType;
    UpdateLastHitInfo(lastHit, event);
  }
  // A hit that only wore down armor still counts as a use of the item.
  if (hasBodyParts && event.ArmorDamageApplied > 0) AddItemUsageEvent(event);
}

void HandleDamageEventSystem::HandleHit(DamageEvent& event, DamageLastHit& lastHit, HealthState& health,
                                        std::span<BodyPart> parts, DamageRules::HandleDamageContext& context) {
  engine::World& world = GetWorld();
  const net::GameTime& gameTime = world.Single<net::GlobalGameTime>()->Time;
  context.LogTargetPlayerId = GetPlayerIdOrNone(world, event.Target);
  context.LogAssaulterPlayerId = GetPlayerIdOrNone(world, event.Assaulter);
  if (parts.empty()) {
    DamageRules::HandleDamageEvent(health, context, event);
  } else {
    DamageRules::HandleDamageEvent(parts, context, event);
  }
  AddItemUsageEvent(event);
  // The effect system handles only events that carry the current tick here, so harmless hits and
  // those after death bring no effects.
  event.HitTickApplied = gameTime.Tick;
  // The share of this hit alone, while DamageAmountPerTick below holds the sum so far.
  event.HitDamageApplied = context.DamageAmountPerEvent;
  health.LastDamageTick = std::max(health.LastDamageTick, event.Tick);  // clients report their hits late
  lastHit.DamageAmountPerTick = context.DamageAmountPerTick;
  // Has to be set before UpdateLastHitEventData, because KeepsAssaulter asks whether this hit was
  // deadly.
  lastHit.DeathTriggered = context.DeathTriggered;
  DamageRules::RegisterBodyPartLastHit(parts, event, context.AlwaysDismember);
  // Rounded up, so a duration that isn't a whole number of ticks isn't cut short: 1 with an
  // interval of 0.3 gives 4 ticks.
  UpdateLastHitEventData(lastHit, event,
                         static_cast<uint32_t>(std::ceil(_lastHitKillTrackingDuration / gameTime.TickInterval)));
}

void HandleDamageEventSystem::AddItemUsageEvent(const DamageEvent& event) {
  // Damage without an item, such as a fall, has nothing to count, and predicted hits are left out.
  if (event.IsPredicted || event.DamageData.IgnoreItemUsageStatistics || event.AssaultingItemId.IsEmpty()) return;
  Commands().Add(Commands().Create(), ItemUsageEvent{.PlayerId = GetPlayerIdOrNone(GetWorld(), event.Assaulter),
                                                     .ItemId = event.AssaultingItemId,
                                                     .SubItemTemplateId = event.CartridgeTemplateId,
                                                     .Count = 1});
}

// --- HandleDamageEventEffectSystem

void HandleDamageEventEffectSystem::Describe(engine::TypeBuilder<HandleDamageEventEffectSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleDamageEventEffectSystem::Place(engine::SystemPlace& p) {
  // The order matters: HitTickApplied and the health after the hits must be final before events
  // are picked here.
  p.In("HandleDamagePhaseSystemGroup").After("HandleDamageEventSystem");
  p.On(engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void HandleDamageEventEffectSystem::InjectFrom(engine::Scope& scope) {
  _isEnabled = scope.Get<IBattleSessionConfiguration>().IsStatusEffectsEnabled;
}
void HandleDamageEventEffectSystem::OnCreate() {
  // The system has one generator of its own, so unlike critical hits and dismemberment these rolls
  // can't be repeated from the event's seed.
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
}

void HandleDamageEventEffectSystem::OnUpdate() {
  if (!_isEnabled) return;
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  _hits.clear();
  for (DamageEvent& event : world.GetOrCreate<DamageEventSystem>().GetDamageEvents()) {
    const auto* health = world.Get<HealthState>(event.Target);
    // Takes hits applied in this tick whose target has survived them all. A character killed by a
    // later hit gets no effects from the earlier ones either.
    if (!event.IsPredicted && event.HitTickApplied == tick && health && health->Health > 0) _hits.push_back(&event);
  }
  // The order decides which hit gets which random number and which event of an explosion does the
  // pushing.
  std::ranges::stable_sort(_hits, ComesBefore);
  for (DamageEvent* event : _hits) Handle(*event);
}

void HandleDamageEventEffectSystem::Handle(DamageEvent& event) {
  auto* parts = GetWorld().Get<BodyPartsList>(event.Target);
  BodyPart* part = parts ? FindBodyPart(*parts, event.BodyPartId) : nullptr;
  if (!part) {
    // Targets without body parts are normal and pass silently; only a part that can't be found on
    // a body is logged. Either way the hit has no effects at all, not even a stun.
    if (parts && event.BodyPartId == -1)
      kLog.Error("[BodyPartsList] DamageEvent with empty or wrong body part");
    else if (parts)
      kLog.Error("[BodyPartsList] Part {0} doesn't have entity", event.BodyPartId);
    return;
  }
  TryApplyStatusEffects(event, *part);
  TryApplyStaminaBurnEffect(event);
  TryApplyKnockBackEffect(event);
  TryApplyStunEffect(event);
}

// Rolls whether the hit makes the body part leak or jam. Lucky rolls, below the assaulter's miracle threshold, count
// only once per cooldown.
void HandleDamageEventEffectSystem::TryApplyStatusEffects(DamageEvent& event, BodyPart& part) {
  engine::World& world = GetWorld();
  const net::GameTime& gameTime = world.Single<net::GlobalGameTime>()->Time;
  const items::DamageEffectData& effect = event.DamageEffectData;
  const int32_t assaulterId = GetPlayerIdOrNone(world, event.Assaulter);
  const bool isLogging = DamageEventSystem::IsDamageDebugEnabled();
  // Stands in when the assaulter has no miracle state: the thresholds are then its defaults, and a
  // tick written to it is lost on return.
  DamageEffectMiracle none;
  auto* found = world.Get<DamageEffectMiracle>(event.Assaulter);
  DamageEffectMiracle& miracle = found ? *found : none;

  const auto tryApply = [&](BodyPartStatus status, std::string_view name, bool isPossible, float chance,
                            float threshold) {
    // Drawn before the checks, so each attempt uses up exactly one number whether or not the
    // effect is possible.
    const float roll = _random.NextFloat();
    if (!isPossible || part.Has(status) || roll >= chance) return;
    // With a chance of 0.3 and a threshold of 0.05, a roll of 0.5 fails and 0.2 applies the
    // effect, while 0.03 applies it only if no cooldown is running.
    if (roll < threshold) {
      const float cooldown = GetMiracleCooldown(miracle, gameTime);
      if (cooldown > 0) {
        if (isLogging)
          kLog.Info(
              "[DamageEvent] World: {0}, Tick: {1}, miracle dropped value: {2} of {3} refused cause of cooldown: {4} "
              "with miracle threshold: {5} by playerId: {6}",
              world.Name(), gameTime.Tick, roll, name, cooldown, threshold, assaulterId);
        return;
      }
      // Leaks and jams share this tick, and leaks are tried first, so a lucky leak can start the
      // cooldown that refuses a lucky jam of the same hit.
      miracle.MiracleTriggeredTick = gameTime.Tick;
      if (isLogging)
        kLog.Info(
            "[DamageEvent] World: {0}, Tick: {1}, miracle dropped value: {2} of {3} triggered successfully with "
            "miracle "
            "threshold: {4} by playerId: {5}",
            world.Name(), gameTime.Tick, roll, name, threshold, assaulterId);
    }
    part.State.Status = part.State.Status | status;
    event.StatusApplied = event.StatusApplied | status;
    // The target has this component, since HandleDamageEventSystem stamps only events of
    // characters that have it.
    world.Get<DamageLastHit>(event.Target)->DamageHandled = true;
    if (isLogging)
      kLog.Info(
          "[DamageEvent] World: {0}, Tick: {1}, {2} applied with dropped value: {3}, to bodyPart: {4} by playerId: {5}",
          world.Name(), gameTime.Tick, name, roll, part.Id, assaulterId);
  };
  const auto* attributes = world.Get<CharacterAttributesState>(event.Target);
  const bool isFallOnLeg =
      event.DamageData.ImpactType == items::DamageImpactType::Fall && part.Type == items::BodyPartType::Leg;
  // The attribute counts only for falls that hit a leg; other hits jam with the plain chance.
  float jammedMultiplier = attributes && isFallOnLeg ? attributes->FallingLegsJammingChanceMultiplier : 1;
  float leakageMultiplier = 1;
  const auto* bot = world.Get<CharacterBotOwner>(event.Assaulter);
  const auto* botSettings = bot ? world.Get<AIControllerSettings>(bot->Value) : nullptr;
  // The settings of a bot change its chances only against targets that aren't bots themselves.
  if (botSettings && !world.Has<CharacterBotOwner>(event.Target)) {
    jammedMultiplier *= botSettings->JammedApplyChanceMultiplier;
    leakageMultiplier = botSettings->LeakageApplyChanceMultiplier;
  }
  // Armor that resisted the hit prevents a leak but not a jam. A jam in turn needs a part that
  // still works, while a disabled one can leak.
  tryApply(BodyPartStatus::Leaking, "LeakageEffect", effect.EnableLeakageEffect && !event.IsResistedByArmor,
           effect.LeakageChance * part.LeakageChanceMultiplier * leakageMultiplier,
           miracle.MiracleLeakageAppliedChanceThreshold);
  // The factors multiply: a chance of 0.4, a part multiplier of 0.5 and a jammed multiplier of 2
  // give 0.4 again.
  tryApply(BodyPartStatus::Jammed, "JammedEffect", effect.EnableJammedEffect && !part.IsDisabled(),
           effect.JammedChance * part.JammedChanceMultiplier * jammedMultiplier,
           miracle.MiracleJammedAppliedChanceThreshold);
}

void HandleDamageEventEffectSystem::TryApplyStaminaBurnEffect(const DamageEvent& event) {
  engine::World& world = GetWorld();
  const items::DamageEffectData& effect = event.DamageEffectData;
  const auto* state = world.Get<CharacterState>(event.Target);
  auto* legs = world.Get<LegsStaminaState>(event.Target);
  // Only a sprinting target loses stamina to a hit.
  if (!effect.EnableStaminaBurnEffect || !state || !legs || state->ControlModeType != ControlModeType::Sprint) return;
  // The loss falls off over the same distances as the damage. With a StaminaBurn of 20 and a
  // minimum of 10, halfway through the falloff it is 15.
  const float efficiency = DamageRules::CalculateDamageEfficiencyMultiplier(event.DamageData, event.Distance);
  const float amount = DamageRules::CalculateDamageFromDistance(effect.StaminaBurn, effect.MinStaminaBurn, efficiency);
  StaminaUtils::DecreaseLegsStaminaAmount(*legs, amount, event.Tick);
}

void HandleDamageEventEffectSystem::TryApplyKnockBackEffect(const DamageEvent& event) {
  engine::World& world = GetWorld();
  const items::KnockBackEffectSettingsData& settings = event.DamageEffectData.KnockBackEffectSettings;
  const auto* locomotion = world.Get<LocomotionState>(event.Target);
  auto* impact = world.Get<LocomotionImpactState>(event.Target);
  if (!event.DamageEffectData.EnableKnockBackEffect || !locomotion || !impact) return;
  // An explosion hits many parts of a body, but pushes it only once.
  const auto isOfSameBlow = [&](const DamageEvent* hit) {
    return std::tie(hit->Target, hit->Assaulter, hit->ProjectileId) ==
           std::tie(event.Target, event.Assaulter, event.ProjectileId);
  };
  // The search finds at least this event, because Handle runs only on entries of _hits, so there
  // is no test for the end. Only the first event with the same target, assaulter and projectile
  // goes on.
  if (*std::ranges::find_if(_hits, isOfSameBlow) != &event) return;
  const net::GameTime& gameTime = world.Single<net::GlobalGameTime>()->Time;
  const float efficiency = DamageRules::CalculateDamageEfficiencyMultiplier(event.DamageData, event.Distance);
  const float speed = settings.VelocityRange.Lerp01(efficiency);
  const float ticks = settings.DurationRange.Lerp01(efficiency) / gameTime.TickDuration;
  // A push without this duration ends within a tick.
  const float stopDuration = std::max(settings.StopDurationRange.Lerp01(efficiency), gameTime.TickInterval);
  // Turns the direction of the hit into the frame of the character's last input direction. Only x
  // and z are used, so the push is level.
  const engine::Vec3 direction = engine::Rotate(engine::Inverse(locomotion->LastInputDirection), event.Direction);
  // The fourth argument is the speed lost per unit of time: a speed of 6 and a stop duration of
  // 0.3 give 20. The push lasts until a tick counted from the hit, not from the current tick.
  LocomotionExtensions::AddImpact(*impact, {direction.x, direction.z}, speed, speed / stopDuration, event.Tick,
                                  event.Tick + static_cast<uint32_t>(engine::RoundHalfEven(ticks)));
}

void HandleDamageEventEffectSystem::TryApplyStunEffect(const DamageEvent& event) {
  engine::World& world = GetWorld();
  const items::StunEffectSettingsData& settings = event.DamageEffectData.StunEffectSettings;
  auto* state = world.Get<CharacterState>(event.Target);
  auto* predictedState = world.Get<CharacterPredictedState>(event.Target);
  if (!event.DamageEffectData.EnableStunEffect || !state || !predictedState) return;
  // Replaces what an earlier stun has blocked instead of adding to it.
  predictedState->BlockedAbilities = settings.BlockedAbilities;
  predictedState->IsRotationAllowed = settings.IsRotationAllowed;
  const float efficiency = DamageRules::CalculateDamageEfficiencyMultiplier(event.DamageData, event.Distance);
  // A near hit gets the end of the duration range, and one beyond the damage falloff its start.
  state->SetAction(CharacterBase::Action::StunPerforming, event.Tick, settings.DurationRange.Lerp01(efficiency));
}

// --- HandleBodyPartFallingDamageSystem

void HandleBodyPartFallingDamageSystem::Describe(engine::TypeBuilder<HandleBodyPartFallingDamageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleBodyPartFallingDamageSystem::Place(engine::SystemPlace& p) {
  p.In("HandleBodyPartDamagePhaseSystemGroup").On(engine::WorldKind::Server).NeedsServices();
  p.Requires<net::GlobalGameTime>();
}

void HandleBodyPartFallingDamageSystem::InjectFrom(engine::Scope& scope) {
  _isEnabled = scope.Get<IBattleSessionConfiguration>().IsStatusEffectsEnabled;
  // Keeps a pointer into the repository's data, which therefore has to outlive this system.
  _fallingDamageSettings =
      &scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting.FallingDamageSettings;
}

void HandleBodyPartFallingDamageSystem::OnCreate() {
  _random = engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks());
  _characters = NewQuery().All<LocomotionState, engine::Position, DamageByFallingState, MovementRequest>();
}

void HandleBodyPartFallingDamageSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    const LocomotionPhase phase = world.Get<LocomotionState>(character)->Phase;
    const engine::Vec3 position = world.Get<engine::Position>(character)->value;
    // Comes before the checks for _isEnabled and death, so characters leave the map properly with
    // status effects switched off, and dead ones are handled as well.
    if (phase == LocomotionPhase::InAir && CollisionCasts::IsBelowMap(world.Physics().Collisions(), position))
      return EndFallOutOfMap(character);
    if (!_isEnabled || world.Has<IsDeadState>(character)) return;
    const float y = position.y;
    DamageByFallingState& state = *world.Get<DamageByFallingState>(character);
    // While the phase lasts, the origin follows the highest point. A character that leaves the
    // ground at 10, rises to 12 and lands at 3 has fallen 9.
    if (phase == state.LastLocomotionPhase) {
      state.PreviousY = y;
      state.FallingOriginY = std::max(state.FallingOriginY, y);
      return;
    }
    state.LastLocomotionPhase = phase;
    if (phase == LocomotionPhase::InAir) {
      state.IsFalling = true;
      // PreviousY comes from the last tick before the character left the ground, because y may
      // already be lower in this one. Without an earlier tick the current height has to do.
      state.FallingOriginY = state.PreviousY.value_or(y);
    } else if (std::exchange(state.IsFalling, false)) {
      // Reached on the first tick out of the air. The exchange has cleared IsFalling, so a later
      // change between phases on the ground does no damage.
      ApplyDamageFromFalling(character, state.FallingOriginY - y);
    }
  });
}

void HandleBodyPartFallingDamageSystem::ApplyDamageFromFalling(Entity character, float fallingHeight) {
  engine::World& world = GetWorld();
  const auto* holder = world.Get<CharacterAttributesHolder>(character);
  const items::IReadOnlyAttributeHost* attributes = holder ? &holder->Value->AttributeHost : nullptr;
  // A character without attributes, or without this one, gets the neutral value, which leaves the
  // result as it is: 0 for an offset, 1 for a factor.
  const auto valueOf = [&](items::AttributeId id, float neutral) {
    return attributes ? attributes->TryGetFloatValue(id).value_or(neutral) : neutral;
  };

  // The offset can lessen the height or add to it, but never below 0. It picks the settings, while
  // event.Distance keeps the real height.
  const float height = std::max(0.0f, fallingHeight + valueOf(items::AttributeId::FallingDamageHeightOffset, 0));
  const auto* settings = _fallingDamageSettings->GetFallingDamageSettingsByHeight(height);
  // No settings for this height means that the fall does no harm.
  if (!settings) return;
  DamageEvent event = MakeHit(character, settings->DamageData);
  event.Distance = fallingHeight;
  event.DamageEffectData = settings->DamageEffect;
  items::DamageData& data = event.DamageData;
  const float depth = settings->FallingHeightRange.GetMultiplier(height);
  // With a minimum of 10, damage of 50, a depth of 0.25 and a factor of 0.5 this gives 10. Both
  // amounts are set alike so that ReduceDamageFromDistance can't change the result, as Distance
  // holds a height here.
  data.Damage = data.MinDamage = (data.MinDamage + (data.Damage - data.MinDamage) * depth) *
                                 valueOf(items::AttributeId::FallingDamageMultiplier, 1);
  event.DamageEffectData.JammedChance *= settings->JammedChanceMultiplierRange.Lerp01(depth);
  if (attributes && attributes->TryGetBooleanValue(items::AttributeId::FallingDamageNotLethalAbility).value_or(false)) {
    data.IsNotLethal = true;
    // Has to go as well, because for a target without body parts InstantKill takes all health
    // whatever IsNotLethal says.
    data.InstantKill = false;
  }
  // Each listed part gets an event of its own with the full damage, not a share of it. They have
  // the seed and tick in common.
  for (const int32_t bodyPartId : settings->BodyPartId) {
    event.BodyPartId = bodyPartId;
    Commands().Add(Commands().Create(), event);
  }
}

void HandleBodyPartFallingDamageSystem::EndFallOutOfMap(Entity character) {
  if (GetWorld().Has<IsDeadState>(character)) {
    // Without this component the character no longer matches _characters, so it isn't handled here
    // again.
    GetWorld().Remove<MovementRequest>(character);  // the body stays where it is
    return;
  }
  // IsMeleeDamage keeps the hit out of the reduction by distance. There is no amount of damage;
  // InstantKill alone makes HandleDamageEventSystem take the hit seriously.
  constexpr items::DamageData kDeadly{
      .InstantKill = true, .IsMeleeDamage = true, .IgnoreArmor = true, .ImpactType = items::DamageImpactType::Fall};
  Commands().Add(Commands().Create(), MakeHit(character, kDeadly));
}

// The character is its own assaulter, so KeepsAssaulter can put the fall down to whoever hurt it
// shortly before. The seed drawn here feeds the critical and dismemberment rolls of the hit.
DamageEvent HandleBodyPartFallingDamageSystem::MakeHit(Entity character, const items::DamageData& damage) {
  return {.Target = character,
          .Assaulter = character,
          .RandomSeed = _random.NextUInt(),
          .Tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick,
          .DamageData = damage};
}

}  // namespace battle
