/*
 * Decides on the server which exits each player may use, when they open, and who gets out.
 * ExitZoneAssignServerSystem gives a character its list of assignments once,
 * ExitZoneActivationServerSystem opens and closes exits and rechecks conditions when items change,
 * and ExitZoneCountdownServerSystem reads the result and times the characters inside. The list on
 * the character is the shared state: ConditionsAreMet says whether the exit works for that player,
 * AssigmentSent whether the client has been told of it. Opening and closing go through a command
 * buffer, so the exit's tag can lag behind a change just made.
 */
#include "battle/rules/zones/ExitZoneServerSystems.h"

#include <algorithm>

#include "battle/client/loading/SceneManager.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/events/ItemEvents.h"
#include "meta/guidance/GuidanceEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;
using engine::Vec3;
using Assignments = DynamicList<PlayerExitZoneAssigment>;

namespace {

const engine::Logger kLog = engine::Logger::Get("ExitZoneAssignServerSystem");

void SendAssigned(engine::World& world, engine::CommandBuffer& commands, Entity connection,
                  const PlayerExitZoneAssigment& assignment, bool isActive) {
  const ExitZone& zone = *world.Get<ExitZone>(assignment.ExitZoneEntity);
  engine::Call(
      commands,
      ExitZoneAssignedMessage{zone.UniqueId, zone.TimeToExit, zone.MainExit, isActive, assignment.ConditionsAreMet,
                              zone.ActiveZoneHighlightItemTemplateId, zone.DisabledZoneHighlightItemTemplateId},
      engine::To(connection));
}

// Gathers the items that the conditions of exits look at. The account's item is one of them: it knows level and quests.
void GatherItems(const BattleSession& session, const BattleSession::Player& player, std::vector<items::Item*>& all,
                 std::vector<items::Item*>& equipped) {
  const items::IAccountItemsProvider& provider = session.GetPlayerItemsProvider(player.Id);
  all.clear();
  equipped.clear();
  provider.GatherItems(all, true);
  provider.GatherItems(equipped, false);
  if (!player.AccountItem) return;
  all.push_back(player.AccountItem.get());
  equipped.push_back(player.AccountItem.get());
}

// Tells the player's client that the exit has changed. The first message is sent when the player's items meet the
// exit's conditions.
void SendChanged(engine::World& world, engine::CommandBuffer& commands, Entity character,
                 PlayerExitZoneAssigment& assignment, bool isActive) {
  const auto* connection = world.Get<net::PlayerConnection>(character);
  // Without a connection AssigmentSent stays as it was, so Resend can still catch up later.
  if (!connection || !connection->Value) return;
  // A client that knows the exit gets the short message, also when its conditions are no longer
  // met. An exit never sent and still not fitting is kept from the client.
  if (assignment.AssigmentSent) {
    const int32_t uniqueId = world.Get<ExitZone>(assignment.ExitZoneEntity)->UniqueId;
    engine::Call(commands, ExitZoneStatusChangedMessage{uniqueId, isActive, assignment.ConditionsAreMet},
                 engine::To(connection->Value));
  } else if (assignment.ConditionsAreMet) {
    SendAssigned(world, commands, connection->Value, assignment, isActive);
    assignment.AssigmentSent = true;
  }
}

}  // namespace

// --- Assignment of exits to players

void ExitZoneAssignServerSystem::Describe(engine::TypeBuilder<ExitZoneAssignServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ExitZoneAssignServerSystem::Place(engine::SystemPlace& p) {
  // Goes before the activation system, so assignments made here already get the status changes
  // that it sends in the same update.
  p.In("AfterPredictionSystemGroup").Before("ExitZoneActivationServerSystem").On(engine::WorldKind::Server);
  p.NeedsServices().Requires<net::GlobalGameTime, GameModeAccessPoint>();
}

void ExitZoneAssignServerSystem::InjectFrom(engine::Scope& scope) {
  _sceneManager = scope.TryGet<SceneManager>();
  scope.Get(_battleSession, _mapSettingsDataRepository);
}

void ExitZoneAssignServerSystem::OnCreate() {
  // Excluding Assignments makes this a one-time step for each character: AssignExits adds the
  // list, even an empty one.
  _characters = NewQuery().All<IsCharacterTag, net::PlayerId>().None<IsDeadState, CharacterBotOwner, Assignments>();
  _returned = NewQuery().All<ResendExitAssignmentTag, net::PlayerConnection, Assignments>();
  _zones = NewQuery().All<ExitZone, ExitZoneAssignedTag>();
}

void ExitZoneAssignServerSystem::OnUpdate() {
  Each(_characters, [this](Entity character) { AssignExits(character); });
  Each(_returned, [this](Entity character) { Resend(character); });
}

void ExitZoneAssignServerSystem::AssignExits(Entity character) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  const BattleSession::Player* player = _battleSession->FindPlayer(playerId);
  // No list is added here, so the character is tried again in the next update.
  if (!player || !player->Connection) return;
  if (!player->AccountItem) return kLog.Error("Can't find account item (playerId={playerId})", playerId);
  // Has to come before ChooseExits: FindPreset and IsCompatible read these two members and would
  // otherwise judge by the previous player's items.
  GatherItems(*_battleSession, *player, _allItems, _equippedItems);

  Assignments assignments;
  for (const Entity zone : ChooseExits(character, player->Connection)) {
    const bool fits = ExitZoneUtils::IsExitZoneConditionsAreMet(world, zone, _allItems, _equippedItems);
    // Both flags start equal: a fitting exit is sent at once, and one that doesn't fit waits
    // unsent until SendChanged finds its conditions met.
    const PlayerExitZoneAssigment& added = assignments.Add({zone, fits, fits});
    if (fits) SendAssigned(world, Commands(), player->Connection, added, world.Has<ExitZoneActiveTag>(zone));
  }
  world.Add(character, std::move(assignments));
}

void ExitZoneAssignServerSystem::Resend(Entity character) {
  engine::World& world = GetWorld();
  const Entity connection = world.Get<net::PlayerConnection>(character)->Value;
  // Keeps the tag, so the resend happens once there is a connection.
  if (!connection) return;
  Commands().Remove<ResendExitAssignmentTag>(character);
  for (PlayerExitZoneAssigment& assignment : *world.Get<Assignments>(character)) {
    assignment.AssigmentSent |= assignment.ConditionsAreMet;  // possibly met while the player was away
    // Covers exits whose conditions were met once and no longer are; the message carries the
    // current flag.
    if (assignment.AssigmentSent)
      SendAssigned(world, Commands(), connection, assignment, world.Has<ExitZoneActiveTag>(assignment.ExitZoneEntity));
  }
}

const meta::MapSettingsData::ExitZonePresetData* ExitZoneAssignServerSystem::FindPreset(
    const meta::MapSettingsData& map) const {
  // The first matching preset wins, so their order in the map's settings counts. A preset without
  // a requirement is never chosen.
  for (const auto& preset : map.ExitZoneOverrides)
    if (preset.UnlockRequirement &&
        preset.UnlockRequirement->IsCompatible(_equippedItems, items::FilterPolicy::WithAny))
      return &preset;
  return nullptr;
}

bool ExitZoneAssignServerSystem::IsCompatible(Entity exitZone) const {
  return UnlockRequirementsForEntity::IsCompatible(_allItems, exitZone, GetWorld());
}

// Chooses the character's exits: those of the map's preset, those with conditions that the player can meet, and as many
// others as the map allows, the farthest or those nearest to the spawn point.
std::vector<Entity> ExitZoneAssignServerSystem::ChooseExits(Entity character, Entity connection) const {
  engine::World& world = GetWorld();
  static const meta::MapSettingsData defaults;
  const Scene* scene = _sceneManager ? _sceneManager->CurrentScene() : nullptr;
  const std::string mapName = scene ? scene->Name : std::string();
  const meta::MapSettingsData* map = _mapSettingsDataRepository->TryGetDataByMapName(mapName);
  if (!map) {
    kLog.Error("No settings for map (battleSessionMapName={battleSessionMapName})", mapName);
    map = &defaults;
  }

  std::vector<Entity> primary, chosen;
  Each(_zones, [&](Entity zone) {
    if (!world.Has<ExitZoneActivateConditions>(zone)) primary.push_back(zone);
  });
  int32_t limit = map->MaxExitZonesPerPlayer;
  // A preset with ids replaces the map's limit. Without a count of its own the limit is 0, so its
  // listed exits aren't topped up with primary ones.
  if (const auto* preset = FindPreset(*map); preset && !preset->ExitZoneIds.empty()) {
    limit = preset->MaxActiveExitZonesCount.value_or(0);
    const std::vector<Entity> zones = _zones.ToList();
    for (const int32_t id : preset->ExitZoneIds) {
      const auto zone =
          std::ranges::find(zones, id, [&](Entity each) { return world.Get<ExitZone>(each)->ExitZoneId; });
      if (id != -1 && zone != zones.end() && std::ranges::count(chosen, *zone) == 0) chosen.push_back(*zone);
    }
  }
  // With a limit of 3 and 5 primary exits of which 2 fit, wanted is 2 and, without a preset,
  // missing is 2. With 2 exits from a preset, a limit of 3 and 4 fitting, missing is 1. If the
  // preset gave more than the limit, missing is negative and the loop below doesn't run.
  const auto fitting = std::ranges::count_if(primary, [this](Entity zone) { return IsCompatible(zone); });
  const auto wanted = std::max<int64_t>(fitting, primary.empty() ? 0 : 1);  // each player gets an exit
  const int64_t missing = std::min<int64_t>(limit, wanted) - std::ssize(chosen);
  // Added after missing is computed, so these exits with conditions don't use up places meant for
  // primary ones.
  Each(_zones, [&](Entity zone) {
    if (world.Has<ExitZoneActivateConditions>(zone) && IsCompatible(zone) && std::ranges::count(chosen, zone) == 0)
      chosen.push_back(zone);
  });

  const bool isNearest = map->ExitZonesAssignMode == meta::MapSettingsData::ExitZoneAssignMode::NearestToSpawn;
  const auto* spawnPoint = world.Get<SpawnPointLink>(connection);
  // Without a spawn point link the nearest mode measures from the character; the other mode always
  // does.
  const Vec3 origin = isNearest && spawnPoint ? spawnPoint->Position : world.Get<engine::Position>(character)->value;
  for (int64_t i = 0; i < missing; ++i) {
    Entity best;
    float bestDistance = 0;
    for (const Entity zone : primary) {
      if (!IsCompatible(zone) || std::ranges::count(chosen, zone) != 0) continue;
      const float distance = DistanceSquared(origin, engine::PoseOf(world, zone).position);
      // Each round keeps the best fitting exit that isn't chosen yet, and on equal distance the
      // later one replaces the earlier. Comparing squares gives the same order as distances: 3 and
      // 4 become 9 and 16.
      if (best && (isNearest ? distance > bestDistance : distance < bestDistance)) continue;
      best = zone;
      bestDistance = distance;
    }
    // Happens only when no primary exit fits, since missing is otherwise at most the number of
    // fitting exits still free. The list can't be empty here, because wanted would be 0 and the
    // loop wouldn't run.
    if (!best) best = primary.front();
    if (std::ranges::count(chosen, best) == 0) chosen.push_back(best);
  }
  return chosen;
}

// --- Opening and closing of exits

void ExitZoneActivationServerSystem::Describe(engine::TypeBuilder<ExitZoneActivationServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ExitZoneActivationServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("ExitZoneCountdownServerSystem").On(engine::WorldKind::Server);
  p.NeedsServices().Requires<net::GlobalGameTime, GameModeAccessPoint>();
}

void ExitZoneActivationServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
  // Clears earlier subscriptions, so a repeated injection doesn't make the handlers run twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<meta::ActivateExitZoneEventArgs>(
      [this](const meta::ActivateExitZoneEventArgs& eventArgs) {
        // Only noted here and applied in OnUpdate, which leaves the notes alone until the main
        // phase has started.
        _exitsToActivateByEvents.Set(eventArgs.UniqueId, eventArgs.IsActive);
      },
      this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>([this](const auto&) { _haveItemsChanged = true; }, this);
}

void ExitZoneActivationServerSystem::OnDestroy() {
  // The handlers capture this system's pointer, so they mustn't outlive it. The manager is null if
  // nothing was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void ExitZoneActivationServerSystem::OnCreate() {
  _timedZones = NewQuery().All<ExitZone, ExitZoneActivateByTimer>().None<ExitZoneActiveTag>();
  _zones = NewQuery().All<ExitZone>();
  _characters = NewQuery().All<Assignments, net::PlayerId>();
}

void ExitZoneActivationServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const IServerGameMode* gameMode = world.Single<GameModeAccessPoint>()->GameMode;
  if (!gameMode || !gameMode->IsMainPhaseStarted()) return;
  // Has to run before exits open, because it can't see those yet. SetActive tells all players whose items fit by now.
  if (std::exchange(_haveItemsChanged, false)) UpdateConditions();
  const float timePassed = world.Single<net::GlobalGameTime>()->Time.DurationSinceTick(gameMode->MainTimeStartTick());
  Each(_timedZones, [&](Entity zone) {
    if (timePassed < world.Get<ExitZoneActivateByTimer>(zone)->ActivationDelay) return;
    // Without the component the timer can't open the exit again after an event has closed it.
    Commands().Remove<ExitZoneActivateByTimer>(zone);
    SetActive(zone, true);
  });
  // Comes after the timers, so an event for an exit whose delay ends in the same update has the
  // last word.
  if (!_exitsToActivateByEvents.IsEmpty())
    Each(_zones, [&](Entity zone) {
      if (const bool* isActive = _exitsToActivateByEvents.Find(world.Get<ExitZone>(zone)->UniqueId))
        SetActive(zone, *isActive);
    });
  // Notes for ids that no exit has are dropped too.
  _exitsToActivateByEvents.Clear();
}

void ExitZoneActivationServerSystem::SetActive(Entity exitZone, bool isActive) {
  engine::World& world = GetWorld();
  if (isActive)
    Commands().Add(exitZone, ExitZoneActiveTag());
  else
    Commands().Remove<ExitZoneActiveTag>(exitZone);
  // Players whose conditions aren't met hear nothing now; when their conditions change later,
  // UpdateConditions sends them the exit's state of that time.
  Each(_characters, [&](Entity character) {
    auto* assignment = PlayerExitZoneAssigment::Find(world.Get<Assignments>(character), exitZone);
    if (assignment && assignment->ConditionsAreMet) SendChanged(world, Commands(), character, *assignment, isActive);
  });
}

void ExitZoneActivationServerSystem::UpdateConditions() {
  engine::World& world = GetWorld();
  std::vector<items::Item*> allItems, equippedItems;
  Each(_characters, [&](Entity character) {
    const BattleSession::Player* player = _battleSession->FindPlayer(world.Get<net::PlayerId>(character)->Value);
    if (!player) return;
    GatherItems(*_battleSession, *player, allItems, equippedItems);
    for (PlayerExitZoneAssigment& assignment : *world.Get<Assignments>(character)) {
      const Entity zone = assignment.ExitZoneEntity;
      const bool fits = ExitZoneUtils::IsExitZoneConditionsAreMet(world, zone, allItems, equippedItems);
      // Only a change is sent, in either direction: losing a needed item closes the exit for that
      // player.
      if (fits == assignment.ConditionsAreMet) continue;
      assignment.ConditionsAreMet = fits;
      SendChanged(world, Commands(), character, assignment, world.Has<ExitZoneActiveTag>(zone));
    }
  });
}

// --- Leaving the raid

void ExitZoneCountdownServerSystem::Describe(engine::TypeBuilder<ExitZoneCountdownServerSystem>& t) {
  t.Base<engine::System>();
}
void ExitZoneCountdownServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void ExitZoneCountdownServerSystem::OnCreate() {
  _zones = NewQuery().All<ExitZone, DynamicList<ExitCandidate>, DynamicList<InsideTriggerZone>>();
}

// Asks for all three: the exit is open, it is assigned to this character, and the conditions are
// met. Being inside isn't part of it; OnUpdate checks that.
bool ExitZoneCountdownServerSystem::CanLeave(Entity character, Entity exitZone) const {
  engine::World& world = GetWorld();
  const auto* assignment = PlayerExitZoneAssigment::Find(world.Get<Assignments>(character), exitZone);
  return world.Has<ExitZoneActiveTag>(exitZone) && assignment && assignment->ConditionsAreMet;
}

void ExitZoneCountdownServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_zones, [&](Entity zone) {
    auto& candidates = *world.Get<DynamicList<ExitCandidate>>(zone);
    const auto& inside = *world.Get<DynamicList<InsideTriggerZone>>(zone);
    // Runs backwards, so RemoveAt can't shift an entry that hasn't been looked at yet.
    for (int i = candidates.Count() - 1; i >= 0; --i) {
      const ExitCandidate candidate = candidates[i];
      // Leaving the zone, the exit's closing or lost conditions throw the start tick away, so a
      // return counts from zero.
      if (InsideTriggerZone::IndexOf(inside, candidate.Candidate) < 0 || !CanLeave(candidate.Candidate, zone))
        candidates.RemoveAt(i);
      else if (time.DurationSinceTick(candidate.LeaveCountdownStartTick) > world.Get<ExitZone>(zone)->TimeToExit)
        Commands().Add(Commands().Create(), GotOutEvent{candidate.Candidate});
    }
    // Newcomers start at the current tick. Those already listed keep their older tick, without
    // which the wait would never end.
    for (const InsideTriggerZone& one : inside) {
      const bool isKnown = std::ranges::count(candidates, one.Entity, &ExitCandidate::Candidate) != 0;
      if (!isKnown && CanLeave(one.Entity, zone)) candidates.Add({one.Entity, time.Tick});
    }
  });
}

}  // namespace battle
