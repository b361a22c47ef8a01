/*
 * Steers the battle server of the process through the tutorial by way of OfflineGameLoopManager. A
 * client process gets a server loop for the tutorial and loses it afterwards, while a combined
 * process has its existing loop recreated.
 */
#include "app/GameTutorialManager.h"

#include "app/OfflineGameLoopManager.h"

namespace app {

using net::PlayType;

void GameTutorialManager::InitializeServerGameLoopForTutorial() {
  if (_playModeType == PlayType::Client) _gameLoops.CreateServerGameLoop();
  // A server that was started on the tutorial's map is kept as it is.
  if (_playModeType == PlayType::ClientAndServer && !ServerGameLoopContext.ServerStartedOnTutorialMap)
    _gameLoops.RecreateServerGameLoop();
}

bool GameTutorialManager::IsServerGameLoopInitializedForTutorial() const {
  _gameLoops.ThrowIfServerFailed();
  // A server started on the tutorial's map has to be in its battle already; any other waits idle
  // until SwitchServerToBattleState.
  return ServerGameLoopContext.ServerStartedOnTutorialMap ? _gameLoops.IsServerBattleState()
                                                          : _gameLoops.IsServerIdleState();
}

void GameTutorialManager::SwitchServerToBattleState() {
  _gameLoops.EnterServerBattleState();
}

bool GameTutorialManager::IsServerGameLoopReadyForTutorial() const {
  _gameLoops.ThrowIfServerFailed();
  return _gameLoops.IsServerBattleState();
}

void GameTutorialManager::ShutdownTutorialState() {
  _isTutorial = false;
  // The context changes before the server is recreated, so IsTutorial is already false when the
  // new loop starts.
  ServerGameLoopContext = {.ServerStartedOnTutorialMap = false, .CleanupInitialization = true};
  if (_playModeType == PlayType::ClientAndServer) _gameLoops.RecreateServerGameLoop();
  if (_playModeType == PlayType::Client) _gameLoops.ShutdownServerGameLoop();
}

}  // namespace app
