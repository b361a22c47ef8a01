#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/entity/Query.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/CallQueue.h"
#include "engine/replication/Connection.h"
#include "engine/transport/LinkConditions.h"

namespace engine {

class LayoutRegistry;
class World;

// The first byte of every packet.
enum class PacketKind : uint8_t {
  Hello,      // both ways, once: the hash of the LayoutRegistry
  Welcome,    // to the client: its network id
  Templates,  // to the client when it gets InGame
  Calls,
  Snapshot,  // to the client, unreliable
  Commands,  // to the server, unreliable: also confirms snapshots
};
constexpr double kHeldSteps = 10'000;  // steps per second: the precision of the server's delay of a packet
constexpr size_t kTemplateName = 64;   // the maximum number of bytes for a template's name
BitWriter& BeginPacket(BitWriter& writer, PacketKind kind);

// The program's clock in seconds.
double NetTime();

// The functions that differ between the client's and the server's side of a link.
class INetSide {
 public:
  virtual ~INetSide() = default;

  // Both sides have registered the same layouts.
  virtual void OnGreeted(Entity connection) = 0;
  // The connection was lost.
  virtual void OnLost(Entity connection) = 0;
  // False for an unreadable packet, and for one that this side doesn't accept.
  virtual bool Read(Entity connection, PacketKind kind, BitReader& reader) = 0;
};

// The links of a world: connects and disconnects them, and sends and receives packets and remote calls.
class Links {
 public:
  Links(World& world, LayoutRegistry& layouts);
  ~Links();

  // Sets the world's own side. Call it before anything else.
  void SetSide(INetSide& side) { _side = &side; }

  void UseLocal(int scope);
  void UseConditions(const LinkConditions& conditions);
  void IgnoreCallsInProtocol() { _checksCalls = false; }

  bool Listen(uint16_t port);
  Entity Connect(const std::string& address, uint16_t port);
  void Disconnect(Entity connection, DisconnectReason reason);
  ConnectionState StateOf(Entity connection) const;
  size_t PendingCallBytes(Entity connection) const;

  void Receive();
  void Send(Entity connection, std::span<const uint8_t> packet, Delivery delivery);
  void Flush();
  // Sends the remote calls that were made since the last call, in order.
  void SendCalls();

 private:
  struct Link {
    Entity entity;  // on a server null until the greeting
    PeerId peer = 0;
    ConnectionState state = ConnectionState::Connecting;
    bool isGreeted = false;
    double since = 0;  // the time of NetTime
    CallQueue calls;
  };

  IPacketTransport& Transport();
  uint64_t Protocol();
  Link* Find(PeerId peer) const;
  Link* Find(Entity connection) const;
  void EndStale();
  bool HasRoom(Entity connection);
  void Greet(PeerId peer);
  void Lose(Link& link, DisconnectReason reason);
  void Read(Link& link, const TransportEvent& packet);
  bool ReadHello(Link& link, BitReader& reader);
  bool ReadCalls(Entity connection, BitReader& reader);
  void QueueCall(Entity call);

  World& _world;
  LayoutRegistry& _layouts;
  INetSide* _side = nullptr;
  bool _isLocal = false;
  int _scope = 0;
  bool _checksCalls = true;
  std::unique_ptr<LinkConditions> _conditions;
  std::unique_ptr<IPacketTransport> _transport;  // made by the first Listen or Connect
  std::vector<std::unique_ptr<Link>> _links;     // in the order of connecting
  EntityQuery _calls;
  EntityQuery _received;
  TransportEvent _event;
  BitWriter _writer;
};

}  // namespace engine
