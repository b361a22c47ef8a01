#pragma once

#include <memory>
#include <vector>

#include "app/IOfflineServerGameLoop.h"

namespace app {

class GameEntry;
class IGameLoop;

// Lets the clients of a process drive the battle server beside them: in offline play and in the tutorial. Without a
// server loop its functions do nothing, and what they ask is false.
class OfflineGameLoopManager {
 public:
  using GameLoops = std::vector<std::unique_ptr<IGameLoop>>;

  // The list stays the host's.
  OfflineGameLoopManager(GameEntry& owner, const GameLoops& gameLoops) : _owner(owner), _gameLoops(gameLoops) {}

  // By the host, when it makes the loop and when it ends it.
  void SetServerGameLoop(IOfflineServerGameLoop* serverGameLoop) { _serverGameLoop = serverGameLoop; }

  // These take effect at the end of the frame.
  void CreateServerGameLoop();
  void RecreateServerGameLoop();
  void ShutdownServerGameLoop();

  bool IsServerIdleState() const { return _serverGameLoop && _serverGameLoop->IsIdleState(); }
  bool IsServerBattleState() const { return _serverGameLoop && _serverGameLoop->IsBattleState(); }
  void StartServerListenConnection();
  void EnterServerBattleState();
  void LeaveServerBattleState();
  void RecreateServerWorld();
  // Done at once without a server loop.
  engine::Task<> WaitServerReadyForConnection();
  void ThrowIfServerFailed() const {
    if (_serverGameLoop) _serverGameLoop->ThrowIfFailed();
  }

  // Of all thin clients, in the order of the loops.
  void EnterThinClientBattleState();
  void CleanupThinClients();

 private:
  GameEntry& _owner;
  const GameLoops& _gameLoops;
  IOfflineServerGameLoop* _serverGameLoop = nullptr;
};

}  // namespace app
