#pragma once

#include "engine/tasks/Task.h"

namespace app {

// How the clients of this process steer its battle server. OfflineGameLoopManager.h
class IOfflineServerGameLoop {
 public:
  virtual ~IOfflineServerGameLoop() = default;

  virtual void StartListenBattleConnections() = 0;
  virtual void EnterBattleState() = 0;  // nothing while it is in a battle, or on its way there
  virtual void LeaveBattleState() = 0;  // nothing unless it is in a battle; its world is made anew
  virtual bool IsIdleState() const = 0;
  virtual bool IsBattleState() const = 0;
  // Before a battle. Ends one that nobody has left, and begins the loop's loading anew when that has failed.
  virtual void RecreateWorld() = 0;
  // Fails when the battle can't begin.
  virtual engine::Task<> WaitServerReadyForConnection() = 0;
  // The failure because of which it is in no battle.
  virtual void ThrowIfFailed() const = 0;
};

}  // namespace app
