#pragma once

#include <map>
#include <vector>

#include "battle/rules/modes/GameModeAccessPoint.h"
#include "core/utils/StateMachine.h"

namespace core {
class ConfigVarManager;
class IEventPublisher;
}  // namespace core

namespace battle {

// The game mode of a raid. The raid begins with the first player and lasts for the map's main and extra time. It has
// finished when all players have a result and the meta services know it. An event is published for each new phase.
class ServerRaidGameMode final : public IServerGameMode {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Both arguments have to outlive the game mode.
  ServerRaidGameMode(const meta::MapSettingsData& mapSettings, core::IEventPublisher& eventManager,
                     bool canShutdownIfIdle);

  const meta::MapSettingsData* MapSettings() const override { return &_mapSettings; }
  GameMode GameModeType() const override { return GameMode::Raid; }
  battle::GameModePhase GameModePhase() const override { return _stateMachine.CurrentState(); }
  bool CanConnectPlayers() const override { return CanConnectNewPlayers() || Is(Phase::ExtraTime); }
  bool CanConnectNewPlayers() const override {
    return Is(Phase::WaitForPlayers) || Is(Phase::Countdown) || Is(Phase::MainTime);
  }
  bool IsMainPhaseStarted() const override { return Is(Phase::MainTime) || Is(Phase::ExtraTime); }
  bool CanShutdownIfIdle() const override { return _canShutdownIfIdle; }
  bool IsFinished() const override { return _isFinished; }
  bool IsAborted() const override { return Is(Phase::Shutdown); }  // also after a normal end
  uint32_t MainTimeStartTick() const override { return _mainTimeStartTick; }
  float GetModeDuration() const override;
  float GetTimeLeft() const override;

  void InitializeFrom(engine::World& world, BattleSession* battleSession,
                      core::OperationProcessor* operationProcessor) override;
  void Update() override { _stateMachine.Update(); }
  void Abort() override;
  void Shutdown() override { _world = nullptr; }
  void HandlePlayerReadyForBattle(int32_t playerId) override;
  void SetHandleSessionFinishedTask(engine::Task<> task) override { _handleSessionFinishedTask = std::move(task); }

 private:
  using Phase = battle::GameModePhase;

  bool Is(Phase phase) const { return _stateMachine.CurrentStateIs(phase); }
  void AddTimedPhase(Phase phase, Phase next, std::string_view reason);
  void SetPhaseTimerDuration(Phase phase);
  void HandlePhaseStarted(Phase phase);
  void HandlePhaseFinished(std::string_view reason);
  bool IsPhaseTimeOver() const;
  void UpdateShutdown();
  void SendRaidTimer(int32_t playerId);

  const meta::MapSettingsData& _mapSettings;
  core::IEventPublisher& _eventManager;
  const bool _canShutdownIfIdle;
  std::map<Phase, float> _phaseDurations;  // seconds
  core::StateMachine<Phase> _stateMachine{"ServerRaidGameMode"};
  engine::World* _world = nullptr;
  BattleSession* _battleSession = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
  uint32_t _timerStartTick = 0;  // of the phase; so is the duration
  float _timerDuration = 0;
  uint32_t _mainTimeStartTick = 0;
  std::vector<int32_t> _playersBeforeMainTime;  // ready, but they got no correct timer yet
  engine::Task<> _handleSessionFinishedTask;
  bool _isFinished = false;
};

}  // namespace battle
