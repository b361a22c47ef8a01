#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/IGameLoop.h"
#include "core/serial/Serializer.h"
#include "engine/base/Event.h"
#include "engine/tasks/Task.h"
#include "net/session/ISessionServer.h"

namespace app {

class ServerGameLoop;

// Waits for a session, logs in at the meta services, and hosts the session. Ends the loop if either fails.
class ServerIdleState final : public IGameState {
 public:
  using OnActiveCallback = std::function<void(net::ISessionServer::Configuration)>;

  ServerIdleState(ServerGameLoop& owner, OnActiveCallback onActiveCallback,
                  std::function<engine::Task<bool>()> loginAsSessionServer);

  void Enter() override;
  void Update() override;
  void Leave() override;

 private:
  void OnSessionServerActive(const net::ISessionServer::Settings& configSettings,
                             net::SessionServerPlatform serverPlatform);

  ServerGameLoop& _owner;
  const OnActiveCallback _onActiveCallback;
  const std::function<engine::Task<bool>()> _loginAsSessionServer;
  const core::JsonSerializer _jsonSerializer;
  engine::Subscription _listening;
  std::optional<net::ISessionServer::Configuration> _activatedSession;
  bool _isRefused = false;  // there is a session, but it can't be played
  engine::Task<bool> _loginTask;
};

// Loads the map of the session, then begins the battle.
class ServerLoadMapState final : public IGameState {
 public:
  ServerLoadMapState(ServerGameLoop& owner, net::ISessionServer::Configuration configuration);

  void Enter() override {}
  void Update() override;
  void Leave() override {}

 private:
  ServerGameLoop& _owner;
  const net::ISessionServer::Configuration _configuration;
  const std::string& _mapName;
  engine::Task<> _loading;
};

}  // namespace app
