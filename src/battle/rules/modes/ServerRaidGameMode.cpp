/*
 * Runs a raid on the server as a state machine: it waits for human players, then goes through
 * countdown, main time and extra time to shutdown. Entering a timed phase first sets the phase
 * timer and then announces the phase; each Update checks whether the current phase may end. The
 * config variables must be registered before a mode is constructed, and InitializeFrom must run
 * before the first Update, since the phase checks use the world and the session that it stores.
 */
#include "battle/rules/modes/ServerRaidGameMode.h"

#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventBus.h"
#include "core/utils/CheckUtils.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "meta/maps/MapSettingsData.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/time/GameTime.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerRaidGameMode");

core::ConfigVar* _countdownVar;
core::ConfigVar* _shutdownVar;
core::ConfigVar* _mainTimeVar;
core::ConfigVar* _extraTimeVar;

// Zero and negative settings leave the choice to the map: -1 with a map value of 1200 gives 1200,
// while a setting of 600 gives 600.
float ValueOr(const core::ConfigVar& duration, float ofMap) {
  return duration.FloatValue() > 0 ? duration.FloatValue() : ofMap;
}

}  // namespace

void ServerRaidGameMode::RegisterConfigVars(core::ConfigVarManager& vars) {
  // The constructor dereferences these pointers, so registration has to come first. The countdown
  // doesn't go through ValueOr, so its 0 is a real length: that phase is over at its first check.
  vars.RegisterConfigVar(_countdownVar, {"battle.game_mode.countdown_phase_duration", "0",
                                         "Duration of initialization phase before battle"});
  vars.RegisterConfigVar(_shutdownVar,
                         {"battle.game_mode.shutdown_phase_duration", "10",
                          "Duration of game mode finalization, after all players have been disconnected"});
  vars.RegisterConfigVar(_mainTimeVar, {"battle.game_mode.main_time_phase_duration", "-1",
                                        "Duration of main time phase where players shoot each other"});
  vars.RegisterConfigVar(_extraTimeVar, {"battle.game_mode.extra_time_phase_duration", "-1",
                                         "Duration of extra time phase where players are takes periodic damage"});
}

ServerRaidGameMode::ServerRaidGameMode(const meta::MapSettingsData& mapSettings, core::IEventPublisher& eventManager,
                                       bool canShutdownIfIdle)
    : _mapSettings(mapSettings),
      _eventManager(eventManager),
      _canShutdownIfIdle(canShutdownIfIdle),
      _phaseDurations{{Phase::Countdown, _countdownVar->FloatValue()},
                      {Phase::MainTime, ValueOr(*_mainTimeVar, mapSettings.MainTimePhaseDuration)},
                      {Phase::ExtraTime, ValueOr(*_extraTimeVar, mapSettings.ExtraTimePhaseDuration)},
                      {Phase::Shutdown, _shutdownVar->FloatValue()}} {
  // The durations have been copied by now, so later changes of the variables don't affect this
  // mode. The callbacks capture this, so the object has to stay at its address.
  _stateMachine.Add(
      Phase::WaitForPlayers, [this] { HandlePhaseStarted(Phase::WaitForPlayers); },
      [this] {
        if (!_battleSession->HasHumanPlayers()) return;
        // Has to run before the switch, because it logs the phase that is current at that moment.
        HandlePhaseFinished("Human players connected");
        _stateMachine.SwitchTo(Phase::Countdown);
      });
  AddTimedPhase(Phase::Countdown, Phase::MainTime, "Raid countdown time finished");
  AddTimedPhase(Phase::MainTime, Phase::ExtraTime, "Raid main time finished");
  AddTimedPhase(Phase::ExtraTime, Phase::Shutdown, "Raid extra time finished");
  _stateMachine.Add(
      Phase::Shutdown,
      [this] {
        // This phase has no successor, and its timer is only a minimum wait: UpdateShutdown has
        // further conditions.
        SetPhaseTimerDuration(Phase::Shutdown);
        HandlePhaseStarted(Phase::Shutdown);
      },
      [this] { UpdateShutdown(); });
}

// The callback keeps the reason as a view, so callers have to pass text that lives as long as the
// mode, such as literals.
void ServerRaidGameMode::AddTimedPhase(Phase phase, Phase next, std::string_view reason) {
  _stateMachine.Add(
      phase,
      [this, phase] {
        // The timer comes first: HandlePhaseStarted logs the duration and, for main time, sends
        // out the start tick that is set here.
        SetPhaseTimerDuration(phase);
        HandlePhaseStarted(phase);
      },
      [this, next, reason] {
        if (!IsPhaseTimeOver()) return;
        HandlePhaseFinished(reason);
        _stateMachine.SwitchTo(next);
      });
}

void ServerRaidGameMode::InitializeFrom(engine::World& world, BattleSession* battleSession,
                                        core::OperationProcessor* operationProcessor) {
  core::CheckUtils::ParameterIsNotNullOrThrow(battleSession, "battleSession");
  core::CheckUtils::ParameterIsNotNullOrThrow(operationProcessor, "operationProcessor");
  _world = &world;
  _battleSession = battleSession;
  _operationProcessor = operationProcessor;
  world.SetSingle(BattleSessionTimer());
  // Comes last, because entering the phase publishes an event, and its listeners may already ask
  // this mode for its state.
  _stateMachine.SwitchTo(Phase::WaitForPlayers);
}

// Includes countdown and shutdown, so it is more than the playing time: 0, 1200, 300 and 10
// seconds give 1510.
float ServerRaidGameMode::GetModeDuration() const {
  float sum = 0;
  for (const auto& [phase, duration] : _phaseDurations) sum += duration;
  return sum;
}

float ServerRaidGameMode::GetTimeLeft() const {
  // Takes off what has passed of the current phase, then adds the full lengths of this phase and
  // the later ones. With 1200 and 300 seconds, 200 seconds into main time leave 1300. The
  // comparison relies on enum values that rise in the order in which the phases run.
  float left = -net::GlobalGameTimeProvider(*_world).GetGameTime().DurationSinceTick(_timerStartTick);
  for (const Phase phase : {Phase::Countdown, Phase::MainTime, Phase::ExtraTime})
    if (phase >= GameModePhase()) left += _phaseDurations.at(phase);
  return std::max(left, 0.0f);
}

// --- Phases

void ServerRaidGameMode::SetPhaseTimerDuration(Phase phase) {
  const net::GameTime time = net::GlobalGameTimeProvider(*_world).GetGameTime();
  _timerDuration = _phaseDurations.at(phase);
  _timerStartTick = time.Tick;
  // Other phases leave this tick alone, so that raid timer messages keep naming the start of main
  // time.
  if (phase == Phase::MainTime) _mainTimeStartTick = _timerStartTick;
  BattleSessionTimer timer{.StartTick = _mainTimeStartTick, .Duration = _timerDuration};
  timer.UpdateTimeLeft(time);  // scripts may ask before the next tick
  _world->SetSingle(timer);
}

void ServerRaidGameMode::HandlePhaseStarted(Phase phase) {
  _eventManager.Publish(GameModePhaseChangedEventArgs(phase));
  if (phase == Phase::MainTime) {
    kLog.Info("GameMode phase started (phase{Phase};startTick={PhaseStartTick};duration={PhaseDuration})", phase,
              _mainTimeStartTick, _timerDuration);
    // The list is emptied as it is taken, so each entry gets its second message once.
    for (const int32_t playerId : std::exchange(_playersBeforeMainTime, {})) SendRaidTimer(playerId);
  } else if (phase == Phase::ExtraTime) {
    kLog.Info("GameMode phase started (phase={Phase};duration={PhaseDuration})", phase, _timerDuration);
  } else {
    kLog.Info("GameMode phase started (phase={Phase})", phase);
  }
}

void ServerRaidGameMode::HandlePhaseFinished(std::string_view reason) {
  kLog.Info("GameMode phase finished (phase={Phase};reason={Reason})", GameModePhase(), reason);
}

bool ServerRaidGameMode::IsPhaseTimeOver() const {
  // Reaching the duration exactly is enough, which lets a phase of 0 seconds end.
  return net::GlobalGameTimeProvider(*_world).GetGameTime().DurationSinceTick(_timerStartTick) >= _timerDuration;
}

void ServerRaidGameMode::UpdateShutdown() {
  // The raid is finished once no human player has the status Normal, the session task is done and
  // the shutdown time, counted from the start of the phase, has passed. The flag stays set, so the
  // end is logged once.
  if (_isFinished || _battleSession->HasHumanPlayers(BattleSession::Statuses::Normal)) return;
  if (!_handleSessionFinishedTask.IsFinished() || !IsPhaseTimeOver()) return;
  _isFinished = true;
  HandlePhaseFinished("Session finished");
}

void ServerRaidGameMode::Abort() {
  // Entering the phase again would restart its timer and publish a second event.
  if (Is(Phase::Shutdown)) return;
  HandlePhaseFinished("Raid aborted");
  _stateMachine.SwitchTo(Phase::Shutdown);
}

// --- Players

void ServerRaidGameMode::HandlePlayerReadyForBattle(int32_t playerId) {
  SendRaidTimer(playerId);
  // Before main time the message above carries start tick 0, so the player is noted for another
  // one when the real tick is known.
  if (!IsMainPhaseStarted() && !IsAborted()) _playersBeforeMainTime.push_back(playerId);
}

void ServerRaidGameMode::SendRaidTimer(int32_t playerId) {
  const engine::Entity connection = _battleSession->GetPlayerConnection(playerId);
  if (!connection) return;  // without a connection the message would go to everybody
  SetRaidTimerMessage message;
  message.StartTick = _mainTimeStartTick;
  // The message covers main time alone, whatever phase is running when it is sent.
  message.Duration = _phaseDurations.at(Phase::MainTime);
  _operationProcessor->Send(message, net::RpcConnectionId::Of(connection));
}

}  // namespace battle
