#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RowLayout.h"
#include "engine/transport/LinkConditions.h"

namespace engine {

class ClientNet;
class LayoutRegistry;
class Links;
class Relevancy;
class Replicas;
class ServerNet;
class World;
struct PlayedTick;
struct TemplateTraffic;

// The network side of a client or server world: its links, and what travels over them.
class Net {
 public:
  explicit Net(World& world);
  Net(const Net&) = delete;
  Net& operator=(const Net&) = delete;
  ~Net();  // ends all links

  // What travels. Registered before the first connection.
  LayoutRegistry& Layouts() { return *_layouts; }
  Replicas& GetReplicas() { return *_replicas; }
  // Servers: what single clients must not see.
  Relevancy& GetRelevancy();

  // Programs under development, whose remote calls may differ between the sides: only components are compared then.
  void IgnoreCallsInProtocol();

  // Both before the first Listen or Connect; without UseLocal packets go over UDP.
  void UseLocal(int scope = 0);
  void UseConditions(const LinkConditions& conditions);

  // False when the port is taken.
  bool Listen(uint16_t port);
  // Makes the connection entity at once. An address that is none ends the link with Timeout.
  Entity Connect(const std::string& address, uint16_t port);
  // Takes effect at once on this side.
  void Disconnect(Entity connection, DisconnectReason reason = DisconnectReason::Closed);
  ConnectionState StateOf(Entity connection) const;
  // Bytes of remote calls that wait for their turn: at most 4,800 leave in a tick.
  size_t PendingCallBytes(Entity connection) const;

  // The tick that runs on the server; on a client the one being played, 0 before the first snapshot.
  uint32_t ServerTick() const;
  // The tick at which a client shows others; on a server the server's.
  uint32_t InterpolationTick() const;

  // While the prediction group runs: the tick that it plays, and whether this is the update's last one. A client plays
  // a tick several times, first in parts.
  uint32_t PredictingTick() const;
  bool IsFinalTick() const;
  // Rules for predicted entities ask this for each one: a client starts from a different tick with each. On a server
  // always true.
  bool ShouldPredict(Entity entity, uint32_t tick) const;

  // Clients: the ticks played in the last update, oldest first; and how many of the server's rows since the last call
  // differ from what was played here for their tick, by more than rounding.
  std::span<const PlayedTick> PlayedTicks() const;
  uint32_t TakePredictionErrors();
  // Servers: by template, in the order of Replicas::Templates.
  std::vector<TemplateTraffic> Traffic() const;
  // The replica or copy of that name; null when it isn't there.
  Entity FindReplica(ReplicaId name) const;
  // The replicated words of a replica or copy as they are now, and what they are: "Position.value[1]".
  RowWords WordsOf(Entity entity) const;
  std::string NameOfWord(Entity entity, size_t word) const;
  // Servers: true when the client has confirmed the present state of all replicas.
  bool IsSettled(Entity connection) const;

  // For the systems and classes of this layer: the side of the world that this is; the other one is null.
  ClientNet* Client() const { return _client.get(); }
  ServerNet* Server() const { return _server.get(); }
  void Receive();
  void SendCalls();

 private:
  const IReplicaNames& Names() const;

  World& _world;
  std::unique_ptr<LayoutRegistry> _layouts;
  std::unique_ptr<Replicas> _replicas;
  std::unique_ptr<Links> _links;
  std::unique_ptr<ClientNet> _client;
  std::unique_ptr<ServerNet> _server;
};

}  // namespace engine
