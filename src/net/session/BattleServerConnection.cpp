/*
 * Starts, ends and replaces the connection of a client's world. It keeps no entity, only the last
 * address: each call looks the connection up by a query, so the state always comes from the world.
 * A lost connection stays in the query and blocks Connect; Reconnect marks it, which takes it out
 * of the query, and then connects again.
 */
#include "net/session/BattleServerConnection.h"

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/io/IpAddress.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"

namespace net {

using engine::ConnectionState;
using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("BattleServerConnection");

// Host names and IPv6 addresses give false, too.
bool IsIpV4(const std::string& text) {
  const std::optional<engine::IpAddress> address = engine::IpAddress::Parse(text);
  return address && address->family == engine::IpFamily::V4;
}

}  // namespace

BattleServerConnection::BattleServerConnection(engine::World& world)
    : _world(world),
      _connectionQuery(
          world.NewQuery().Any<engine::ConnectionStream, engine::Disconnected>().None<MarkedForDestruction>()) {}

void BattleServerConnection::Connect(const ServerAddress& serverAddress) {
  // Stored even if the call is refused below, so a later Reconnect uses the new address.
  _serverAddress = serverAddress;
  if (HasConnection()) return kLog.Error("You have already tried to connect");
  // A copy, so that the fallback to this machine doesn't replace the address kept for Reconnect.
  ServerAddress endPoint = serverAddress;
  if (!IsIpV4(endPoint.IpAddress)) {
    kLog.Warn("'{Address}' is no IPv4 address: looking for the server on this machine", endPoint.IpAddress);
    endPoint.IpAddress = "127.0.0.1";
  }
  _world.Net().Connect(endPoint.IpAddress, endPoint.Port);
  kLog.Info("Create client connection: {Address}", endPoint);
}

void BattleServerConnection::Disconnect() {
  const Entity connection = GetConnection();
  if (!connection) return;
  _world.Net().Disconnect(connection);
  kLog.Info("Disconnect current connection");
}

void BattleServerConnection::Reconnect() {
  kLog.Info("Initiate reconnect");
  if (const Entity connection = GetConnection()) {
    if (!IsDisconnected()) Disconnect();
    const auto* disconnected = _world.Get<engine::Disconnected>(connection);
    kLog.Info("Destroy current connection (State={State};DisconnectReason={Reason})",
              static_cast<int>(GetConnectionState()), disconnected ? static_cast<int>(disconnected->reason) : 0);
    // From here on GetConnection ignores the entity. So this comes after the log entry, which
    // still needs its state, and before Connect, which would otherwise refuse, as the entity is
    // destroyed only later.
    _world.Add(connection, MarkedForDestruction());
    _world.Commands(engine::Point::BeginInitialization).Destroy(connection);
  }
  // Passes a copy because Connect assigns its parameter to this same field.
  Connect(ServerAddress(_serverAddress));
}

ConnectionState BattleServerConnection::GetConnectionState() const {
  return _world.Net().StateOf(GetConnection());
}

bool BattleServerConnection::IsConnected() const {
  return GetConnectionState() == ConnectionState::Connected && _world.Has<engine::NetworkId>(GetConnection());
}

bool BattleServerConnection::IsConnecting() const {
  return GetConnectionState() == ConnectionState::Connecting;
}

bool BattleServerConnection::IsDisconnected() const {
  // For an existing connection the state alone isn't enough. Until the entity also has the
  // Disconnected component, IsConnected, IsConnecting and IsDisconnected are all false.
  return GetConnectionState() == ConnectionState::Disconnected && (!HasConnection() || HasNetworkStreamDisconnected());
}

bool BattleServerConnection::HasNetworkStreamDisconnected() const {
  return _world.Has<engine::Disconnected>(GetConnection());
}

}  // namespace net
