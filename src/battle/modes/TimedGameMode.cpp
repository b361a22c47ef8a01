/*
 * Runs a raid as a chain of phases: waiting for players, main time, shutdown. InitializeFrom
 * enters the first, Update moves on by at most one phase per call, and Abort jumps to the last.
 * Each change goes through Enter, which restarts the clock that the durations are measured
 * against.
 */
#include "battle/modes/TimedGameMode.h"

#include "battle/modes/GameModeEvents.h"
#include "battle/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "net/time/GameTime.h"

namespace battle {

namespace {

const engine::Logger _logger = engine::Logger::Get("TimedGameMode");

// Null until RegisterConfigVars has run, which has to be before the first mode is constructed.
core::ConfigVar* _mainTimeVar;
core::ConfigVar* _shutdownVar;

}  // namespace

void TimedGameMode::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_mainTimeVar, {"battle.game_mode.main_time_phase_duration", "600",
                                        "Duration of main time phase where players shoot each other"});
  vars.RegisterConfigVar(_shutdownVar,
                         {"battle.game_mode.shutdown_phase_duration", "10",
                          "Duration of game mode finalization, after all players have been disconnected"});
}

TimedGameMode::TimedGameMode(const meta::MapSettingsData& mapSettings, core::EventManager& eventManager,
                             bool canShutdownIfIdle)
    : _mapSettings(mapSettings),
      _eventManager(eventManager),
      _canShutdownIfIdle(canShutdownIfIdle),
      _mainTimeDuration(_mainTimeVar->FloatValue()),
      _shutdownDuration(_shutdownVar->FloatValue()) {}

void TimedGameMode::InitializeFrom(engine::World& world, BattleSession* battleSession, core::OperationProcessor*) {
  _world = &world;
  _battleSession = battleSession;
  Enter(Phase::WaitForPlayers);
}

void TimedGameMode::Enter(Phase phase) {
  _phase = phase;
  _phaseStart = engine::FrameClock::Get().Time();
  if (phase == Phase::MainTime) _mainTimeStartTick = net::GlobalGameTimeProvider(*_world).GetGameTime().Tick;
  _logger.Info("GameMode phase started (phase={Phase})", phase);
  // Published last, so that handlers find the new phase and its start already set.
  _eventManager.Publish(GameModePhaseChangedEventArgs(phase));
}

void TimedGameMode::Update() {
  const double elapsed = engine::FrameClock::Get().Time() - _phaseStart;
  if (_phase == Phase::WaitForPlayers) {
    if (_battleSession->HasHumanPlayers()) Enter(Phase::MainTime);
  } else if (_phase == Phase::MainTime) {
    if (elapsed >= _mainTimeDuration) Enter(Phase::Shutdown);
  } else if (_phase == Phase::Shutdown) {
    // Once true it stays true. With 10 seconds of shutdown, a player still connected at 12 keeps
    // the mode from finishing, as does an unfinished task.
    _isFinished |= elapsed >= _shutdownDuration && _handleSessionFinishedTask.IsFinished() &&
                   !_battleSession->HasHumanPlayers(BattleSession::Statuses::Normal);
  }
}

void TimedGameMode::Abort() {
  // A second abort mustn't start the shutdown time over.
  if (_phase != Phase::Shutdown) Enter(Phase::Shutdown);
}

}  // namespace battle
