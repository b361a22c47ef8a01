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

// The network side of a client or server world: its links, and everything that is sent over them.
class Net {
 public:
  explicit Net(World& world);
  Net(const Net&) = delete;
  Net& operator=(const Net&) = delete;
  ~Net();  // ends all links

  // The layouts of everything that is sent. Register them before the first connection.
  LayoutRegistry& Layouts() { return *_layouts; }
  Replicas& GetReplicas() { return *_replicas; }
  // For servers: replicas that single clients must not see.
  Relevancy& GetRelevancy();

  // For development versions with different remote calls: only compares components when connecting.
  void IgnoreCallsInProtocol();

  // Call both before the first Listen or Connect. Without UseLocal, packets are sent over UDP.
  void UseLocal(int scope = 0);
  void UseConditions(const LinkConditions& conditions);

  // False when the port is already in use.
  bool Listen(uint16_t port);
  // Returns the new connection entity at once. For an invalid address, the link ends with Timeout.
  Entity Connect(const std::string& address, uint16_t port);
  // Takes effect at once on this side.
  void Disconnect(Entity connection, DisconnectReason reason = DisconnectReason::Closed);
  ConnectionState StateOf(Entity connection) const;
  // The size of the remote calls that still have to be sent: at most 4,800 bytes are sent in a tick.
  size_t PendingCallBytes(Entity connection) const;

  // The current tick of the server; on a client the tick being predicted, 0 before the first snapshot.
  uint32_t ServerTick() const;
  // The tick at which a client shows other players; on a server the server's tick.
  uint32_t InterpolationTick() const;

  // While the prediction group runs: the tick being predicted, and whether it is the last one in this update. A client
  // predicts a tick several times, the first times only in part.
  uint32_t PredictingTick() const;
  bool IsFinalTick() const;
  // Whether to predict the entity in that tick: rules for predicted entities have to check this, because a client
  // starts at a different tick for each entity. Always true on a server.
  bool ShouldPredict(Entity entity, uint32_t tick) const;

  // For clients: the ticks predicted in the last update, the oldest first; and the number of the server's rows since
  // the last call that differ from the prediction by more than rounding.
  std::span<const PlayedTick> PlayedTicks() const;
  uint32_t TakePredictionErrors();
  // For servers: by template, in the order of Replicas::Templates.
  std::vector<TemplateTraffic> Traffic() const;
  // The replica or copy with that name; null when it doesn't exist.
  Entity FindReplica(ReplicaId name) const;
  // The current replicated words of a replica or copy, and their names: "Position.value[1]".
  RowWords WordsOf(Entity entity) const;
  std::string NameOfWord(Entity entity, size_t word) const;
  // For servers: whether the client has confirmed the current state of all replicas.
  bool IsSettled(Entity connection) const;

  // For systems and classes of this library: only the pointer for this world's kind is set, the other is null.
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
