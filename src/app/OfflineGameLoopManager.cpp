/*
 * Passes on what a client asks of the battle server in its own process. Creating, recreating and
 * ending the loop go to the owner as requests, while the other calls go straight to the server
 * loop that was set last. Calls for thin clients go over the owner's whole list of loops and pick
 * out the client loops by their type.
 */
#include "app/OfflineGameLoopManager.h"

#include "app/GameEntry.h"
#include "app/client/ClientGameLoop.h"

namespace app {

void OfflineGameLoopManager::CreateServerGameLoop() {
  _owner.RequestCreateServerGameLoop();
}

void OfflineGameLoopManager::RecreateServerGameLoop() {
  if (_serverGameLoop) _owner.RequestRecreateServerGameLoop();
}

void OfflineGameLoopManager::ShutdownServerGameLoop() {
  // A cast of a reference has no null result: it throws std::bad_cast if the server loop isn't an
  // IGameLoop as well.
  if (_serverGameLoop) _owner.RequestLoopShutdown(dynamic_cast<const IGameLoop&>(*_serverGameLoop));
}

void OfflineGameLoopManager::StartServerListenConnection() {
  if (_serverGameLoop) _serverGameLoop->StartListenBattleConnections();
}

void OfflineGameLoopManager::EnterServerBattleState() {
  if (_serverGameLoop) _serverGameLoop->EnterBattleState();
}

void OfflineGameLoopManager::LeaveServerBattleState() {
  if (_serverGameLoop) _serverGameLoop->LeaveBattleState();
}

void OfflineGameLoopManager::RecreateServerWorld() {
  if (_serverGameLoop) _serverGameLoop->RecreateWorld();
}

engine::Task<> OfflineGameLoopManager::WaitServerReadyForConnection() {
  if (_serverGameLoop) return _serverGameLoop->WaitServerReadyForConnection();
  // The source is set before its task is handed out, so a caller that awaits it goes on without
  // waiting.
  engine::TaskSource<> done;
  done.Set();
  return done.GetTask();
}

void OfflineGameLoopManager::EnterThinClientBattleState() {
  for (const auto& gameLoop : _gameLoops)
    if (auto* client = dynamic_cast<ClientGameLoop*>(gameLoop.get())) client->EnterThinClientBattleState();
}

void OfflineGameLoopManager::CleanupThinClients() {
  for (const auto& gameLoop : _gameLoops)
    if (auto* client = dynamic_cast<ClientGameLoop*>(gameLoop.get())) client->CleanupThinClient();
}

}  // namespace app
