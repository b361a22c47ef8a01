#pragma once

#include "net/PlayType.h"

namespace app {

class OfflineGameLoopManager;

// Whether the process plays the tutorial: a first raid on its own battle server, which this class starts and ends.
class GameTutorialManager {
 public:
  struct ServerGameLoopInitializationContext {
    bool ServerStartedOnTutorialMap = false;  // the process was started on the tutorial's map
    bool CleanupInitialization = false;       // the tutorial is over
  };

  GameTutorialManager(net::PlayType playModeType, OfflineGameLoopManager& gameLoops)
      : _playModeType(playModeType), _gameLoops(gameLoops) {}

  bool IsTutorial() const { return _isTutorial || ServerGameLoopContext.ServerStartedOnTutorialMap; }

  // Call these in their order. Ask each question every frame until the answer is true. The questions throw when the
  // server has failed.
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
