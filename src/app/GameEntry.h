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
// want it. Main thread only.
class GameEntry {
 public:
  // `quit` asks the process to end after this frame, with that exit code.
  GameEntry(Configuration& configuration, std::function<void(int exitCode)> quit);
  // Ends the loops in their order, then everything that they share.
  ~GameEntry();

  // Makes what the loops share, then the loops, and has every frame drive them.
  void Initialize(engine::FrameHost& frames);

  // These take effect at the end of the frame, ends before beginnings. A loop may ask for its own end, once.
  void RequestLoopShutdown(const IGameLoop& gameLoop);
  void RequestCreateServerGameLoop() { _requestServerGameLoop = true; }  // nothing while there is one
  void RequestRecreateServerGameLoop();                                  // nothing while there is none
  void Quit(int exitCode = 0) const { _quit(exitCode); }

  bool IsTutorial() const { return _tutorialManager.IsTutorial(); }
  // Whether raids are played in this process.
  bool IsOfflineSession() const { return _configuration.PlayType() == net::PlayType::ClientAndServer || IsTutorial(); }

  // In order of creation.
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
  std::unique_ptr<engine::RemoteContent> _remoteContent;  // of clients, when they want newer content
  GameTutorialManager _tutorialManager{_configuration.PlayType(), _offlineGameLoopManager};
  std::unique_ptr<engine::Scope> _rootScope;
  std::vector<engine::Subscription> _frameSteps;
};

}  // namespace app
