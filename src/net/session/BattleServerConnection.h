#pragma once

#include "engine/entity/Query.h"
#include "engine/replication/Connection.h"
#include "net/session/ServerAddress.h"

namespace net {

// The way to a server.
class IConnection {
 public:
  virtual ~IConnection() = default;

  virtual void Connect(const ServerAddress& serverAddress) = 0;
  virtual void Reconnect() = 0;  // to the same server, anew
  virtual void Disconnect() = 0;
  virtual bool IsConnected() const = 0;
  virtual bool IsConnecting() const = 0;
  virtual bool IsDisconnected() const = 0;
};

// The one connection of a client's world to its battle server. Connecting takes some time: whoever asks for it looks at
// the state in each frame, and tries again. It must not outlive the world.
class BattleServerConnection final : public IConnection {
 public:
  // Connections that are about to vanish, and don't count any more.
  struct MarkedForDestruction {};

  explicit BattleServerConnection(engine::World& world);

  // To this machine when the address is none. Refused, and logged, while there is a connection, even a lost one.
  void Connect(const ServerAddress& serverAddress) override;
  void Reconnect() override;
  void Disconnect() override;

  // The server has accepted it, too.
  bool IsConnected() const override;
  bool IsConnecting() const override;
  // Lost, ended, or never begun.
  bool IsDisconnected() const override;

  bool HasConnection() const { return static_cast<bool>(GetConnection()); }
  // The connection's entity, null when there is none.
  engine::Entity GetConnection() const { return _connectionQuery.First(); }
  engine::ConnectionState GetConnectionState() const;
  bool HasNetworkStreamDisconnected() const;

 private:
  engine::World& _world;
  engine::EntityQuery _connectionQuery;
  ServerAddress _serverAddress;
};

}  // namespace net
