/*
 * Numbers each greeted connection, takes in its command packets and sends it snapshots through a
 * SnapshotSender. Read passes the client's confirmations to the sender and keeps its newest stamp;
 * SendSnapshots has the rows written once, then sends to each client in game and returns that
 * stamp to it. A client joins the sender only at its first snapshot, so its snapshots pointer is
 * null until then. A lost connection leaves the sender at once, but its entity waits in _lost
 * until SeeLost and a later DestroyLost have run.
 */
#include "engine/replication/ServerNet.h"

#include <algorithm>

#include "engine/entity/TickRate.h"
#include "engine/entity/World.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Ticks.h"

namespace engine {

struct ServerNet::Client {
  SnapshotSender::Client* snapshots = nullptr;  // null until the client is in game
  uint32_t stamp = 0;                           // the newest stamp that came, and when
  double stampArrival = 0;
};

ServerNet::ServerNet(World& world, LayoutRegistry& layouts, Replicas& replicas, Links& links)
    : _world(world),
      _layouts(layouts),
      _replicas(replicas),
      _links(links),
      _sender(world, replicas),
      _inGame(world.NewQuery().All<ConnectionStream, InGame, Client>()) {
  links.SetSide(*this);
}

void ServerNet::OnGreeted(Entity connection) {
  // Numbers start at 1, so the 0 that marks a replica without an owner matches no client.
  const int32_t networkId = ++_lastNetworkId;
  _world.Add(connection, NetworkId{networkId});
  _world.Add(connection, Client());
  BeginPacket(_writer, PacketKind::Welcome).I32(networkId);
  _links.Send(connection, _writer.Data(), Delivery::Reliable);
}

void ServerNet::OnLost(Entity connection) {
  _sender.Disconnect(connection);
  _world.Remove<Client>(connection);
  _lost.push_back({connection});
}

void ServerNet::DestroyLost() {
  std::erase_if(_lost, [&](const Lost& lost) {
    if (lost.wasSeen) _world.Destroy(lost.connection);
    return lost.wasSeen;
  });
}

void ServerNet::SeeLost() {
  for (Lost& lost : _lost) lost.wasSeen = true;
}

bool ServerNet::Read(Entity connection, PacketKind kind, BitReader& reader) {
  Client* client = _world.Get<Client>(connection);
  if (kind != PacketKind::Commands || !client) return false;
  const uint32_t newest = reader.U32(), before = reader.U32(), stamp = reader.U32(), delay = reader.PackedUInt(0);
  // Nothing read so far has been used yet, so a packet that is cut short confirms nothing and
  // leaves the stamp alone.
  if (reader.Failed()) return false;
  if (client->snapshots) _sender.Confirm(*client->snapshots, newest, before);
  // A packet that comes late with an older stamp must not replace the newer one or its arrival
  // time.
  if (IsNewer(stamp, client->stamp)) {
    client->stamp = stamp;
    client->stampArrival = NetTime();
  }
  const CommandTarget* target = _world.Get<CommandTarget>(connection);
  // The confirmation and the stamp have been used by now, so the packet counts as read although
  // its commands are left alone.
  if (!target || !_layouts.Commands().read) return true;
  if (CommandDelay* delayed = _world.Get<CommandDelay>(target->entity))
    delayed->ticks = std::min(delay, LongestDelay(*client));
  _layouts.Commands().read(_world, target->entity, reader, _world.Tick());
  return !reader.Failed();
}

// Returns the most ticks that the client can really be behind in what it shows. The client itself tells the number:
// with a false one, its shots would hit others where they no longer are. Confirming snapshots late gains it no more
// than the time for which clients predict.
uint32_t ServerNet::LongestDelay(const Client& client) const {
  constexpr double kJitter = 0.25;  // seconds: for what the client holds back, and for its clock's errors
  if (!client.snapshots) return 0;
  const TickRate* given = _world.Single<TickRate>();
  const TickRate rate = given ? *given : TickRate();
  // With an interval of 0.02 s, 2 ticks per snapshot and a confirmed tick 10 ticks back, this is
  // 0.2 s; if the cap is no lower, the result is 0.45 / 0.02, cut to 22, plus 4, so 26 ticks.
  // Before the first confirmation the confirmed tick is 0, and the cap soon takes over.
  const double way = (_world.Tick() - _sender.ConfirmedTick(*client.snapshots)) * rate.Interval();
  const double ahead = std::min<double>(way, ClientTickRate().maxPredictAhead);
  return static_cast<uint32_t>((ahead + kJitter) / rate.Interval()) + 2 * rate.TicksPerSnapshot();
}

void ServerNet::AdoptReplicas() {
  _sender.AdoptAll(_world.Tick());
}

void ServerNet::SendSnapshots() {
  const uint32_t tick = _world.Tick();
  const TickRate* rate = _world.Single<TickRate>();
  if (tick % (rate ? *rate : TickRate()).TicksPerSnapshot() != 0) return;
  _sender.WriteRows(tick);
  Each(_inGame, [&](Entity connection) {
    Client& client = *_world.Get<Client>(connection);
    if (!client.snapshots) {
      // Connecting here makes the templates go out once, ahead of the client's first snapshot.
      client.snapshots = &_sender.Connect(connection, _world.Get<NetworkId>(connection)->value);
      SendTemplates(connection);
    }
    const auto head = [&](BitWriter& writer) {
      // Computed anew for each packet, as the time for which the stamp has waited here. The cap
      // keeps a long wait from wrapping around in 16 bits.
      const double held = client.stamp ? (NetTime() - client.stampArrival) * kHeldSteps : 0;
      BeginPacket(writer, PacketKind::Snapshot).U32(client.stamp);
      writer.U16(static_cast<uint16_t>(std::min(held, 65535.0)));
    };
    _sender.SendTo(*client.snapshots, tick, _relevancy, head,
                   [&](std::span<const uint8_t> packet) { _links.Send(connection, packet, Delivery::Unreliable); });
  });
}

void ServerNet::SendTemplates(Entity connection) {
  const std::vector<ReplicaTemplate>& templates = _replicas.Templates();
  BeginPacket(_writer, PacketKind::Templates).U16(static_cast<uint16_t>(templates.size()));
  // The order matters: snapshots name a template by its index in this list.
  for (const ReplicaTemplate& type : templates) {
    _writer.U64(type.hash);
    _writer.Text(std::string_view(type.settings.name).substr(0, kTemplateName), kTemplateName);
  }
  _links.Send(connection, _writer.Data(), Delivery::Reliable);
}

bool ServerNet::IsSettled(Entity connection) const {
  const Client* client = _world.Get<Client>(connection);
  return client && client->snapshots && _sender.IsSettled(*client->snapshots);
}

}  // namespace engine
