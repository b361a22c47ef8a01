#pragma once

#include <memory>
#include <vector>

#include "app/IOfflineServerGameLoop.h"

namespace app {

class GameEntry;
class IGameLoop;

// Lets the clients of a process control the battle server in the same process: in offline play and in the tutorial.
// Without a server loop, its functions do nothing or return false.
class OfflineGameLoopManager {
 public:
  using GameLoops = std::vector<std::unique_ptr<IGameLoop>>;

  // The list belongs to the owner, and has to outlive this object.
  OfflineGameLoopManager(GameEntry& owner, const GameLoops& gameLoops) : _owner(owner), _gameLoops(gameLoops) {}

  // Called by GameEntry when it creates the server loop, and with null when it ends the loop.
  void SetServerGameLoop(IOfflineServerGameLoop* serverGameLoop) { _serverGameLoop = serverGameLoop; }

  // Requests about the server loop take effect at the end of the frame.
  void CreateServerGameLoop();
  void RecreateServerGameLoop();
  void ShutdownServerGameLoop();

  bool IsServerIdleState() const { return _serverGameLoop && _serverGameLoop->IsIdleState(); }
  bool IsServerBattleState() const { return _serverGameLoop && _serverGameLoop->IsBattleState(); }
  void StartServerListenConnection();
  void EnterServerBattleState();
  void LeaveServerBattleState();
  void RecreateServerWorld();
  // Done when clients can connect; at once without a server loop.
  engine::Task<> WaitServerReadyForConnection();
  void ThrowIfServerFailed() const {
    if (_serverGameLoop) _serverGameLoop->ThrowIfFailed();
  }

  // Sends all thin clients into the battle, in the order of the loops.
  void EnterThinClientBattleState();
  void CleanupThinClients();

 private:
  GameEntry& _owner;
  const GameLoops& _gameLoops;
  IOfflineServerGameLoop* _serverGameLoop = nullptr;
};

}  // namespace app
