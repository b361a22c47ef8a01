#pragma once

#include "engine/entity/Query.h"
#include "engine/replication/Connection.h"
#include "net/session/ServerAddress.h"

namespace net {

// A connection to a battle server.
class IConnection {
 public:
  virtual ~IConnection() = default;

  virtual void Connect(const ServerAddress& serverAddress) = 0;
  virtual void Reconnect() = 0;  // connects to the same server again
  virtual void Disconnect() = 0;
  virtual bool IsConnected() const = 0;
  virtual bool IsConnecting() const = 0;
  virtual bool IsDisconnected() const = 0;
};

// The only connection of a client's world to its battle server. Connecting takes some time: check the state in each
// frame, and try again after a failure. The world has to outlive this object.
class BattleServerConnection final : public IConnection {
 public:
  // Marks connections that will be destroyed soon, and that are ignored.
  struct MarkedForDestruction {};

  explicit BattleServerConnection(engine::World& world);

  // An invalid address means this machine. Refuses, with a log entry, while there is a connection, even a lost one.
  void Connect(const ServerAddress& serverAddress) override;
  void Reconnect() override;
  void Disconnect() override;

  // Whether the server has accepted the connection, too.
  bool IsConnected() const override;
  bool IsConnecting() const override;
  // Whether the connection is lost, ended, or was never started.
  bool IsDisconnected() const override;

  bool HasConnection() const { return static_cast<bool>(GetConnection()); }
  // The entity of the connection; null when there is none.
  engine::Entity GetConnection() const { return _connectionQuery.First(); }
  engine::ConnectionState GetConnectionState() const;
  bool HasNetworkStreamDisconnected() const;

 private:
  engine::World& _world;
  engine::EntityQuery _connectionQuery;
  ServerAddress _serverAddress;
};

}  // namespace net
