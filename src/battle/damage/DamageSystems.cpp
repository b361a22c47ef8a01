/*
 * Turns damage events into lost health on servers, and hard landings into new damage events. An
 * update takes the event entities out of the world, groups them by target and runs the hits of a
 * living character through DamageRules, on its body parts if it has them, else on HealthState
 * itself. What happened is left in DamageLastHit, where HandleDeathServerSystem looks for it.
 * Falls are followed from update to update in DamageByFallingState and end in events, which
 * HandleDamageEventSystem, being first in the group, applies on its next run.
 */
#include "battle/damage/DamageSystems.h"

#include <algorithm>
#include <cmath>

#include "battle/character/CharacterAttributes.h"
#include "battle/damage/DamageRules.h"
#include "battle/session/BattleSession.h"
#include "battle/session/BattleSessionConfiguration.h"
#include "battle/statistics/StatisticsSystems.h"
#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/IAttributeHost.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger _logger = engine::Logger::Get("DamageSystem");

// Null until RegisterConfigVars has run. TakeEvents and Handle read them without a check, so
// registration has to come before the first hit.
core::ConfigVar* _enableLogs;
core::ConfigVar* _alwaysInstantKillEnabled;
core::ConfigVar* _botHasNoPower;

// An entity without a PlayerId gives -1, so a usage event can be written for an assaulter who
// isn't a player.
int32_t PlayerIdOf(const engine::World& world, Entity character) {
  const auto* playerId = world.Get<net::PlayerId>(character);
  return playerId ? playerId->Value : -1;
}

}  // namespace

void ProcessDamageSystemGroup::Describe(engine::TypeBuilder<ProcessDamageSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void ProcessDamageSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

// --- Hits

void HandleDamageEventSystem::Describe(engine::TypeBuilder<HandleDamageEventSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleDamageEventSystem::Place(engine::SystemPlace& p) {
  p.In("ProcessDamageSystemGroup").First().On(engine::WorldKind::Server).NeedsServices();
  // Handle dereferences the GlobalGameTime singleton unchecked and relies on this.
  p.Requires<net::GlobalGameTime>();
}

void HandleDamageEventSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  using Flag = core::ConfigVar::Flag;
  vars.RegisterConfigVar(_enableLogs, {"damage_system.enable_logs", "false", "Enables logging of damage system"});
  vars.RegisterConfigVar(_alwaysInstantKillEnabled,
                         {"damage_system.always_instant_kill_enabled", "false",
                          "Enables instant kill for all damage in tha game", Flag::SendToServer});
  vars.RegisterConfigVar(_botHasNoPower, {"damage_system.bot_has_no_power", "false", "Bots weapon deal only 1 damage",
                                          Flag::SendToServer});
}

void HandleDamageEventSystem::InjectFrom(engine::Scope& scope) {
  // In the unit of GameTime's TickInterval, since Handle divides one by the other.
  _lastHitKillTrackingDuration =
      scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting.LastHitKillTrackingDuration;
}

void HandleDamageEventSystem::OnCreate() {
  SystemBaseWithCommandBuffer::OnCreate();
  _hits = NewQuery().All<DamageEvent>();
  _characters = NewQuery().All<HealthState, DamageLastHit>().None<IsDeadState>();
}

void HandleDamageEventSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Cleared for characters without new hits too, or HandleDeathServerSystem would take an old hit
  // for one of this update.
  Each(_characters, [&](Entity character) {
    DamageLastHit& lastHit = *world.Get<DamageLastHit>(character);
    lastHit.DamageHandled = lastHit.DeathTriggered = false;
  });
  TakeEvents();
  // Walks the runs of equal targets that the sort in TakeEvents has made: with targets A, A, B the
  // first round hands both events of A to Handle, and the next begins at B.
  for (auto event = _damageEvents.begin(); event != _damageEvents.end();) {
    const Entity target = event->Target;
    const auto end =
        std::find_if(event, _damageEvents.end(), [&](const auto& other) { return other.Target != target; });
    // The events have already left the world, so those for the dead or for targets lacking these
    // components are dropped for good. Handle dereferences both components and counts on this
    // test.
    const auto* health = world.Get<HealthState>(target);
    if (health && health->Health > 0 && world.Has<DamageLastHit>(target) && !world.Has<IsDeadState>(target))
      Handle(target, {event, end});
    event = end;
  }
}

void HandleDamageEventSystem::TakeEvents() {
  engine::World& world = GetWorld();
  _damageEvents.clear();
  Each(_hits, [&](Entity entity) {
    DamageEvent& event = _damageEvents.emplace_back(*world.Get<DamageEvent>(entity));
    world.Destroy(entity);
    // Weakens only what bots do to others; among themselves they keep their full damage. Both ends
    // of the damage range get the same value.
    if (_botHasNoPower->BoolValue() && world.Has<CharacterBotOwner>(event.Assaulter) &&
        !world.Has<CharacterBotOwner>(event.Target)) {
      event.DamageData.Damage = event.DamageData.MinDamage = 0.1f;
      event.DamageData.IsNotLethal = true;
    }
    // Independent of the rule above: with both switches on, a bot's hit carries IsNotLethal and
    // InstantKill together.
    if (_alwaysInstantKillEnabled->BoolValue()) event.DamageData.InstantKill = true;
  });
  // Stable, so the hits of one character stay in the order in which they were collected.
  std::ranges::stable_sort(_damageEvents, {}, [](const DamageEvent& event) { return event.Target.index; });
}

// Applies the hits of one character in order and settles its overall health after the last one. An
// empty span of parts means a body of one piece, whose health is changed directly.
void HandleDamageEventSystem::Handle(Entity character, std::span<DamageEvent> events) {
  engine::World& world = GetWorld();
  const net::GameTime& gameTime = world.Single<net::GlobalGameTime>()->Time;
  HealthState& health = *world.Get<HealthState>(character);
  DamageLastHit& lastHit = *world.Get<DamageLastHit>(character);
  const auto* attributes = world.Get<CharacterAttributesState>(character);
  auto* partsList = world.Get<BodyPartsList>(character);
  const std::span<BodyPart> parts = partsList ? std::span(partsList->begin(), partsList->end()) : std::span<BodyPart>();

  DamageRules::HandleDamageContext context{.OverallHealth = health.Health};
  for (DamageEvent& event : events) {
    // With parts, LastDamageTick moves only after the loop, so three pellets of tick 500 all count
    // if it stood at 499. A body of one piece moves it at once, and the second pellet is skipped.
    if (event.Tick <= health.LastDamageTick) continue;  // it has been
    DamageRules::ReduceDamage(event, parts, attributes ? attributes->RadiationResistance : 0);
    const bool isDamaging = event.DamageReduced > 0 || event.DamageData.InstantKill;
    // A hit that was fully absorbed can't push out the assaulter of a damaging hit from the same
    // tick or a later one.
    if (!event.KeepExistingAssaulter() && (isDamaging || event.Tick > lastHit.DamageTick)) {
      lastHit.Assaulter = event.Assaulter;
      lastHit.Distance = event.Distance;
      lastHit.BodyPart = event.BodyPartId;
    }
    if (!isDamaging) continue;

    if (!parts.empty()) {
      DamageRules::HandleDamageEvent(parts, context, event);
    } else {
      DamageRules::HandleDamageEvent(health, context, event);
      health.LastDamageTick = event.Tick;  // one piece takes one hit of a tick
    }
    if (_enableLogs->BoolValue())
      _logger.Info("[DamageEvent] Damage applied: {0}, health: {1} -> {2}, death triggered: {3}",
                   context.DamageAmountPerTick, context.OverallHealth,
                   context.OverallHealth - context.DamageAmountPerTick, context.DeathTriggered);
    AddItemUsageEvent(event);
    if (!event.KeepExistingAssaulter()) {
      lastHit.AssaultingItemId = event.AssaultingItemId;
      lastHit.CartridgeTemplateId = event.CartridgeTemplateId;
      // Rounded up to whole ticks: a duration of 10 with an interval of 0.03 is 333.3, so 334, and
      // a hit at tick 1000 gives 1334.
      lastHit.TrackableDamageLastTick =
          event.Tick + static_cast<uint32_t>(std::ceil(_lastHitKillTrackingDuration / gameTime.TickInterval));
    }
    lastHit.DamageTick = event.Tick;
    lastHit.DamageHandled = true;
    lastHit.DeathTriggered = context.DeathTriggered;
    // Later hits must not take the kill from the one that brought it about.
    if (lastHit.DeathTriggered) break;
  }
  if (!lastHit.DamageHandled) return;

  health.LastDamageTick = lastHit.DamageTick;
  if (!parts.empty()) health.Health = DamageRules::CalculateOverallHealthForAllAliveParts(parts);
  // Has to follow the sum: the other parts may still hold health, but HandleDeathServerSystem
  // passes over characters with more than 0.
  if (lastHit.DeathTriggered) health.Health = 0;
}

void HandleDamageEventSystem::AddItemUsageEvent(const DamageEvent& event) {
  if (event.DamageData.IgnoreItemUsageStatistics || event.AssaultingItemId.IsEmpty()) return;
  // Recorded in the command buffer, so the event entity isn't created while Handle is working on
  // its components.
  Commands().Add(Commands().Create(), ItemUsageEvent{.PlayerId = PlayerIdOf(GetWorld(), event.Assaulter),
                                                     .ItemId = event.AssaultingItemId,
                                                     .SubItemTemplateId = event.CartridgeTemplateId,
                                                     .Count = 1});
}

// --- Falls

void HandleBodyPartFallingDamageSystem::Describe(engine::TypeBuilder<HandleBodyPartFallingDamageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void HandleBodyPartFallingDamageSystem::Place(engine::SystemPlace& p) {
  p.In("ProcessDamageSystemGroup").After("HandleDamageEventSystem").On(engine::WorldKind::Server).NeedsServices();
  p.Requires<net::GlobalGameTime>();
}

void HandleBodyPartFallingDamageSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  // Falls have no switch of their own; they hurt where status effects are enabled.
  _isEnabled = scope.Get<IBattleSessionConfiguration>().IsStatusEffectsEnabled;
  _fallingDamageSettings =
      &scope.Get<items::IGameplayConstantsDataRepository>().GetData().DamageSetting.FallingDamageSettings;
}

void HandleBodyPartFallingDamageSystem::OnCreate() {
  _characters = NewQuery().All<LocomotionState, engine::Position, DamageByFallingState>().None<IsDeadState>();
}

void HandleBodyPartFallingDamageSystem::OnUpdate() {
  if (!_isEnabled) return;
  engine::World& world = GetWorld();
  Each(_characters, [&](Entity character) {
    const LocomotionPhase phase = world.Get<LocomotionState>(character)->Phase;
    const float y = world.Get<engine::Position>(character)->value.y;
    DamageByFallingState& state = *world.Get<DamageByFallingState>(character);
    // While the phase lasts, the origin follows the highest point. Leaving a ledge at 10, rising
    // to 11 and landing at 3 makes a fall of 8.
    if (phase == state.LastLocomotionPhase) {
      state.PreviousY = y;
      state.FallingOriginY = std::max(state.FallingOriginY, y);
      return;
    }
    state.LastLocomotionPhase = phase;
    if (phase == LocomotionPhase::InAir) {
      state.IsFalling = true;
      // The height before take-off, as the first update in the air may already be lower. It also
      // discards the maximum gathered on the ground.
      state.FallingOriginY = state.PreviousY;
    } else if (std::exchange(state.IsFalling, false)) {
      ApplyDamageFromFalling(character, state.FallingOriginY - y);
    }
  });
}

// Creates one event for each body part that the settings name for this height. The character is
// its own assaulter, so a death from it can be told from a kill by somebody else.
void HandleBodyPartFallingDamageSystem::ApplyDamageFromFalling(Entity character, float fallingHeight) {
  engine::World& world = GetWorld();
  const BattleSession::Player* player = _battleSession->FindPlayer(PlayerIdOf(world, character));
  const items::IReadOnlyAttributeHost* attributes =
      player && player->Attributes ? &player->Attributes->GetAttributeHost() : nullptr;
  const auto valueOf = [&](items::AttributeId id, float neutral) {
    return attributes ? attributes->TryGetFloatValue(id).value_or(neutral) : neutral;
  };

  // The attribute can shorten the fall, but not below 0. Only the choice of settings and the depth
  // use this height; the event keeps the real one as its distance.
  const float height = std::max(0.0f, fallingHeight + valueOf(items::AttributeId::FallingDamageHeightOffset, 0));
  const auto* settings = _fallingDamageSettings->GetFallingDamageSettingsByHeight(height);
  if (!settings) return;
  DamageEvent event{.Target = character,
                    .Assaulter = character,
                    .RandomSeed = core::RandomUtils::CalculateRandomSeedFromTicks(),
                    .Tick = world.Single<net::GlobalGameTime>()->Time.Tick,
                    .Distance = fallingHeight,
                    .DamageData = settings->DamageData};
  items::DamageData& data = event.DamageData;
  const float depth = settings->FallingHeightRange.GetMultiplier(height);
  // With a range of 20 to 60, a depth of 0.25 and a multiplier of 0.5 this is (20 + 40 * 0.25) *
  // 0.5 = 15. Without attributes the multiplier is 1.
  data.Damage = data.MinDamage = (data.MinDamage + (data.Damage - data.MinDamage) * depth) *
                                 valueOf(items::AttributeId::FallingDamageMultiplier, 1);
  // InstantKill goes as well, because the settings may carry it and Handle lets such a hit through
  // whatever its damage.
  if (attributes && attributes->TryGetBooleanValue(items::AttributeId::FallingDamageNotLethalAbility).value_or(false)) {
    data.IsNotLethal = true;
    data.InstantKill = false;
  }
  // Each part gets the full damage, not a share of it.
  for (const int32_t bodyPartId : settings->BodyPartId) {
    event.BodyPartId = bodyPartId;
    world.Create(event);
  }
}

}  // namespace battle
