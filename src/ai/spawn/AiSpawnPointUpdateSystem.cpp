/*
 * Decides when bots are spawned and turns each decision into a request entity for
 * AiCharacterSpawnSystem. Script events create requests directly, while OnUpdate goes over the
 * spawn points once per period during the main phase. Such a pass stamps the points whose bots are
 * alive, applies the results of earlier requests and then asks for new bots, each step relying on
 * what the earlier ones wrote to the points. Players who are ready for battle queue up at the
 * points, and a scheduled bot is made for the first in the queue.
 */
#include "ai/spawn/AiSpawnPointUpdateSystem.h"

#include "ai/agents/AiComponents.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "ai/spawn/SpawnRequests.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/session/SessionEvents.h"

namespace ai {

using battle::AIPlayerSpawnPoint;
using battle::TriggerByPlayerIdBuffer;
using core::UniqueId;
using engine::Entity;
using net::GameTime;

namespace {

const engine::Logger kLog = engine::Logger::Get("AiSpawnPointUpdateSystem");

// RegisterConfigVars sets these pointers. They are read without null checks, so registration has
// to come before the first event or update.
core::ConfigVar* _spawnEnabled;
core::ConfigVar* _spawnFromScriptingEnabled;
core::ConfigVar* _spawnFromSpreadsheetEnabled;
core::ConfigVar* _spawnPeriod;

// Measured from the start of the main phase, so once the delay has passed it no longer holds the
// point back. With a delay of 30, exactly 30 seconds is still too early.
bool IsTimeToSpawnBotFirstTime(const AIPlayerSpawnPoint& spawnPoint, const GameTime& time,
                               uint32_t mainPhaseStartTick) {
  return spawnPoint.FirstSpawnDelayInSeconds == 0 ||
         time.DurationSinceTick(mainPhaseStartTick) > static_cast<float>(spawnPoint.FirstSpawnDelayInSeconds);
}

// Tick 0 marks a point without a scheduled spawn so far or with a failed last request, which may
// spawn at once. The current tick means that its bot was seen in this pass. Otherwise the pause
// runs from the last pass that saw the bot: with a pause of 20 and a last sighting at second 100,
// the point is due after second 120. Without KeepBotAlive the bot isn't replaced.
bool IsTimeToSpawnBotAgain(const AIPlayerSpawnPoint& spawnPoint, const GameTime& time) {
  if (spawnPoint.LastBotAliveTick == 0) return true;
  if (spawnPoint.LastBotAliveTick == time.Tick || !spawnPoint.KeepBotAlive) return false;
  return time.DurationSinceTick(spawnPoint.LastBotAliveTick) > static_cast<float>(spawnPoint.SpawnPauseInSeconds);
}

}  // namespace

void AiSpawnPointUpdateSystem::Describe(engine::TypeBuilder<AiSpawnPointUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void AiSpawnPointUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AiInitializationSystemGroup")
      .First()
      .On(engine::WorldKind::Server)
      .NeedsServices()
      .Requires<net::GlobalGameTime, battle::GameModeAccessPoint>();
}

void AiSpawnPointUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  // This switch stops both ways of spawning; the next two stop one each.
  vars.RegisterConfigVar(_spawnEnabled,
                         {"ai.spawn_enabled", "true", "Enables AI spawning", core::ConfigVar::Flag::SendToServer});
  vars.RegisterConfigVar(_spawnFromScriptingEnabled,
                         {"ai.spawn_from_scripting_enabled", "true", "Enables spawn from scripts"});
  vars.RegisterConfigVar(_spawnFromSpreadsheetEnabled,
                         {"ai.spawn_from_spreadsheet_enabled", "true", "Enables spawn from spreadsheet"});
  vars.RegisterConfigVar(_spawnPeriod, {"ai.spawn_period", "1", "Specify AI spawning update time period in seconds"});
}

void AiSpawnPointUpdateSystem::InjectFrom(engine::Scope& scope) {
  _maxAliveBotsCount = scope.Get<items::IGameplayConstantsDataRepository>().GetData().AISettings.MaxCountOfAIPlayers;
  _sceneObjectManager = scope.TryGet<battle::ISceneObjectManager>();
  scope.Get(_eventManager);
  // Both handlers capture this, so OnDestroy must unsubscribe them by the same key, or events
  // would reach a destroyed system.
  _eventManager->Subscribe<meta::ReadyForBattleEventArgs>(
      [this](const auto& event) { OnReadyForBattleEventHandler(event); }, this);
  _eventManager->Subscribe<SpawnBotEventArgs>([this](const auto& event) { OnSpawnBotEventHandler(event); }, this);
}

void AiSpawnPointUpdateSystem::OnCreate() {
  _spawnPoints = NewQuery().All<AIPlayerSpawnPoint, TriggerByPlayerIdBuffer>();
  _results = NewQuery().All<AIPlayerSpawnPoint, TriggerByPlayerIdBuffer, AISpawnResultComponent>();
  // Also matches requests that have no character yet, since CreateSpawnRequest gives them this
  // component. Pending bots therefore count towards the limit and keep their spawn point stamped
  // as alive.
  _aliveBots = NewQuery().All<AIControllerComponent>();
}

void AiSpawnPointUpdateSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

// --- Event handlers

void AiSpawnPointUpdateSystem::OnReadyForBattleEventHandler(const meta::ReadyForBattleEventArgs& event) {
  // Only points that exist now get the player. The entry stays in the queue after a successful
  // spawn, so later bots of the point are made for the same player.
  Each(_spawnPoints, [&](Entity point) { GetWorld().Get<TriggerByPlayerIdBuffer>(point)->Add({event.PlayerId}); });
}

void AiSpawnPointUpdateSystem::OnSpawnBotEventHandler(const SpawnBotEventArgs& event) {
  // Script events obey these switches but skip the checks of TriggerSpawnPoints: the delay, the
  // pause and the limit on living bots.
  if (!_spawnEnabled->BoolValue() || !_spawnFromScriptingEnabled->BoolValue()) return;
  if (!_sceneObjectManager) return kLog.Warn("Can't spawn bot because SceneObjectManager is not initialized");
  const Entity spawnPoint = _sceneObjectManager->FindBotSpawnPoint(event.BotSpawnPointId);
  if (!spawnPoint) return kLog.Error("Can't find spawn point (SpawnPointId={SpawnPointId})", event.BotSpawnPointId);
  SpawnOverrides overrides{.BotPresetId = event.BotPresetId,
                           .AiSettingsId = event.OverrideAiSettingsId,
                           .IntroBehaviorId = event.OverrideIntroBehavior,
                           .IdleItemTemplateId = event.OverrideSpawnIdleItemTemplateId,
                           .FirstName = event.OverrideFirstName,
                           .LastName = event.OverrideLastName,
                           .BotAccountLevel = event.OverrideBotAccountLevel,
                           .IgnoreGuardAreaFromSpawnPoint = event.IgnoreGuardAreaFromSpawnPoint};
  if (const auto& position = event.OverridePosition)
    overrides.Position = engine::Vec3{position->X, position->Y, position->Z};
  if (const auto& angles = event.OverrideRotation)
    overrides.Rotation = engine::Quat::Euler(angles->X, angles->Y, angles->Z);
  if (!CreateSpawnRequest(spawnPoint, event.PlayerId, event.Tags, overrides))
    kLog.Error("Can't create request for ai character spawn (BotPresetId={BotPresetId};SpawnPointId={SpawnPointId})",
               event.BotPresetId, event.BotSpawnPointId);
}

// Checks the point before recording the first command, so a false result leaves no half-built
// request behind.
bool AiSpawnPointUpdateSystem::CreateSpawnRequest(Entity spawnPointEntity, int32_t triggeredByPlayerId,
                                                  std::span<const int32_t> playerTags,
                                                  const SpawnOverrides& overrides) {
  const engine::World& world = GetWorld();
  const auto* point = world.Get<AIPlayerSpawnPoint>(spawnPointEntity);
  if (!point || !world.Get<engine::Position>(spawnPointEntity)) {
    kLog.Error("Spawn point is incorrect, required components are missing");
    return false;
  }
  const auto resolve = [](const UniqueId& wanted, const UniqueId& usual) { return wanted.IsEmpty() ? usual : wanted; };
  const engine::Pose pose = engine::PoseOf(world, spawnPointEntity);
  const engine::Vec3 position = overrides.Position.value_or(pose.position);
  const engine::Quat rotation = overrides.Rotation.value_or(pose.rotation);
  // LastSpawnTick returns to 0 when a request fails, so a failed first attempt doesn't use up the
  // special idle state.
  const bool isIdleStateOver = point->ApplyIdleStateForFirstSpawnOnly && point->LastSpawnTick != 0;

  const Entity request = Commands().Create();
  AIControllerComponent controller;
  controller.SpawnPointEntity = spawnPointEntity;
  controller.SpawnPosition = position;
  controller.SpawnRotation = rotation;
  controller.SpawnLookDirection = engine::Rotate(pose.rotation, engine::Vec3::Forward());
  controller.IdleItemTemplateId = resolve(overrides.IdleItemTemplateId, point->IdleItemTemplateId);
  controller.DefaultIdleState = isIdleStateOver ? AiIdleState::Default : point->SpawnIdleState;
  Commands().Add(request, controller);
  Commands().Add(request, AIWeaponState());
  AISpawnRequest wish;
  // Has no fallback to the point: an empty id makes AiCharacterSpawnSystem choose a preset by the
  // player's items.
  wish.BotPresetId = overrides.BotPresetId;
  wish.OverrideAiSettingsId = resolve(overrides.AiSettingsId, point->OverrideAiSettingsId);
  wish.OverrideIntroBehaviorId = resolve(overrides.IntroBehaviorId, point->OverrideIntroBehaviorId);
  wish.OverrideFirstName = core::LocalizedTableEntry::New(overrides.FirstName);
  wish.OverrideLastName = core::LocalizedTableEntry::New(overrides.LastName);
  wish.OverrideBotAccountLevel = overrides.BotAccountLevel;
  wish.OverridePositionAndRotation = overrides.Position || overrides.Rotation;
  wish.OverridePosition = position;
  wish.OverrideRotation = rotation;
  wish.IgnoreGuardAreaFromSpawnPoint = overrides.IgnoreGuardAreaFromSpawnPoint;
  wish.TriggeredByPlayerId = triggeredByPlayerId;
  Commands().Add(request, wish);
  // Added even without tags, because the query of AiCharacterSpawnSystem requires the list and
  // would otherwise never match the request.
  PlayerTagsList& tags = Commands().AddList<PlayerTag>(request);
  for (const int32_t tag : playerTags) tags.Add({tag});
  return true;
}

// --- Scheduled spawning

void AiSpawnPointUpdateSystem::OnUpdate() {
  if (!_eventManager || !_spawnEnabled->BoolValue() || !_spawnFromSpreadsheetEnabled->BoolValue()) return;
  const battle::IServerGameMode* gameMode = battle::GameModeAccessPoint::TryGetGameMode(GetWorld());
  if (!gameMode || !gameMode->IsMainPhaseStarted()) return;
  const GameTime time = GetWorld().Single<net::GlobalGameTime>()->Time;
  if (time.DurationSinceTick(_lastCountingTick) < _spawnPeriod->FloatValue()) return;
  // Stored only when a pass goes ahead, so the time of skipped updates adds up until the period is
  // reached.
  _lastCountingTick = time.Tick;
  // Has to run before TriggerSpawnPoints, where a living bot is recognized by LastBotAliveTick
  // being equal to this very tick.
  TrackSpawnedBotsAlive(time.Tick);
  HandleSpawnResults();
  TriggerSpawnPoints(time, gameMode->MainTimeStartTick());
}

void AiSpawnPointUpdateSystem::TrackSpawnedBotsAlive(uint32_t tick) {
  Each(_aliveBots, [&](Entity bot) {
    const Entity spawnPoint = GetWorld().Get<AIControllerComponent>(bot)->SpawnPointEntity;
    if (auto* point = GetWorld().Get<AIPlayerSpawnPoint>(spawnPoint)) point->LastBotAliveTick = tick;
  });
}

// A failure moves the point on to its next player without a pause. With the queue 3, 5 and a
// failure for 3, player 5 remains and can be tried in the same pass. If 5 fails too, the queue is
// empty and the tag holds the point until another player is ready.
void AiSpawnPointUpdateSystem::HandleSpawnResults() {
  Each(_results, [&](Entity entity) {
    const AISpawnResultComponent result = *GetWorld().Get<AISpawnResultComponent>(entity);
    AIPlayerSpawnPoint& point = *GetWorld().Get<AIPlayerSpawnPoint>(entity);
    if (!result.IsSucceed) {
      TriggerByPlayerIdBuffer& players = *GetWorld().Get<TriggerByPlayerIdBuffer>(entity);
      // The front can differ from the player of the result, for example when the request went out
      // with -1 and a player joined meanwhile. That player stays in the queue.
      if (!players.IsEmpty() && players[0].PlayerId == result.TriggeredByPlayerId) players.RemoveAt(0);
      point.LastSpawnTick = point.LastBotAliveTick = 0;
      GetWorld().Add(entity, AIWaitingForNewPlayerTag());  // at once: TriggerSpawnPoints reads it
    }
    point.IsBotSpawnRequested = false;
    GetWorld().Remove<AISpawnResultComponent>(entity);
  });
}

void AiSpawnPointUpdateSystem::TriggerSpawnPoints(const GameTime& time, uint32_t mainPhaseStartTick) {
  int32_t aliveBotsCount = 0;
  Each(_aliveBots, [&](Entity) { ++aliveBotsCount; });
  if (aliveBotsCount >= _maxAliveBotsCount) return;
  Each(_spawnPoints, [&](Entity entity) {
    AIPlayerSpawnPoint& point = *GetWorld().Get<AIPlayerSpawnPoint>(entity);
    if (point.IsBotSpawnRequested || !IsTimeToSpawnBotFirstTime(point, time, mainPhaseStartTick) ||
        !IsTimeToSpawnBotAgain(point, time))
      return;
    const TriggerByPlayerIdBuffer& players = *GetWorld().Get<TriggerByPlayerIdBuffer>(entity);
    // An empty queue alone doesn't stop a point: the request goes out with -1. Only after a
    // failure does the tag make it wait.
    if (players.IsEmpty() && GetWorld().Has<AIWaitingForNewPlayerTag>(entity)) return;
    if (!players.IsEmpty()) Commands().Remove<AIWaitingForNewPlayerTag>(entity);
    // Comes before the ticks are updated, because CreateSpawnRequest reads LastSpawnTick to
    // recognize a first spawn. If it fails, the ticks stay as they are and the point is considered
    // again in the next pass.
    if (!CreateSpawnRequest(entity, players.IsEmpty() ? -1 : players[0].PlayerId, {}, {})) return;
    point.IsBotSpawnRequested = true;
    point.LastSpawnTick = point.LastBotAliveTick = time.Tick;
  });
}

}  // namespace ai
