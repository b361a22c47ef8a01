#pragma once

#include <cstdint>

#include "battle/modes/GameMode.h"
#include "engine/entity/World.h"
#include "engine/tasks/Task.h"

namespace core {
class OperationProcessor;
}
namespace meta {
struct MapSettingsData;
}

namespace battle {

class BattleSession;

// Decides how a session runs: who may join, and when it is over. Owned by the state that the server is in.
class IServerGameMode {
 public:
  virtual ~IServerGameMode() = default;

  virtual const meta::MapSettingsData* MapSettings() const = 0;  // null when the mode needs none
  virtual GameMode GameModeType() const = 0;
  virtual battle::GameModePhase GameModePhase() const { return battle::GameModePhase::None; }
  virtual bool CanConnectPlayers() const { return true; }  // those who have been here, too
  virtual bool CanConnectNewPlayers() const { return true; }
  virtual bool IsMainPhaseStarted() const { return true; }
  virtual bool CanShutdownIfIdle() const { return false; }
  virtual bool IsFinished() const { return false; }
  virtual bool IsAborted() const { return false; }
  virtual uint32_t MainTimeStartTick() const { return 0; }
  virtual float GetModeDuration() const { return 0; }  // seconds

  // Before anything else. The session and the processor are null where there is none.
  virtual void InitializeFrom(engine::World&, BattleSession*, core::OperationProcessor*) {}
  virtual void Update() {}
  virtual void Abort() {}
  virtual void Shutdown() {}
  virtual void HandlePlayerReadyForBattle(int32_t /*playerId*/) {}
  // The end of the session waits for it.
  virtual void SetHandleSessionFinishedTask(engine::Task<> /*task*/) {}
};

// For the shelter: everybody may come, and it never ends.
class ServerEmptyGameMode final : public IServerGameMode {
 public:
  const meta::MapSettingsData* MapSettings() const override { return nullptr; }
  GameMode GameModeType() const override { return GameMode::None; }
};

// For the tutorial: the same on its own map.
class ServerTutorialGameMode final : public IServerGameMode {
 public:
  // They have to outlive it.
  explicit ServerTutorialGameMode(const meta::MapSettingsData& mapSettings) : _mapSettings(mapSettings) {}

  const meta::MapSettingsData* MapSettings() const override { return &_mapSettings; }
  GameMode GameModeType() const override { return GameMode::Tutorial; }

 private:
  const meta::MapSettingsData& _mapSettings;
};

// How others find the running game mode: a singleton of the server's world.
struct GameModeAccessPoint {
  IServerGameMode* GameMode = nullptr;

  // Null when no mode is running.
  static const meta::MapSettingsData* TryGetMapSettings(engine::World& entityManager) {
    const auto* accessPoint = entityManager.Single<GameModeAccessPoint>();
    return accessPoint && accessPoint->GameMode ? accessPoint->GameMode->MapSettings() : nullptr;
  }
};

}  // namespace battle
