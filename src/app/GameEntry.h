#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "app/Configuration.h"
#include "app/GameTutorialManager.h"
#include "app/IGameLoop.h"
#include "app/OfflineGameLoopManager.h"
#include "core/serial/TypeResolver.h"
#include "engine/base/Event.h"
#include "engine/scope/Scope.h"

namespace engine {
class FrameHost;
class RemoteContent;
}  // namespace engine

namespace app {

// Drives all game loops of the process: clients, thin clients and a battle server, as the command line and "config.cfg"
// say. Main thread only.
class GameEntry {
 public:
  // `quit` asks the process to end after this frame, with that exit code.
  GameEntry(Configuration& configuration, std::function<void(int exitCode)> quit);
  // Ends the loops in their order, then the services that they share.
  ~GameEntry();

  // Creates the shared services, then the loops, and lets every frame update the loops.
  void Initialize(engine::FrameHost& frames);

  // Requests take effect at the end of the frame: loops end before new ones begin. A loop may request its end once.
  void RequestLoopShutdown(const IGameLoop& gameLoop);
  void RequestCreateServerGameLoop() { _requestServerGameLoop = true; }  // ignored while there is a server loop
  void RequestRecreateServerGameLoop();                                  // ignored without a server loop
  void Quit(int exitCode = 0) const { _quit(exitCode); }

  bool IsTutorial() const { return _tutorialManager.IsTutorial(); }
  // Whether this process hosts the raids of its clients.
  bool IsOfflineSession() const { return _configuration.PlayType() == net::PlayType::ClientAndServer || IsTutorial(); }

  // All game loops, in order of creation.
  const OfflineGameLoopManager::GameLoops& GameLoops() const { return _gameLoops; }
  engine::Scope& RootScope() const { return *_rootScope; }

 private:
  void BuildRootScope();
  void CreateClientGameLoops();
  void CreateServerGameLoop();

  void Update();
  void EndLoop(const IGameLoop& gameLoop);

  Configuration& _configuration;
  const std::function<void(int)> _quit;
  core::TypeResolver _typeResolver;
  OfflineGameLoopManager::GameLoops _gameLoops;
  std::vector<const IGameLoop*> _gameLoopsToShutdown;
  const IGameLoop* _serverGameLoop = nullptr;
  bool _requestServerGameLoop = false;
  bool _initialized = false;
  OfflineGameLoopManager _offlineGameLoopManager{*this, _gameLoops};
  std::unique_ptr<engine::RemoteContent> _remoteContent;  // for clients that download newer content
  GameTutorialManager _tutorialManager{_configuration.PlayType(), _offlineGameLoopManager};
  std::unique_ptr<engine::Scope> _rootScope;
  std::vector<engine::Subscription> _frameSteps;
};

}  // namespace app
