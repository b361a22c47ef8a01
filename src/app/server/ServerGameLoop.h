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

// The battle server of the process: its world, its event bus, its services and the session that it hosts. The server
// loads its parts over the first frames, then waits for a session. Without a state, the loop ends.
class ServerGameLoop final : public IGameLoop, public IOfflineServerGameLoop, public engine::TaskOwner {
 public:
  // `map` is played if a session doesn't name a map; empty for none.
  ServerGameLoop(GameEntry& owner, std::string map);
  ~ServerGameLoop() override;

  // Call it once. Failures are reported with Fail.
  void Init(int id, net::PlayType playModeType);

  void Update() override;
  void SetState(std::unique_ptr<IGameState> newState) override;

  // Ends the loop. If the process is only a server, also ends the process, with that exit code.
  void End(int exitCode);
  // Logs the failure, and ends the server. Beside clients, only its state ends, and the clients get the reason.
  void Fail(std::exception_ptr failure);

  net::PlayType PlayModeType() const { return _playModeType; }
  engine::World& World() const { return *_world.Get(); }  // replaced after a battle: hold it by WorldRef
  core::EventManager& EventManager() { return _eventManager; }
  const core::GameConfiguration& GameConfiguration() const { return *_gameConfiguration.Result(); }
  net::BattleServerConnectionListener& BattleConnectionListener() { return *_battleConnectionListener; }
  // The services of the server and its session. Only valid once the server is loaded.
  engine::Scope& CurrentScope() const { return *_currentScope; }
  net::ISessionServer& SessionServer() const { return *_sessionServer; }
  // Keeps the session of a battle that was left, so that its last reports reach the meta services while the loop lasts.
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
  // Waits until the clients of this process begin the next battle.
  void BecomeIdle();
  // Hosts the session. `startMap`, the map on which the process was started, replaces the session's; empty for none.
  // Throws if a server gets a map that can't be played.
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
  bool _isBattleWanted = false;  // the battle begins as soon as the server is loaded
  std::exception_ptr _failure;   // of the last battle, or of its start; null for none
};

}  // namespace app
