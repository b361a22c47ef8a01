#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/GameTutorialManager.h"
#include "app/IGameLoop.h"
#include "app/OfflineGameLoopManager.h"
#include "core/config/CommandLineArgumentsParser.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/TypeResolver.h"
#include "engine/base/Event.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/TaskOwner.h"
#include "net/PlayType.h"

namespace engine {
class FrameHost;
}

namespace app {

// Drives all game loops of the process: clients, thin clients and a battle server, as the command line and "config.cfg"
// want it. Main thread only.
class GameEntry : public engine::TaskOwner {
 public:
  // `quit` asks the process to end after this frame, with that exit code.
  GameEntry(std::vector<std::string> arguments, std::function<void(int exitCode)> quit);
  // Ends the loops in their order, then everything that they share.
  ~GameEntry();

  // Reads the settings, makes what the loops share, then the loops. What fails here is logged and ends the process.
  void Initialize(engine::FrameHost& frames);

  // These take effect at the end of the frame, ends before beginnings. A loop may ask for its own end, once.
  void RequestLoopShutdown(const IGameLoop& gameLoop);
  void RequestCreateServerGameLoop() { _requestServerGameLoop = true; }  // nothing while there is one
  void RequestRecreateServerGameLoop();                                  // nothing while there is none
  void Quit(int exitCode = 0) const { _quit(exitCode); }

  net::PlayType GetPlayType() const { return _playType; }
  bool IsTutorial() const { return _tutorialManager && _tutorialManager->IsTutorial(); }
  // Whether raids are played in this process.
  bool IsOfflineSession() const { return _playType == net::PlayType::ClientAndServer || IsTutorial(); }

  // In order of creation.
  const OfflineGameLoopManager::GameLoops& GameLoops() const { return _gameLoops; }
  engine::Scope& RootScope() const { return *_rootScope; }

 private:
  void Start(engine::FrameHost& frames);
  void LoadConfiguration();
  void BuildRootScope();
  void CreateClientGameLoops();
  void CreateServerGameLoop();

  void Update();
  void EndLoop(const IGameLoop& gameLoop);

  const std::function<void(int)> _quit;
  const core::CommandLineArgumentsParser _cmdArgs;
  core::ConfigVarManager _configVars;
  core::TypeResolver _typeResolver;
  net::PlayType _playType = net::PlayType::Client;
  OfflineGameLoopManager::GameLoops _gameLoops;
  std::vector<const IGameLoop*> _gameLoopsToShutdown;
  const IGameLoop* _serverGameLoop = nullptr;
  bool _requestServerGameLoop = false;
  bool _initialized = false;
  OfflineGameLoopManager _offlineGameLoopManager{*this, _gameLoops};
  std::optional<GameTutorialManager> _tutorialManager;
  std::unique_ptr<engine::Scope> _rootScope;
  std::vector<engine::Subscription> _frameSteps;
};

}  // namespace app
