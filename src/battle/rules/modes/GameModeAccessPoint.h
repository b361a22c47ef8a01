#pragma once

#include <cstdint>

#include "battle/client/modes/GameMode.h"
#include "engine/tasks/Task.h"

namespace core {
class OperationProcessor;
}
namespace engine {
class World;
}
namespace meta {
struct MapSettingsData;
}

namespace battle {

class BattleSession;

// Decides how a session runs: which players may join, and when it is over. Owned by the server's current state.
class IServerGameMode {
 public:
  virtual ~IServerGameMode() = default;

  virtual const meta::MapSettingsData* MapSettings() const = 0;  // null when the mode needs none
  virtual GameMode GameModeType() const = 0;
  virtual battle::GameModePhase GameModePhase() const { return battle::GameModePhase::None; }
  virtual bool CanConnectPlayers() const { return true; }  // also for players who return
  virtual bool CanConnectNewPlayers() const { return true; }
  virtual bool IsMainPhaseStarted() const { return true; }
  virtual bool CanShutdownIfIdle() const { return false; }
  virtual bool IsFinished() const { return false; }
  virtual bool IsAborted() const { return false; }
  virtual uint32_t MainTimeStartTick() const { return 0; }
  virtual float GetModeDuration() const { return 0; }  // seconds, as the next one
  virtual float GetTimeLeft() const { return 0; }      // until players can't be in the session any more

  // Call it before any other method. The session and the processor may be null.
  virtual void InitializeFrom(engine::World&, BattleSession*, core::OperationProcessor*) {}
  virtual void Update() {}
  virtual void Abort() {}
  virtual void Shutdown() {}
  virtual void HandlePlayerReadyForBattle(int32_t /*playerId*/) {}
  // The end of the session waits for this task.
  virtual void SetHandleSessionFinishedTask(engine::Task<> /*task*/) {}
};

// The game mode of the shelter: everybody may join, and it never ends.
class ServerEmptyGameMode : public IServerGameMode {
 public:
  const meta::MapSettingsData* MapSettings() const override { return nullptr; }
  GameMode GameModeType() const override { return GameMode::None; }
  uint32_t MainTimeStartTick() const override { return _mainTimeStartTick; }
  void InitializeFrom(engine::World& world, BattleSession*, core::OperationProcessor*) override;

 private:
  uint32_t _mainTimeStartTick = 0;
};

// The game mode of the tutorial: everybody may join, and it never ends. It has a map of its own.
class ServerTutorialGameMode final : public ServerEmptyGameMode {
 public:
  // The map settings have to outlive the game mode.
  explicit ServerTutorialGameMode(const meta::MapSettingsData& mapSettings) : _mapSettings(mapSettings) {}

  const meta::MapSettingsData* MapSettings() const override { return &_mapSettings; }
  GameMode GameModeType() const override { return GameMode::Tutorial; }

 private:
  const meta::MapSettingsData& _mapSettings;
};

// Gives access to the running game mode: a singleton of the server's world.
struct GameModeAccessPoint {
  IServerGameMode* GameMode = nullptr;

  // Both return null when no game mode is running.
  static IServerGameMode* TryGetGameMode(engine::World& world);
  static const meta::MapSettingsData* TryGetMapSettings(engine::World& world);
};

}  // namespace battle
