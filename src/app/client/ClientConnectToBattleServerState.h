#pragma once

#include "app/client/ClientStates.h"
#include "net/session/BattleServerConnection.h"

namespace core {
class ConfigVarManager;
}

namespace app {

// On the way to a battle server: connects, says who the player is, and loads the map that the server names. Then to the
// battle; a player who can't come in goes back to the lobby.
class ClientConnectToBattleServerState final : public ClientState, public IGameStateWorldLifetimeController {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  ClientConnectToBattleServerState(ClientGameLoop& owner, net::ServerAddress serverAddress)
      : ClientState(owner), _serverAddress(std::move(serverAddress)), _connection(owner.World()) {}

  void Leave() override;
  bool RecreateOnLeave() const override { return _dropConnectionOnLeave; }

 private:
  engine::Task<> Run() override;
  // These are false when the player can't come in.
  engine::Task<bool> Connect();
  engine::Task<bool> SendAccountConnected();
  engine::Task<bool> LoadMap();
  void Fail();

  const net::ServerAddress _serverAddress;
  net::BattleServerConnection _connection;
  bool _dropConnectionOnLeave = false;
};

}  // namespace app
