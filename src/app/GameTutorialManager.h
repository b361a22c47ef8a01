#pragma once

#include "net/PlayType.h"

namespace app {

class OfflineGameLoopManager;

// Whether the process plays the tutorial: a first raid on a battle server of its own, which this prepares and ends.
class GameTutorialManager {
 public:
  struct ServerGameLoopInitializationContext {
    bool ServerStartedOnTutorialMap = false;  // the process began on that map
    bool CleanupInitialization = false;       // the tutorial is over
  };

  GameTutorialManager(net::PlayType playModeType, OfflineGameLoopManager& gameLoops)
      : _playModeType(playModeType), _gameLoops(gameLoops) {}

  bool IsTutorial() const { return _isTutorial || ServerGameLoopContext.ServerStartedOnTutorialMap; }

  // In this order; each question is asked every frame until it is answered with true. They throw when the server has
  // failed.
  void SetTutorialMode() { _isTutorial = true; }
  void InitializeServerGameLoopForTutorial();
  bool IsServerGameLoopInitializedForTutorial() const;
  void SwitchServerToBattleState();
  bool IsServerGameLoopReadyForTutorial() const;
  void ShutdownTutorialState();

  ServerGameLoopInitializationContext ServerGameLoopContext;

 private:
  const net::PlayType _playModeType;
  OfflineGameLoopManager& _gameLoops;
  bool _isTutorial = false;
};

}  // namespace app
