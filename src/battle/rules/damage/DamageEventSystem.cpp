/*
 * Turns the hits of a tick into a list of prepared damage events and fixes the order in which the
 * damage groups work on them. DamageEventSystem comes first: it drops old events, adjusts each new
 * one in place, copies it to the list and collects the targets. The later groups prepare armor,
 * apply damage, handle body parts and deaths and send messages, before a command point destroys
 * the event entities. The config variables must be registered before ApplyConfiguration copies
 * them into a world's settings, which DamageEventSystem requires.
 */
#include "battle/rules/damage/DamageEventSystem.h"

#include <algorithm>

#include "battle/rules/damage/Armor.h"
#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("DamageSystem");

// These are null until RegisterConfigVars has run, and ApplyConfiguration and IsDamageDebugEnabled
// dereference them without a check. All worlds of the process share them, while each world has its
// own DamageSystemSettings.
core::ConfigVar* _enableLogs;
core::ConfigVar* _alwaysDismemberEnabled;
core::ConfigVar* _alwaysInstantKillEnabled;
core::ConfigVar* _alwaysInterpolatedDeathEnabled;
core::ConfigVar* _deathPredictionEnabled;
core::ConfigVar* _botHasNoPower;
core::ConfigVar* _predictedDeathTickTolerance;
core::ConfigVar* _predictedDeathRollbackTicks;
core::ConfigVar* _deathAnimationRandomizerRange;
core::ConfigVar* _damageHitsFromClientEnabled;

}  // namespace

int32_t GetPlayerIdOrNone(const engine::World& world, Entity character) {
  const auto* playerId = world.Get<net::PlayerId>(character);
  // The same -1 travels in RemoteDamageEventMessage, and both its sender and its receiver compare
  // with it, so it can't be changed here alone.
  return playerId ? playerId->Value : -1;
}

// --- System groups

void ProcessDamageSystemGroup::Describe(engine::TypeBuilder<ProcessDamageSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter).Mark(net::kPerformanceMeter);
}
void ProcessDamageSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("ProjectilesSimulationSystemGroup");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server);
}
void PrepareDamageSystemGroup::Describe(engine::TypeBuilder<PrepareDamageSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void PrepareDamageSystemGroup::Place(engine::SystemPlace& p) {
  p.In("ProcessDamageSystemGroup").After("DamageEventSystem").Before("HandleDamageSystemGroup");
}
void HandleDamageSystemGroup::Describe(engine::TypeBuilder<HandleDamageSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void HandleDamageSystemGroup::Place(engine::SystemPlace& p) {
  p.In("ProcessDamageSystemGroup").Last();
}
void HandleDamagePhaseSystemGroup::Describe(engine::TypeBuilder<HandleDamagePhaseSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void HandleDamagePhaseSystemGroup::Place(engine::SystemPlace& p) {
  p.In("HandleDamageSystemGroup").First();
}
void HandleBodyPartDamagePhaseSystemGroup::Describe(engine::TypeBuilder<HandleBodyPartDamagePhaseSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void HandleBodyPartDamagePhaseSystemGroup::Place(engine::SystemPlace& p) {
  // Both constraints are needed. HandleDeathPhaseSystemGroup only asks to run after
  // HandleDamagePhaseSystemGroup, so it is the Before here that puts body parts ahead of deaths.
  p.In("HandleDamageSystemGroup").After("HandleDamagePhaseSystemGroup").Before("HandleDeathPhaseSystemGroup");
}
void HandleDeathPhaseSystemGroup::Describe(engine::TypeBuilder<HandleDeathPhaseSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void HandleDeathPhaseSystemGroup::Place(engine::SystemPlace& p) {
  p.In("HandleDamageSystemGroup").After("HandleDamagePhaseSystemGroup");
}
void ProcessMessageSystemGroup::Describe(engine::TypeBuilder<ProcessMessageSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void ProcessMessageSystemGroup::Place(engine::SystemPlace& p) {
  p.In("HandleDamageSystemGroup").After("HandleDeathPhaseSystemGroup");
}
void EndProcessDamageEntityCommandBufferSystem::Describe(
    engine::TypeBuilder<EndProcessDamageEntityCommandBufferSystem>& t) {
  t.Base<engine::CommandPoint>();
}
void EndProcessDamageEntityCommandBufferSystem::Place(engine::SystemPlace& p) {
  // Must stay behind the messages: DamageEventSystem records the destruction of the hits for this
  // point, and DamageEventReplicationSystem still has to find them in ProcessMessageSystemGroup.
  p.In("HandleDamageSystemGroup").After("ProcessMessageSystemGroup");
}

// --- DamageSystemConfigurator

void DamageSystemConfigurator::RegisterConfigVars(core::ConfigVarManager& vars) {
  using Flag = core::ConfigVar::Flag;
  // The defaults below are the same as the initializers in DamageSystemSettings; change both
  // together. Only the logging switch has no field there.
  vars.RegisterConfigVar(_enableLogs, {"damage_system.enable_logs", "false", "Enables logging of damage system"});
  vars.RegisterConfigVar(_alwaysDismemberEnabled, {"damage_system.always_dismember_enabled", "false",
                                                   "Enables always dismember body part on death", Flag::SendToServer});
  vars.RegisterConfigVar(_alwaysInstantKillEnabled,
                         {"damage_system.always_instant_kill_enabled", "false",
                          "Enables instant kill for all damage in tha game", Flag::SendToServer});
  vars.RegisterConfigVar(_alwaysInterpolatedDeathEnabled, {"damage_system.always_interpolated_death_enabled", "true",
                                                           "Enables running death always from server"});
  vars.RegisterConfigVar(_deathPredictionEnabled, {"damage_system.death_prediction_enabled", "false",
                                                   "Enables death prediction by client", Flag::SendToServer});
  vars.RegisterConfigVar(_botHasNoPower, {"damage_system.bot_has_no_power", "false", "Bots weapon deal only 1 damage",
                                          Flag::SendToServer});
  vars.RegisterConfigVar(_predictedDeathTickTolerance,
                         {"damage_system.predicted_death_tick_tolerance", "1",
                          "Set death tick tolerance predicted by client", Flag::SendToServer});
  vars.RegisterConfigVar(
      _predictedDeathRollbackTicks,
      {"damage_system.predicted_death_rollback_ticks", "15",
       "Set the tick interval for which prediction will wait for death confirmation", Flag::SendToServer});
  vars.RegisterConfigVar(_deathAnimationRandomizerRange,
                         {"damage_system.death_animation_randomizer_range", "100",
                          "Set max value (excluded) of death animation randomizer", Flag::SendToServer});
  vars.RegisterConfigVar(_damageHitsFromClientEnabled, {"damage_system.damage_hits_from_client_enabled", "true",
                                                        "Enables damage hit registration from client"});
}

void DamageSystemConfigurator::ApplyConfiguration(engine::World& world) {
  // A snapshot: a variable that changes later doesn't reach this world until the next call. The
  // logging switch is left out because IsDamageDebugEnabled reads its variable directly. The
  // rollback ticks must not be negative, since the cast would turn -1 into 4294967295.
  world.SetSingle(DamageSystemSettings{
      .AlwaysDismemberEnabled = _alwaysDismemberEnabled->BoolValue(),
      .AlwaysInstantKillEnabled = _alwaysInstantKillEnabled->BoolValue(),
      .AlwaysInterpolatedDeathEnable = _alwaysInterpolatedDeathEnabled->BoolValue(),
      .DeathPredictionEnabled = _deathPredictionEnabled->BoolValue(),
      .ReduceDamageFromBots = _botHasNoPower->BoolValue(),
      .PredictedDeathTickTolerance = _predictedDeathTickTolerance->IntValue(),
      .PredictedDeathConfirmationTicks = static_cast<uint32_t>(_predictedDeathRollbackTicks->IntValue()),
      .DeathAnimationRandomizerRange = _deathAnimationRandomizerRange->IntValue(),
      .DamageHitsFromClientEnabled = _damageHitsFromClientEnabled->BoolValue()});
}

// --- DamageEventSystem

void DamageEventSystem::Describe(engine::TypeBuilder<DamageEventSystem>& t) {
  t.Base<engine::System>();
}
void DamageEventSystem::Place(engine::SystemPlace& p) {
  p.In("ProcessDamageSystemGroup").First().On(engine::WorldKind::Client, engine::WorldKind::Server);
  // OnUpdate dereferences both singletons without a null check and relies on this line for that.
  p.Requires<net::GlobalGameTime>().Requires<DamageSystemSettings>();
}

bool DamageEventSystem::IsDamageDebugEnabled() {
  return _enableLogs->BoolValue();
}

void DamageEventSystem::OnCreate() {
  _hits = NewQuery().All<DamageEvent>();
}

void DamageEventSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t seenTick = world.Single<net::GlobalGameTime>()->Time.InterpolationTick;
  const DamageSystemSettings settings = *world.Single<DamageSystemSettings>();
  // Events that aren't predicted stay in the list for one update. With seenTick 100, a predicted
  // hit of tick 100 stays and one of tick 99 goes. Events that stay are not prepared again,
  // because only event entities go through Prepare; a second pass would reduce their damage by
  // distance twice.
  std::erase_if(_damageEvents, [&](const DamageEvent& event) { return !event.IsPredicted || event.Tick < seenTick; });
  Each(_hits, [&](Entity entity) {
    // A reference, so that Prepare changes the entity itself, which DamageImpactUpdateSystem and
    // DamageEventReplicationSystem read later in the update. The list gets a copy of the result,
    // and from then on a change to one doesn't show in the other.
    DamageEvent& event = *world.Get<DamageEvent>(entity);
    Prepare(event, settings);
    _damageEvents.push_back(event);
    Commands().Destroy(entity);  // takes effect after DamageEventReplicationSystem has read the event
  });
  // Rebuilt from the whole list, so the targets of predicted hits from earlier updates are
  // included. Hits on A, B and A again give A, B; hits without a target add nothing. An event that
  // another system adds to the list later doesn't change the targets of this update.
  _targets.clear();
  for (const DamageEvent& event : _damageEvents)
    if (event.Target && std::ranges::find(_targets, event.Target) == _targets.end()) _targets.push_back(event.Target);
}

// Works in a fixed order: distance, then the overrides from the settings, then armor, attributes
// and immortality, which get the damage that is left. Must run once for each event, because it
// overwrites the values that it starts from.
void DamageEventSystem::Prepare(DamageEvent& event, const DamageSystemSettings& settings) {
  engine::World& world = GetWorld();
  // Kept for the log alone, which shows the numbers before and after the distance rule.
  const items::DamageData before = event.DamageData;
  items::DamageData& data = event.DamageData;
  DamageRules::ReduceDamageFromDistance(event);
  if (!data.IsMeleeDamage && IsDamageDebugEnabled())
    kLog.Info(
        "[DamageEvent] World: {0}, Tick: {1}, incoming damage reduced by distance: {2} damage: {3} -> {4}, armor "
        "damage: {5} -> {6}, damage through armor: {7} -> {8} by playerId: {9}, projectileId: {10}",
        world.Name(), event.Tick, event.Distance, before.Damage, data.Damage, before.ArmorDamage, data.ArmorDamage,
        before.ArmorPenetratedDamage, data.ArmorPenetratedDamage, GetPlayerIdOrNone(world, event.Assaulter),
        event.ProjectileId);
  // Applies when a bot hits an existing target that is not a bot; bots still hurt each other in
  // full. A hit of 35 becomes 0.1 and can't kill, but its armor damage and penetrated damage keep
  // their values.
  if (settings.ReduceDamageFromBots && world.Has<CharacterBotOwner>(event.Assaulter) && world.Exists(event.Target) &&
      !world.Has<CharacterBotOwner>(event.Target)) {
    data.Damage = 0.1f;
    data.IsNotLethal = true;
    event.DamageEffectData.EnableJammedEffect = event.DamageEffectData.EnableLeakageEffect =
        event.DamageEffectData.EnableKillFromDismemberEffect = false;
  }
  // Doesn't undo the bot rule above: with both settings on, a bot's hit on a player carries
  // InstantKill as well as IsNotLethal.
  if (settings.AlwaysInstantKillEnabled) data.InstantKill = true;
  // Has to follow every line here that sets Damage, or DamageReduced would start from an outdated
  // number. Damage itself is what clients are told, while DamageReduced decides whether a
  // radiation hit is reported at all.
  event.DamageReduced = data.Damage;
  // Get gives null for a component that the target lacks, so DetectArmorHit has to accept null for
  // both. The two rules below are skipped instead when their component is missing.
  ArmorUtils::DetectArmorHit(event, world.Get<ArmorLinks>(event.Target), world.Get<ArmorsList>(event.Target));
  if (const auto* attributes = world.Get<CharacterAttributesState>(event.Target))
    DamageRules::ReduceDamageFromAttributes(event, attributes->RadiationResistance);
  if (const auto* parts = world.Get<BodyPartsList>(event.Target))
    DamageRules::ReduceDamageFromImmortality(event, {parts->begin(), parts->end()});
}

}  // namespace battle
