/*
 * Runs on the server after prediction and turns what happened in the tick into statistics,
 * experience and item wear. Systems either consume event entities or compare the state of
 * characters and weapons with what was counted before. That memory lives in components such as
 * HandledTag, DistanceMeter and WeaponUsageState, which the queries exclude to find entities not
 * yet taken up. Entities and components are added or destroyed through command buffers, so such
 * changes show only after playback. Services arrive through InjectFrom and must be there before
 * the first update.
 */
#include "battle/rules/statistics/StatisticsSystems.h"

#include <cmath>

#include "battle/rules/damage/Health.h"
#include "battle/rules/items/IItemsConditionManager.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

const engine::Logger kPositionLog = engine::Logger::Get("TrackPlayerPositionSystem");

// Set by RegisterConfigVars, which must run before TrackPlayerPositionSystem is created, since
// OnCreate dereferences it.
core::ConfigVar* _positionTimeout;

void InGroup(engine::SystemPlace& p) {
  p.In("StatisticsUpdateSystemGroup").On(engine::WorldKind::Server);
}

}  // namespace

void StatisticsUpdateSystemGroup::Describe(engine::TypeBuilder<StatisticsUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void StatisticsUpdateSystemGroup::Place(engine::SystemPlace& p) {
  // After prediction, so that the movement and deaths of this tick are there to be counted.
  // TrackPlayerPositionSystem reads the required game time.
  p.In("SimulationGroup")
      .After("AfterPredictionSystemGroup")
      .Before("TransformGroup")
      .On(engine::WorldKind::Server)
      .Requires<net::GlobalGameTime>();
}

// --- Used items

void TrackItemUsageSystem::Describe(engine::TypeBuilder<TrackItemUsageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void TrackItemUsageSystem::Place(engine::SystemPlace& p) {
  InGroup(p);
  p.NeedsServices();
}

void TrackItemUsageSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_serverExperienceManager, _eventManager);
  // Dropping earlier subscriptions first keeps a repeated injection from counting each dissection
  // twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::DissectItemEventArgs>(
      [this](const items::DissectItemEventArgs& eventArgs) {
        // Counted when the event is raised, not in OnUpdate. The item id is left empty, so the
        // template alone says what was used.
        _serverExperienceManager->HandleItemUsage(eventArgs.ActorPlayerId, UniqueId::Empty, eventArgs.ItemTemplateId,
                                                  UniqueId::Empty, 1);
      },
      this);
}

void TrackItemUsageSystem::OnCreate() {
  _usages = NewQuery().All<ItemUsageEvent>();
}

// The handler captures this system, so it must not outlive it. The manager is null if nothing was
// injected.
void TrackItemUsageSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void TrackItemUsageSystem::OnUpdate() {
  Each(_usages, [this](Entity entity) {
    const ItemUsageEvent& usage = *GetWorld().Get<ItemUsageEvent>(entity);
    _serverExperienceManager->HandleItemUsage(usage.PlayerId, usage.ItemId, usage.ItemTemplateId,
                                              usage.SubItemTemplateId, usage.Count);
    // Destroying the event makes it count once. It goes through the buffer because the query is
    // still being walked.
    Commands().Destroy(entity);
  });
}

// --- Kills

void TrackKilledEntitiesSystem::Describe(engine::TypeBuilder<TrackKilledEntitiesSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void TrackKilledEntitiesSystem::Place(engine::SystemPlace& p) {
  InGroup(p);
  p.NeedsServices();
}

void TrackKilledEntitiesSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void TrackKilledEntitiesSystem::OnCreate() {
  // Bots are not excluded, so a bot with a PlayerId counts as a victim.
  _killed = NewQuery().All<CharacterBase, DamageLastHit, net::PlayerId, IsDeadState>().None<HandledTag>();
}

void TrackKilledEntitiesSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_killed, [&](Entity victim) {
    // Tagged before the checks below, so that a death which earns nobody a kill is also dismissed
    // for good instead of being examined in every tick.
    Commands().Add(victim, HandledTag());
    const Entity assaulter = world.Get<DamageLastHit>(victim)->Assaulter;
    const auto* killerId = world.Get<net::PlayerId>(assaulter);
    // No kill is counted for a killer without a player id, for a suicide or for a bot. The return
    // leaves only the lambda, and the other victims are still handled.
    if (!killerId || assaulter == victim || world.Has<CharacterBotOwner>(assaulter)) return;
    if (meta::BattlePlayerStatistics* statistics = _battleSession->GetPlayerStatistics(killerId->Value))
      statistics->AddKilledPlayer(world.Get<net::PlayerId>(victim)->Value);
  });
}

// --- Distances

void TrackPassedDistanceSystem::Describe(engine::TypeBuilder<TrackPassedDistanceSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void TrackPassedDistanceSystem::Place(engine::SystemPlace& p) {
  InGroup(p);
  p.NeedsServices();
}

void TrackPassedDistanceSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _itemsConditionManager);
}

void TrackPassedDistanceSystem::OnCreate() {
  // A new character gets its meter through the command buffer, so it joins the other two queries
  // only after playback.
  _newCharacters = NewQuery().All<CharacterBase>().None<IsDeadState, DistanceMeter>();
  _movers = NewQuery().All<CharacterBase, MovementRequest, MoveResult, DistanceMeter>().None<IsDeadState>();
  _people = NewQuery().All<CharacterBase, net::PlayerId, DistanceMeter>().None<IsDeadState, CharacterBotOwner>();
}

void TrackPassedDistanceSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newCharacters, [this](Entity character) { Commands().Add(character, DistanceMeter()); });
  Each(_movers, [&](Entity character) {
    // Height is ignored: a move by (3, 5, 4) adds 5 metres, from 3 and 4. Lengths are summed tick
    // by tick, so walking there and back counts both ways.
    const engine::Vec3 way =
        world.Get<MoveResult>(character)->Position - world.Get<MovementRequest>(character)->StartPosition;
    world.Get<DistanceMeter>(character)->Distance += std::sqrt(way.x * way.x + way.z * way.z);
  });
  _timeToReport -= world.Time().delta;
  if (_timeToReport > 0) return;
  // Adding the period instead of assigning it carries the overrun forward: at -0.02 the next wait
  // is 0.98 seconds, which keeps the average at one second. As the timer starts at 0, the first
  // update with a positive delta already reports.
  _timeToReport += kHandlePeriod;
  Each(_people, [this](Entity character) { Report(character); });
}

void TrackPassedDistanceSystem::Report(Entity character) {
  const int32_t playerId = GetWorld().Get<net::PlayerId>(character)->Value;
  // Takes the distance and resets the meter in one step, so no metre is reported twice.
  const float distance = std::exchange(GetWorld().Get<DistanceMeter>(character)->Distance, 0.0f);
  if (meta::BattlePlayerStatistics* statistics = _battleSession->GetPlayerStatistics(playerId))
    statistics->AddDistance(distance);
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  // Null equipment ends the loop at once. Each worn item is charged the full distance, not a share
  // of it; empty slots and those for items that aren't worn are skipped.
  for (int32_t slot = 0; equipment && slot < equipment->SlotsCount(); ++slot) {
    const items::Item* item = equipment->GetItemFromSlot(slot);
    if (item && !equipment->IsSlotNonWearing(slot))
      _itemsConditionManager->DecreaseCondition(item->Id(), items::ConditionDecreaseType::Meters, distance);
  }
}

// --- Shots

void TrackWeaponUsageSystem::Describe(engine::TypeBuilder<TrackWeaponUsageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void TrackWeaponUsageSystem::Place(engine::SystemPlace& p) {
  InGroup(p);
  p.NeedsServices();
}

void TrackWeaponUsageSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_itemsConditionManager);
}

void TrackWeaponUsageSystem::OnCreate() {
  _newWeapons = NewQuery().All<Weapon, WeaponInterpolatedState>().None<WeaponUsageState>();
  _people = NewQuery().All<CharacterBase, CharacterState, WeaponLink>().None<IsDeadState, CharacterBotOwner>();
}

void TrackWeaponUsageSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newWeapons, [&](Entity weapon) {
    // Starts from the weapon's current FireTick, so that earlier shots aren't charged.
    Commands().Add(weapon, WeaponUsageState{world.Get<WeaponInterpolatedState>(weapon)->FireTick});
  });
  Each(_people, [&](Entity character) {
    const Entity weapon = world.Get<WeaponLink>(character)->Value;
    const auto* state = world.Get<WeaponInterpolatedState>(weapon);
    auto* counted = world.Get<WeaponUsageState>(weapon);
    // Shots are told apart by tick, so several in one tick cost one usage. With 120 counted and
    // FireTick at 123, one usage is charged and 123 is stored; nothing more follows until FireTick
    // rises again. What is held may lack either component, for example before the buffer has added
    // WeaponUsageState.
    if (!state || !counted || state->FireTick <= counted->LastFireTick) return;
    counted->LastFireTick = state->FireTick;
    // The wear goes to the item that the character has active, while the shot was found on the
    // weapon's entity.
    _itemsConditionManager->DecreaseCondition(world.Get<CharacterState>(character)->ActiveEquipmentId,
                                              items::ConditionDecreaseType::Usages, 1);
  });
}

// --- Positions

void TrackPlayerPositionSystem::Describe(engine::TypeBuilder<TrackPlayerPositionSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void TrackPlayerPositionSystem::Place(engine::SystemPlace& p) {
  InGroup(p);
}

void TrackPlayerPositionSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_positionTimeout, {"battle.game_mode.track_player_position_timeout", "30",
                                            "timeout between reports of player position on map"});
}

void TrackPlayerPositionSystem::OnCreate() {
  _players = NewQuery().All<CharacterBase, net::PlayerId, engine::Position>().None<IsDeadState>();
  // Read once, so a later change of the variable doesn't affect a running system.
  _reportTimeout = _positionTimeout->FloatValue();
}

void TrackPlayerPositionSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  const net::GameTime time = net::GlobalGameTimeProvider(GetWorld()).GetGameTime();
  // Measured from tick 0 at first, so the first report also waits for the full timeout.
  if (time.DurationSinceTick(_lastReportTick) < _reportTimeout) return;
  _lastReportTick = time.Tick;
  Each(_players, [&](Entity player) {
    // Living bots are reported too, marked as BOT.
    kPositionLog.Debug("Reporting player position (character={character};playerId={playerId};position={position})",
                       world.Has<CharacterBotOwner>(player) ? "BOT" : "HUMAN", world.Get<net::PlayerId>(player)->Value,
                       world.Get<engine::Position>(player)->value);
  });
}

}  // namespace battle
