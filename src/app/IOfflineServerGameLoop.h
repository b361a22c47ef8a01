#pragma once

#include "engine/tasks/Task.h"

namespace app {

// How the clients of this process steer its battle server. OfflineGameLoopManager.h
class IOfflineServerGameLoop {
 public:
  virtual ~IOfflineServerGameLoop() = default;

  virtual void StartListenBattleConnections() = 0;
  virtual void EnterBattleState() = 0;  // nothing unless it is idle
  virtual void LeaveBattleState() = 0;  // nothing unless it is in a battle; its world is made anew
  virtual bool IsIdleState() const = 0;
  virtual bool IsBattleState() const = 0;
  virtual void RecreateWorld() = 0;
  virtual engine::Task<> WaitServerReadyForConnection() = 0;
};

}  // namespace app
