/*
 * Manages the connections of a world: opens the transport, greets the other side, passes on
 * received packets and sends remote calls. The transport is made at its first use, so its kind and
 * conditions have to be set before listening or connecting. Receive ends stale links, then handles
 * the waiting events; a packet goes to the greeting, to the remote calls or to `_side`, depending
 * on its first byte. SendCalls turns call entities into queued payloads and sends them over
 * greeted links. Every way of ending a link leads through Lose, which frees it, so no reference to
 * the link may be used afterwards.
 */
#include "engine/replication/Links.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/RemoteCall.h"
#include "engine/transport/LocalTransport.h"
#include "engine/transport/UdpTransport.h"

namespace engine {
namespace {

const Logger kLog = Logger::Get("Net");

constexpr double kGreetingPatience = 15;  // seconds until a connection that doesn't greet ends
constexpr int kMostReceivedCalls = 4096;  // of one connection, waiting to be read

// Wraps around after 2^32 milliseconds, about 49.7 days. Compare such times by unsigned
// subtraction, not by size.
uint32_t Milliseconds() {
  return static_cast<uint32_t>(CurrentClock().Nanoseconds() / 1'000'000);
}

}  // namespace

double NetTime() {
  return static_cast<double>(CurrentClock().Nanoseconds()) / 1e9;
}

// The kind becomes the first byte, which Read takes off again. Whatever the writer held is lost.
BitWriter& BeginPacket(BitWriter& writer, PacketKind kind) {
  writer.Clear();
  writer.U8(static_cast<uint8_t>(kind));
  return writer;
}

Links::Links(World& world, LayoutRegistry& layouts)
    : _world(world),
      _layouts(layouts),
      _calls(world.NewQuery().All<SendTo>()),
      _received(world.NewQuery().All<ReceivedFrom>()) {}
Links::~Links() = default;

void Links::UseLocal(int scope) {
  if (_transport) throw InvalidOperation("the transport is in use already");
  _isLocal = true;
  _scope = scope;
}

void Links::UseConditions(const LinkConditions& conditions) {
  if (_transport) throw InvalidOperation("the transport is in use already");
  _conditions = std::make_unique<LinkConditions>(conditions);
}

IPacketTransport& Links::Transport() {
  if (!_transport) {
    if (_isLocal)
      _transport = std::make_unique<LocalTransport>(_scope);
    else
      _transport = std::make_unique<UdpTransport>();
    // The conditions wrap whichever transport was chosen, so they work for local and UDP
    // connections alike.
    if (_conditions) _transport = std::make_unique<ConditionedTransport>(std::move(_transport), *_conditions);
  }
  return *_transport;
}

bool Links::Listen(uint16_t port) {
  return Transport().Listen(port);
}

Entity Links::Connect(const std::string& address, uint16_t port) {
  const PeerId peer = Transport().Connect(address, port);
  // A peer of 0 means that the attempt failed at once. The caller still gets an entity, which
  // carries the reason, but there is no link for it.
  if (peer == 0) return _world.Create(Disconnected{DisconnectReason::Timeout});
  const Entity entity = _world.Create(ConnectionStream{peer}, NetStats());
  _links.push_back(std::make_unique<Link>());
  _links.back()->entity = entity;
  _links.back()->peer = peer;
  return entity;
}

void Links::Disconnect(Entity connection, DisconnectReason reason) {
  Link* link = Find(connection);
  if (!link) return;
  _transport->Disconnect(link->peer, reason);
  Lose(*link, reason);
}

ConnectionState Links::StateOf(Entity connection) const {
  const Link* link = Find(connection);
  return link ? link->state : ConnectionState::Disconnected;
}

size_t Links::PendingCallBytes(Entity connection) const {
  const Link* link = Find(connection);
  return link ? link->calls.WaitingBytes() : 0;
}

Links::Link* Links::Find(PeerId peer) const {
  const auto found = std::ranges::find(_links, peer, &Link::peer);
  return found == _links.end() ? nullptr : found->get();
}

Links::Link* Links::Find(Entity connection) const {
  const auto found = std::ranges::find(_links, connection, &Link::entity);
  // Accepted links have no entity until they are greeted, so a search for the null entity would
  // find one of them.
  return found == _links.end() || !connection ? nullptr : found->get();
}

void Links::Lose(Link& link, DisconnectReason reason) {
  // Copied because erasing the link in the next line destroys it. The link is gone before OnLost
  // is called, so looking it up from there finds nothing.
  const Entity connection = link.entity;
  std::erase_if(_links, [&](const auto& other) { return other.get() == &link; });
  // Without an entity the link was never announced to `_side`, so there is nothing to take back.
  if (!connection) return;
  _world.Remove<ConnectionStream>(connection);
  _world.Remove<NetStats>(connection);
  _world.Add(connection, Disconnected{reason});
  _side->OnLost(connection);
}

// Ends links whose entity was destroyed, and links whose other side connected but doesn't greet.
void Links::EndStale() {
  // Goes backwards because Lose erases the current link; the links that move down have been
  // checked already.
  for (size_t i = _links.size(); i-- > 0;) {
    Link& link = *_links[i];
    const bool isSilent =
        link.state == ConnectionState::Connected && !link.isGreeted && NetTime() - link.since > kGreetingPatience;
    if (!isSilent && (!link.entity || _world.Exists(link.entity))) continue;
    const DisconnectReason reason = isSilent ? DisconnectReason::Timeout : DisconnectReason::Closed;
    _transport->Disconnect(link.peer, reason);
    Lose(link, reason);
  }
}

void Links::Receive() {
  if (!_transport) return;
  EndStale();
  while (_transport->Poll(_event)) {
    if (_event.kind == TransportEvent::Kind::Connected) {
      Greet(_event.peer);
      continue;
    }
    Link* link = Find(_event.peer);
    // Events may still arrive for a peer whose link has ended on this side.
    if (!link) continue;
    if (_event.kind == TransportEvent::Kind::Packet)
      Read(*link, _event);
    else
      Lose(*link, _event.reason);
  }
  // Runs once after all events, so the numbers are renewed even for connections that received
  // nothing.
  for (const auto& link : _links)
    if (NetStats* stats = _world.Get<NetStats>(link->entity)) {
      stats->now = Milliseconds();
      stats->callBytesWaiting = static_cast<uint32_t>(link->calls.WaitingBytes());
    }
}

// Begins a link: both sides first send the hash of their layouts.
void Links::Greet(PeerId peer) {
  // Connect has made a link for an outgoing connection already. For an incoming one it is made
  // here, without an entity.
  Link* link = Find(peer);
  if (!link) {
    link = _links.emplace_back(std::make_unique<Link>()).get();
    link->peer = peer;
  }
  link->state = ConnectionState::Connected;
  link->since = NetTime();
  BeginPacket(_writer, PacketKind::Hello).U64(Protocol());
  _transport->Send(peer, _writer.Data(), Delivery::Reliable);
}

uint64_t Links::Protocol() {
  // The hash must stay the same for every later greeting, so registration ends with its first use.
  _layouts.Close();
  return _layouts.Hash(_checksCalls);
}

void Links::Send(Entity connection, std::span<const uint8_t> packet, Delivery delivery) {
  // A link exists only once there is a transport, so finding one also makes the use of
  // `_transport` below valid.
  const Link* link = Find(connection);
  if (!link) return;
  _transport->Send(link->peer, packet, delivery);
  if (NetStats* stats = _world.Get<NetStats>(connection)) {
    ++stats->packetsOut;
    stats->bytesOut += packet.size();
  }
}

void Links::Flush() {
  if (_transport) _transport->Flush();
}

void Links::Read(Link& link, const TransportEvent& packet) {
  const Entity connection = link.entity;  // the link may end with this packet
  if (NetStats* stats = _world.Get<NetStats>(connection)) {
    ++stats->packetsIn;
    stats->bytesIn += packet.data.size();
    stats->lastPacket = Milliseconds();
  }
  BitReader reader(packet.data);
  const auto kind = static_cast<PacketKind>(reader.U8());
  // The result says whether the packet was understood; the others are counted as dropped. The
  // statistics are fetched again afterwards, since reading may have ended the connection.
  const bool isRead = kind == PacketKind::Hello   ? ReadHello(link, reader)
                      : !connection               ? false  // nothing counts before the greeting
                      : kind == PacketKind::Calls ? ReadCalls(connection, reader)
                                                  : _side->Read(connection, kind, reader);
  NetStats* stats = isRead ? nullptr : _world.Get<NetStats>(connection);
  if (stats) ++stats->packetsDropped;
}

bool Links::ReadHello(Link& link, BitReader& reader) {
  const uint64_t protocol = reader.U64();
  // A greeting that is cut short leaves the link ungreeted. A second complete one is refused, so
  // OnGreeted runs at most once for a link.
  if (reader.Failed() || std::exchange(link.isGreeted, true)) return false;
  if (protocol == Protocol()) {
    // An incoming connection becomes visible in the world only here, after its hash has matched.
    // An outgoing one has had its entity since Connect.
    if (!link.entity) link.entity = _world.Create(ConnectionStream{link.peer}, NetStats());
    _side->OnGreeted(link.entity);
    return true;
  }
  kLog.Error("The other side describes its traffic differently");
  _transport->Disconnect(link.peer, DisconnectReason::Protocol);
  Lose(link, DisconnectReason::Protocol);
  // True although the link has ended: the packet itself was readable.
  return true;
}

bool Links::ReadCalls(Entity connection, BitReader& reader) {
  const Direction toHere = _world.IsServer() ? Direction::ToServer : Direction::ToClient;
  bool isSound = true;
  while (reader.BitsLeft() > 0) {
    const size_t type = reader.U16();
    const size_t size = reader.U16();
    // The size has to be checked before the payload is read into the fixed array below. After a
    // wrong size or type the rest of the packet is given up, but calls already received from it
    // remain.
    if (size > CallQueue::kMostPayload || type >= _layouts.Calls().size()) return false;
    std::array<uint8_t, CallQueue::kMostPayload> payload;
    reader.Bytes({payload.data(), size});
    if (reader.Failed()) return false;
    const CallLayout& call = _layouts.Calls()[type];
    // A reader of its own keeps a call within its payload. If the call is refused, the loop goes
    // on with the next one, whose start is known from the size.
    BitReader fields({payload.data(), size});
    // The order matters: `receive` creates the entity, so direction and room are checked before
    // it.
    if (!HasAny(call.direction, toHere) || !HasRoom(connection) || !call.receive(_world, connection, call, fields))
      isSound = false;
  }
  return isSound;
}

bool Links::HasRoom(Entity connection) {
  // While all connections together stay below the limit, no single one can reach it, and the
  // slower count isn't needed.
  if (_received.Count() < kMostReceivedCalls) return true;
  int count = 0;
  Each(_received, [&](Entity call) { count += _world.Get<ReceivedFrom>(call)->connection == connection; });
  return count < kMostReceivedCalls;
}

void Links::SendCalls() {
  Each(_calls, [this](Entity call) {
    // The guard destroys the entity even if QueueCall throws, so an invalid call isn't tried again
    // the next time.
    const ScopeGuard end([&] { _world.Destroy(call); });
    QueueCall(call);
  });
  for (const auto& link : _links)
    if (link->isGreeted)
      link->calls.Send(static_cast<uint8_t>(PacketKind::Calls),
                       [&](std::span<const uint8_t> packet) { Send(link->entity, packet, Delivery::Reliable); });
  Flush();
}

void Links::QueueCall(Entity entity) {
  const SendTo target = *_world.Get<SendTo>(entity);
  const Direction direction = _world.IsServer() ? Direction::ToClient : Direction::ToServer;
  const std::vector<CallLayout>& types = _layouts.Calls();
  // Takes the first registered type whose message the entity has. Its position in the list is the
  // number that is sent, which is why both sides have to register in the same order.
  const auto type = std::ranges::find_if(types, [&](const CallLayout& call) { return call.find(_world, entity); });
  if (type == types.end()) throw InvalidOperation("a call without a registered message");
  if (!HasAny(type->direction, direction)) throw InvalidOperation(type->name + " doesn't go that way");
  _writer.Clear();
  type->write(_writer, type->find(_world, entity));
  for (const auto& link : _links)
    if (link->entity && (target.everyone || link->entity == target.connection))
      link->calls.Add(static_cast<uint16_t>(type - types.begin()), _writer.Data());
}

}  // namespace engine
