/*
 * Opens a world's network port for players, at most once with success. A flag turns later calls
 * into no-ops, and a port that the world can't open becomes a PortTaken exception that carries the
 * port number.
 */
#include "net/session/BattleServerConnectionListener.h"

#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "net/NetworkConfigVars.h"
#include "net/session/ServerAddress.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("BattleServerConnectionListener");

constexpr const char* kAllAddresses = "0.0.0.0";

}  // namespace

PortTaken::PortTaken(uint16_t port)
    : Error("Session server listening can not be started on " + ServerAddress{kAllAddresses, port}.ToString()),
      Port(port) {}

void BattleServerConnectionListener::Listen() {
  if (_isListening) return;
  kLog.Info("Starting listening for connections");
  const ServerAddress endPoint{kAllAddresses, NetworkConfigVars::SessionServerPort()};
  if (!_world.Net().Listen(endPoint.Port)) throw PortTaken(endPoint.Port);
  // Set only after the world has accepted the port, so a caller that catches PortTaken can call
  // Listen again.
  _isListening = true;
  kLog.Info("Session server started listening on {ListeningEndPoint}", endPoint);
}

}  // namespace net
