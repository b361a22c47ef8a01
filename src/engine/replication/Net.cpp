#include "engine/replication/Net.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/CallQueue.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/EntityRows.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Prediction.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/RemoteCall.h"
#include "engine/replication/ReplicaCopies.h"
#include "engine/replication/SnapshotSender.h"
#include "engine/replication/Ticks.h"
#include "engine/transport/LocalTransport.h"
#include "engine/transport/UdpTransport.h"

namespace engine {

// The first byte of every packet.
enum class PacketKind : uint8_t {
  Hello,      // both ways, once: the hash of what travels
  Welcome,    // to the client: its network id
  Templates,  // to the client when it goes in game
  Calls,
  Snapshot,  // to the client, unreliable
  Commands,  // to the server, unreliable: confirms snapshots, too
};

namespace {

const Logger _log = Logger::Get("Net");

constexpr double kHeldSteps = 10'000;  // in a second: how exactly a server tells how long it held a packet
constexpr size_t kTemplateName = 64;

double Now() {
  return static_cast<double>(CurrentClock().Nanoseconds()) / 1e9;
}
uint32_t Milliseconds(double seconds) {
  return static_cast<uint32_t>(static_cast<uint64_t>(seconds * 1000));
}

}  // namespace

struct Net::Link {
  Entity entity;
  PeerId peer = 0;
  ConnectionState state = ConnectionState::Connecting;
  CallQueue calls;

  // Servers
  int32_t networkId = 0;
  SnapshotSender::Client* snapshots = nullptr;  // from going in game on
  uint32_t stamp = 0;                           // the client's newest, and when it came
  double stampArrival = 0;

  // Clients: when the newest stamps were sent
  static constexpr uint32_t kStamps = 256;
  uint32_t lastStamp = 0;
  std::array<double, kStamps> stampTimes{};
};

Net::Net(World& world)
    : _world(world),
      _layouts(std::make_unique<LayoutRegistry>()),
      _replicas(std::make_unique<Replicas>(world, *_layouts)),
      _relevancy(std::make_unique<Relevancy>()),
      _calls(world.NewQuery().All<SendTo>()),
      _writer(std::make_unique<BitWriter>()) {
  if (world.IsServer()) {
    _sender = std::make_unique<SnapshotSender>(world, *_replicas);
  } else {
    _copies = std::make_unique<ReplicaCopies>(world, *_replicas);
    _clock = std::make_unique<ClientClock>();
    _prediction = std::make_unique<Prediction>(world, *_replicas, *_copies);
  }
}

Net::~Net() = default;

void Net::UseLocal(int scope) {
  if (_transport) throw InvalidOperation("the transport is in use already");
  _isLocal = true;
  _scope = scope;
}

void Net::UseConditions(const LinkConditions& conditions) {
  if (_transport) throw InvalidOperation("the transport is in use already");
  _conditions = std::make_unique<LinkConditions>(conditions);
}

IPacketTransport& Net::Transport() {
  if (!_transport) {
    if (_isLocal)
      _transport = std::make_unique<LocalTransport>(_scope);
    else
      _transport = std::make_unique<UdpTransport>();
    if (_conditions) _transport = std::make_unique<ConditionedTransport>(std::move(_transport), *_conditions);
  }
  return *_transport;
}

bool Net::Listen(uint16_t port) {
  return Transport().Listen(port);
}

Entity Net::Connect(const std::string& address, uint16_t port) {
  _layouts->Close();
  const Entity entity = _world.Create();
  const PeerId peer = Transport().Connect(address, port);
  if (peer == 0) {
    _world.Add(entity, Disconnected{DisconnectReason::Timeout});
    return entity;
  }
  _links.push_back(std::make_unique<Link>());
  _links.back()->entity = entity;
  _links.back()->peer = peer;
  _world.Add(entity, ConnectionStream{peer});
  _world.Add(entity, NetStats());
  return entity;
}

void Net::Disconnect(Entity connection, DisconnectReason reason) {
  Link* link = FindLink(connection);
  if (!link) return;
  _transport->Disconnect(link->peer, reason);
  Lose(*link, reason);
}

ConnectionState Net::StateOf(Entity connection) const {
  const Link* link = FindLink(connection);
  return link ? link->state : ConnectionState::Disconnected;
}

size_t Net::PendingCallBytes(Entity connection) const {
  const Link* link = FindLink(connection);
  return link ? link->calls.WaitingBytes() : 0;
}

Net::Link* Net::FindLink(PeerId peer) const {
  const auto found = std::ranges::find(_links, peer, &Link::peer);
  return found == _links.end() ? nullptr : found->get();
}

Net::Link* Net::FindLink(Entity connection) const {
  const auto found = std::ranges::find(_links, connection, &Link::entity);
  return found == _links.end() || !connection ? nullptr : found->get();
}

// The entity stays; what becomes of it then differs between the sides.
void Net::Lose(Link& link, DisconnectReason reason) {
  const Entity entity = link.entity;
  if (link.snapshots) _sender->Disconnect(*link.snapshots);
  if (_copies) {
    _copies->DropAll();
    *_clock = ClientClock();
  }
  std::erase_if(_links, [&](const auto& other) { return other.get() == &link; });
  if (!_world.Exists(entity)) return;
  _world.Remove<ConnectionStream>(entity);
  _world.Add(entity, Disconnected{reason});
  if (_sender) _lost.push_back({entity});
}

void Net::SeeLost() {
  for (Lost& lost : _lost) lost.wasSeen = true;
}

void Net::Receive() {
  std::erase_if(_lost, [&](const Lost& lost) {
    if (lost.wasSeen) _world.Destroy(lost.connection);
    return lost.wasSeen;
  });
  // destroying a connection's entity ends its link
  for (size_t i = _links.size(); i-- > 0;)
    if (Link& link = *_links[i]; link.entity && !_world.Exists(link.entity)) {
      _transport->Disconnect(link.peer, DisconnectReason::Closed);
      Lose(link, DisconnectReason::Closed);
    }
  while (_transport && _transport->Poll(_event)) {
    Link* link = FindLink(_event.peer);
    switch (_event.kind) {
      case TransportEvent::Kind::Connected:
        Greet(link, _event.peer);
        break;
      case TransportEvent::Kind::Packet:
        if (link) Read(*link, _event);
        break;
      case TransportEvent::Kind::Disconnected:
        if (link) Lose(*link, _event.reason);
        break;
    }
  }
  if (_clock) {
    const TickRate* rate = _world.Single<TickRate>();
    const ClientTickRate* settings = _world.Single<ClientTickRate>();
    _clock->Advance(Now(), rate ? *rate : TickRate(), settings ? *settings : ClientTickRate());
  }
  UpdateStats();
}

void Net::UpdateStats() {
  for (const auto& link : _links)
    if (NetStats* stats = _world.Get<NetStats>(link->entity)) {
      stats->now = Milliseconds(Now());
      stats->callBytesWaiting = static_cast<uint32_t>(link->calls.WaitingBytes());
      if (_clock) stats->roundTrip = static_cast<float>(_clock->RoundTrip() * 1000);
    }
}

// Both sides begin with the hash of what travels. A server makes the connection's entity when it has seen the client's.
void Net::Greet(Link* link, PeerId peer) {
  if (!link) {
    if (!_sender) return;
    _links.push_back(std::make_unique<Link>());
    link = _links.back().get();
    link->peer = peer;
  }
  link->state = ConnectionState::Connected;
  BitWriter hello;
  hello.U8(static_cast<uint8_t>(PacketKind::Hello));
  hello.U64(Protocol());
  Send(*link, hello.Data(), Delivery::Reliable);
}

uint64_t Net::Protocol() {
  _layouts->Close();
  return _layouts->Hash(_checksCalls);
}

void Net::Send(Link& link, std::span<const uint8_t> packet, Delivery delivery) {
  _transport->Send(link.peer, packet, delivery);
  if (NetStats* stats = _world.Get<NetStats>(link.entity)) {
    ++stats->packetsOut;
    stats->bytesOut += packet.size();
  }
}

void Net::Read(Link& link, const TransportEvent& packet) {
  if (NetStats* stats = _world.Get<NetStats>(link.entity)) {
    ++stats->packetsIn;
    stats->bytesIn += packet.data.size();
    stats->lastPacket = Milliseconds(Now());
  }
  const Entity connection = link.entity;
  BitReader reader(packet.data);
  if (!ReadKind(link, static_cast<PacketKind>(reader.U8()), reader))
    if (NetStats* stats = _world.Get<NetStats>(connection)) ++stats->packetsDropped;
}

// False for what can't be read, or isn't for this side.
bool Net::ReadKind(Link& link, PacketKind kind, BitReader& reader) {
  const bool isServer = _sender != nullptr;
  if (kind == PacketKind::Hello) return ReadHello(link, reader);
  if (isServer && !link.entity) return false;  // nothing before the greeting
  switch (kind) {
    case PacketKind::Welcome:
      return !isServer && ReadWelcome(link, reader);
    case PacketKind::Templates:
      return !isServer && ReadTemplates(reader);
    case PacketKind::Snapshot:
      return !isServer && ReadSnapshot(link, reader);
    case PacketKind::Commands:
      return isServer && ReadCommands(link, reader);
    case PacketKind::Calls:
      return ReadCalls(link, reader);
    default:
      return false;
  }
}

bool Net::ReadHello(Link& link, BitReader& reader) {
  const uint64_t protocol = reader.U64();
  if (reader.Failed() || (_sender && link.entity)) return false;
  if (protocol != Protocol()) {
    _log.Error("The other side describes its traffic differently");
    _transport->Disconnect(link.peer, DisconnectReason::Protocol);
    Lose(link, DisconnectReason::Protocol);
    return true;
  }
  if (!_sender) return true;
  link.entity = _world.Create();
  link.networkId = ++_lastNetworkId;
  _world.Add(link.entity, ConnectionStream{link.peer});
  _world.Add(link.entity, NetworkId{link.networkId});
  _world.Add(link.entity, NetStats());
  BitWriter welcome;
  welcome.U8(static_cast<uint8_t>(PacketKind::Welcome));
  welcome.I32(link.networkId);
  Send(link, welcome.Data(), Delivery::Reliable);
  return true;
}

bool Net::ReadWelcome(Link& link, BitReader& reader) {
  const int32_t networkId = reader.I32();
  if (reader.Failed()) return false;
  _world.Add(link.entity, NetworkId{networkId});
  return true;
}

bool Net::ReadCalls(Link& link, BitReader& reader) {
  const Entity connection = link.entity;
  const Direction toHere = _sender ? Direction::ToServer : Direction::ToClient;
  bool sound = true;
  while (reader.BitsLeft() > 0) {
    const size_t type = reader.U16();
    std::vector<uint8_t> payload(std::min<size_t>(reader.U16(), CallQueue::kMostPayload + 1));
    reader.Bytes(payload);
    if (reader.Failed() || type >= _layouts->Calls().size()) return false;
    const CallLayout& call = _layouts->Calls()[type];
    BitReader fields(payload);
    if (!Includes(call.direction, toHere) || !call.receive(_world, connection, call, fields)) sound = false;
  }
  return sound;
}

bool Net::ReadTemplates(BitReader& reader) {
  std::vector<std::pair<uint64_t, std::string>> templates;
  const uint32_t count = reader.U16();
  for (uint32_t i = 0; i < count && !reader.Failed(); ++i) {
    const uint64_t hash = reader.U64();
    templates.emplace_back(hash, reader.Text(kTemplateName));
  }
  if (reader.Failed()) return false;
  _copies->ExpectTemplates(std::move(templates));
  return true;
}

bool Net::ReadSnapshot(Link& link, BitReader& reader) {
  if (!_world.Has<InGame>(link.entity)) return true;  // not yet: the server repeats it
  if (!_copies->MatchTemplates()) {
    Disconnect(link.entity, DisconnectReason::Protocol);
    return true;
  }
  const uint32_t stamp = reader.U32();
  const double held = reader.U16() / kHeldSteps;
  const uint32_t missing = _copies->NewestPacket();
  if (!_copies->Read(reader)) return false;
  const double now = Now();
  if (stamp > 0 && link.lastStamp - stamp < Link::kStamps)
    _clock->OnRoundTrip(std::max(0.0, now - link.stampTimes[stamp % Link::kStamps] - held));
  _clock->OnSnapshot(_copies->NewestTick(), now);
  if (NetStats* stats = _world.Get<NetStats>(link.entity)) stats->packetsLost += _copies->NewestPacket() - missing - 1;
  return true;
}

bool Net::ReadCommands(Link& link, BitReader& reader) {
  const uint32_t newest = reader.U32(), before = reader.U32(), stamp = reader.U32(), delay = reader.PackedUInt(0);
  if (reader.Failed()) return false;
  if (link.snapshots) _sender->Confirm(*link.snapshots, newest, before);
  if (IsNewer(stamp, link.stamp)) {
    link.stamp = stamp;
    link.stampArrival = Now();
  }
  const CommandTarget* target = _world.Get<CommandTarget>(link.entity);
  if (!target || !_layouts->Commands().read) return true;
  if (CommandDelay* delayed = _world.Get<CommandDelay>(target->entity)) delayed->ticks = delay;
  _layouts->Commands().read(_world, target->entity, reader, ServerTick());
  return !reader.Failed();
}

void Net::SendCommands() {
  for (const auto& link : _links) {
    if (!_world.Has<NetworkId>(link->entity)) continue;
    BitWriter& writer = *_writer;
    writer.Clear();
    writer.U8(static_cast<uint8_t>(PacketKind::Commands));
    writer.U32(_copies->NewestPacket());
    writer.U32(_copies->PacketsBefore());
    writer.U32(++link->lastStamp);
    link->stampTimes[link->lastStamp % Link::kStamps] = Now();
    writer.PackedUInt(ServerTick() - InterpolationTick(), 0);
    const CommandTarget* target = _world.Get<CommandTarget>(link->entity);
    if (target && _layouts->Commands().write) _layouts->Commands().write(_world, target->entity, writer);
    Send(*link, writer.Data(), Delivery::Unreliable);
  }
  if (_transport) _transport->Flush();
}

void Net::BeginReplicas() {
  if (_sender) return _sender->AdoptAll(ServerTick());
  _copies->DestroyVanished();
  _copies->ListArrivals(*_clock);
}

void Net::ShowCopies() {
  _copies->MakeArrivals(*_clock);
  _copies->ShowInterpolated(*_clock);
}

void Net::Predict(FunctionRef<void()> playTick) {
  if (_sender) return playTick();
  const TickRate* rate = _world.Single<TickRate>();
  _prediction->Run(*_clock, static_cast<float>((rate ? *rate : TickRate()).Interval()), playTick);
}

void Net::Adopt(Entity replica) {
  _sender->Adopt(replica, ServerTick());
}

void Net::SendSnapshots() {
  const uint32_t tick = ServerTick();
  const TickRate* rate = _world.Single<TickRate>();
  if (tick % (rate ? *rate : TickRate()).TicksPerSnapshot() != 0) return;
  _sender->WriteRows(tick);
  for (const auto& link : _links) {
    if (!_world.Has<InGame>(link->entity)) continue;
    if (!link->snapshots) {
      link->snapshots = &_sender->Connect(link->entity, link->networkId);
      SendTemplates(*link);
    }
    const auto head = [&](BitWriter& writer) {
      const double held = link->stamp ? (Now() - link->stampArrival) * kHeldSteps : 0;
      writer.U8(static_cast<uint8_t>(PacketKind::Snapshot));
      writer.U32(link->stamp);
      writer.U16(static_cast<uint16_t>(std::min(held, 65535.0)));
    };
    _sender->SendTo(*link->snapshots, tick, *_relevancy, head,
                    [&](std::span<const uint8_t> packet) { Send(*link, packet, Delivery::Unreliable); });
  }
}

// Calls leave in the order in which they were made.
void Net::SendCalls() {
  Each(_calls, [this](Entity call) {
    ScopeGuard end([&] { _world.Destroy(call); });
    SendCall(call);
  });
  for (const auto& link : _links)
    link->calls.Send(static_cast<uint8_t>(PacketKind::Calls),
                     [&](std::span<const uint8_t> packet) { Send(*link, packet, Delivery::Reliable); });
  if (_transport) _transport->Flush();
}

void Net::SendCall(Entity entity) {
  const SendTo target = *_world.Get<SendTo>(entity);
  const Direction direction = _sender ? Direction::ToClient : Direction::ToServer;
  const std::vector<CallLayout>& types = _layouts->Calls();
  for (size_t type = 0; type < types.size(); ++type) {
    const void* message = types[type].find(_world, entity);
    if (!message) continue;
    if (!Includes(types[type].direction, direction)) throw InvalidOperation(types[type].name + " doesn't go that way");
    _writer->Clear();
    types[type].write(*_writer, message);
    for (const auto& link : _links)
      if (link->entity && (target.everyone || link->entity == target.connection))
        link->calls.Add(static_cast<uint16_t>(type), _writer->Data());
    return;
  }
  throw InvalidOperation("a call without a registered message");
}

uint32_t Net::ServerTick() const {
  return _clock ? _clock->PlayedTick() : _world.Tick();
}
uint32_t Net::InterpolationTick() const {
  return _clock ? _clock->InterpolationTick() : _world.Tick();
}
uint32_t Net::PredictingTick() const {
  return _prediction ? _prediction->Tick() : _world.Tick();
}
bool Net::IsFinalTick() const {
  return !_prediction || _prediction->IsFinalTick();
}
bool Net::ShouldPredict(Entity entity, uint32_t tick) const {
  if (_sender) return true;
  const Predicted* predicted = _world.Get<Predicted>(entity);
  return predicted && IsNewer(tick, predicted->start);
}
std::span<const PlayedTick> Net::PlayedTicks() const {
  return _prediction ? std::span<const PlayedTick>(_prediction->PlayedTicks()) : std::span<const PlayedTick>();
}
uint32_t Net::TakePredictionErrors() {
  return _prediction ? _prediction->TakeErrors() : 0;
}
std::vector<TemplateTraffic> Net::Traffic() const {
  return _sender ? _sender->Traffic() : std::vector<TemplateTraffic>();
}
const IReplicaNames& Net::Names() const {
  return _sender ? static_cast<const IReplicaNames&>(*_sender) : *_copies;
}
Entity Net::FindReplica(ReplicaId name) const {
  return Names().FindReplica(name);
}
RowWords Net::WordsOf(Entity entity) const {
  RowWords row;
  const Replica* replica = _world.Get<Replica>(entity);
  if (replica) WriteRow(_world, entity, _replicas->Templates()[replica->type].layout, Names(), row);
  return row;
}
std::string Net::NameOfWord(Entity entity, size_t word) const {
  const Replica* replica = _world.Get<Replica>(entity);
  return replica ? _replicas->Templates()[replica->type].layout.NameOf(word) : std::string();
}
bool Net::IsSettled(Entity connection) const {
  const Link* link = FindLink(connection);
  return link && link->snapshots && _sender->IsSettled(*link->snapshots);
}

void Net::SendTemplates(Link& link) {
  const std::vector<ReplicaTemplate>& templates = _replicas->Templates();
  BitWriter writer;
  writer.U8(static_cast<uint8_t>(PacketKind::Templates));
  writer.U16(static_cast<uint16_t>(templates.size()));
  for (const ReplicaTemplate& type : templates) {
    writer.U64(type.hash);
    writer.Text(std::string_view(type.settings.name).substr(0, kTemplateName), kTemplateName);
  }
  Send(link, writer.Data(), Delivery::Reliable);
}

}  // namespace engine
