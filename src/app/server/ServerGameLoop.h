#pragma once

#include <exception>
#include <memory>
#include <optional>
#include <string>

#include "app/CurrentState.h"
#include "app/IOfflineServerGameLoop.h"
#include "battle/raid/RaidSession.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/events/EventManager.h"
#include "core/prefs/GameConfiguration.h"
#include "engine/assets/AssetService.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/TaskOwner.h"
#include "net/PlayType.h"
#include "net/session/BattleServerConnectionListener.h"
#include "net/session/ISessionServer.h"

namespace app {

class GameEntry;

// The battle server of the process: its world, its event bus, its services and the session that it hosts. It loads
// itself over the first frames, then waits for a session. Without a state it ends.
class ServerGameLoop final : public IGameLoop, public IOfflineServerGameLoop, public engine::TaskOwner {
 public:
  // `map` is played when a session doesn't name one; empty for none.
  ServerGameLoop(GameEntry& owner, std::string map);
  ~ServerGameLoop() override;

  // Once. What fails is told as by Fail.
  void Init(int id, net::PlayType playModeType);

  void Update() override;
  void SetState(std::unique_ptr<IGameState> newState) override;

  // Ends the loop, and with that code the process, if that is nothing but a server.
  void End(int exitCode);
  // Logs that the server can't go on. That ends it; beside clients it only ends its state, and tells them the reason.
  void Fail(std::exception_ptr failure);

  net::PlayType PlayModeType() const { return _playModeType; }
  engine::World& World() const { return *_world.Get(); }  // replaced after a battle: hold it by WorldRef
  core::EventManager& EventManager() { return _eventManager; }
  const core::GameConfiguration& GameConfiguration() const { return *_gameConfiguration.Result(); }
  net::BattleServerConnectionListener& BattleConnectionListener() { return *_battleConnectionListener; }
  // These two once it is loaded.
  engine::Scope& CurrentScope() const { return *_currentScope; }
  net::ISessionServer& SessionServer() const { return *_sessionServer; }
  // For a battle that was left: what is still on its way to the meta services arrives, as long as the loop lasts.
  void KeepUntilReported(std::unique_ptr<battle::RaidSession> session) { _leftSessions.push_back(std::move(session)); }

  void StartListenBattleConnections() override { _battleConnectionListener->Listen(); }
  void EnterBattleState() override;
  void LeaveBattleState() override;
  bool IsIdleState() const override;
  bool IsBattleState() const override;
  void RecreateWorld() override;
  engine::Task<> WaitServerReadyForConnection() override;
  void ThrowIfFailed() const override;

 private:
  engine::Task<> Initialize();
  engine::Task<> LoadData();
  void CreateWorld();
  void BuildScope();
  void StartSessionServer();
  void GoToIdleState();
  engine::Task<bool> LoginAsSessionServer();
  // Until the clients beside it begin the next battle.
  void BecomeIdle();
  // The map on which the process was started takes the place of the session's; empty for none.
  void OnSessionActive(net::ISessionServer::Configuration configuration, const std::string& startMap);

  GameEntry& _owner;
  const std::string _map;
  engine::Logger _logger;
  int _id = 0;
  net::PlayType _playModeType = net::PlayType::Server;
  engine::WorldRef _world;
  std::optional<net::BattleServerConnectionListener> _battleConnectionListener;
  core::EventManager _eventManager;
  std::unique_ptr<battle::ISoundSystem> _soundSystem;
  engine::AssetHandle<core::GameConfiguration> _gameConfiguration;
  std::unique_ptr<engine::Scope> _currentScope;
  std::unique_ptr<net::ISessionServer> _sessionServer;
  engine::Subscription _sessionShutdown;
  std::vector<std::unique_ptr<battle::RaidSession>> _leftSessions;
  CurrentState _state;
  bool _isEnding = false;
  bool _isBattleWanted = false;  // as soon as it is loaded
  std::exception_ptr _failure;   // of the last battle, or of its beginning; null for none
};

}  // namespace app
