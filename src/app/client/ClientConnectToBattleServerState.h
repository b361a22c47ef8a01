#pragma once

#include "app/client/ClientStates.h"
#include "net/session/BattleServerConnection.h"

namespace core {
class ConfigVarManager;
}

namespace app {

// Connects to a battle server, says who the player is, and loads the map that the server names. A map that is known
// earlier is loaded first; then a server in this process begins the battle there, too. Leads to the battle, or to the
// lobby with a message if the player can't enter.
class ClientConnectToBattleServerState final : public ClientState, public IGameStateWorldLifetimeController {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  ClientConnectToBattleServerState(ClientGameLoop& owner, net::ServerAddress serverAddress, std::string mapToLoad = {},
                                   std::string sessionId = {})
      : ClientState(owner),
        _serverAddress(std::move(serverAddress)),
        _mapToLoad(std::move(mapToLoad)),
        _sessionId(std::move(sessionId)),
        _connection(owner.World()) {}

  void Leave() override;
  bool RecreateOnLeave() const override { return _dropConnectionOnLeave; }

 private:
  engine::Task<> Run() override;
  void HandleFailure(const battle::MessageBoxConfiguration& message) override;
  // The reason why the player can't enter the battle.
  enum class Obstacle : uint8_t { None, NoAnswer, OtherVersion, Refusal };
  engine::Task<Obstacle> Connect();
  engine::Task<Obstacle> SendAccountConnected();
  // Returns nothing if the server doesn't name its map.
  engine::Task<std::string> ReceiveMapName();
  // Whether another map is loaded. Its exits and walls stay in the client's world for as long as that world exists.
  bool HasOtherMap(const std::string& map) const;
  // Loads the map into a new world, and connects from there.
  void ConnectAnew(const std::string& map);
  void Fail(Obstacle obstacle);

  const net::ServerAddress _serverAddress;
  const std::string _mapToLoad;
  const std::string _sessionId;
  net::BattleServerConnection _connection;
  bool _dropConnectionOnLeave = false;
};

}  // namespace app
