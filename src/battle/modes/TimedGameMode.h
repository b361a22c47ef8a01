#pragma once

#include "battle/modes/GameModeAccessPoint.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

namespace battle {

// A raid until the game has its own rules for one: it begins with the first player, lasts for a fixed time, and ends
// when everybody's result is reported.
class TimedGameMode final : public IServerGameMode {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Both have to outlive it.
  TimedGameMode(const meta::MapSettingsData& mapSettings, core::EventManager& eventManager, bool canShutdownIfIdle);

  const meta::MapSettingsData* MapSettings() const override { return &_mapSettings; }
  GameMode GameModeType() const override { return GameMode::Raid; }
  battle::GameModePhase GameModePhase() const override { return _phase; }
  bool CanConnectPlayers() const override { return CanConnectNewPlayers(); }
  bool CanConnectNewPlayers() const override { return _phase != GameModePhase::Shutdown; }
  bool IsMainPhaseStarted() const override { return _phase == GameModePhase::MainTime; }
  bool CanShutdownIfIdle() const override { return _canShutdownIfIdle; }
  bool IsFinished() const override { return _isFinished; }
  bool IsAborted() const override { return _phase == GameModePhase::Shutdown; }
  uint32_t MainTimeStartTick() const override { return _mainTimeStartTick; }
  float GetModeDuration() const override { return _mainTimeDuration + _shutdownDuration; }

  void InitializeFrom(engine::World& world, BattleSession* battleSession, core::OperationProcessor*) override;
  void Update() override;
  void Abort() override;
  void SetHandleSessionFinishedTask(engine::Task<> task) override { _handleSessionFinishedTask = std::move(task); }

 private:
  using Phase = battle::GameModePhase;

  void Enter(Phase phase);

  const meta::MapSettingsData& _mapSettings;
  core::EventManager& _eventManager;
  const bool _canShutdownIfIdle;
  const float _mainTimeDuration;  // seconds, as the next one
  const float _shutdownDuration;
  engine::World* _world = nullptr;
  BattleSession* _battleSession = nullptr;
  Phase _phase = Phase::None;
  double _phaseStart = 0;  // of the frame clock
  uint32_t _mainTimeStartTick = 0;
  engine::Task<> _handleSessionFinishedTask;
  bool _isFinished = false;
};

}  // namespace battle
