#pragma once

#include "engine/tasks/Task.h"

namespace app {

// Lets the clients of this process control its battle server. Clients call it through OfflineGameLoopManager.
class IOfflineServerGameLoop {
 public:
  virtual ~IOfflineServerGameLoop() = default;

  virtual void StartListenBattleConnections() = 0;
  virtual void EnterBattleState() = 0;  // ignored while the server is in a battle, or on its way there
  virtual void LeaveBattleState() = 0;  // ignored unless the server is in a battle; replaces the server's world
  virtual bool IsIdleState() const = 0;
  virtual bool IsBattleState() const = 0;
  // Call it before a battle. Ends a battle that wasn't left, and loads the server loop again if its loading failed.
  virtual void RecreateWorld() = 0;
  // Done when clients can connect. Fails if the battle can't begin.
  virtual engine::Task<> WaitServerReadyForConnection() = 0;
  // Throws the failure because of which the server is in no battle, if there is one.
  virtual void ThrowIfFailed() const = 0;
};

}  // namespace app
