/*
 * Connects a client's packets with its copies, clock and prediction. Snapshots go to the copies
 * first, whose newest tick then sets the clock. Each command packet carries a stamp, and a
 * snapshot that returns it yields the round trip. The clock in turn decides which tick is
 * predicted and which moment is shown, so Advance has to come first in an update.
 */
#include "engine/replication/ClientNet.h"

#include <algorithm>

#include "engine/entity/TickRate.h"
#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Ticks.h"

namespace engine {

ClientNet::ClientNet(World& world, LayoutRegistry& layouts, Replicas& replicas, Links& links)
    : _world(world),
      _layouts(layouts),
      _links(links),
      _copies(world, replicas),
      _prediction(world, replicas, _copies),
      _connections(world.NewQuery().All<ConnectionStream, NetworkId>()) {
  links.SetSide(*this);
}

void ClientNet::OnLost(Entity) {
  _copies.DropAll();
  // A new clock isn't running, so its ticks are 0 until a snapshot and a round trip have been
  // received again.
  _clock = ClientClock();
}

bool ClientNet::Read(Entity connection, PacketKind kind, BitReader& reader) {
  switch (kind) {
    case PacketKind::Welcome:
      return ReadWelcome(connection, reader);
    case PacketKind::Templates:
      return ReadTemplates(reader);
    case PacketKind::Snapshot:
      return ReadSnapshot(connection, reader);
    default:
      return false;
  }
}

bool ClientNet::ReadWelcome(Entity connection, BitReader& reader) {
  const int32_t networkId = reader.I32();
  if (reader.Failed()) return false;
  _world.Add(connection, NetworkId{networkId});
  return true;
}

bool ClientNet::ReadTemplates(BitReader& reader) {
  ReplicaCopies::TemplateList templates;
  const uint32_t count = reader.U16();
  for (uint32_t i = 0; i < count && !reader.Failed(); ++i) {
    const uint64_t hash = reader.U64();
    templates.emplace_back(hash, reader.Text(kTemplateName));
  }
  // An incomplete list is dropped as a whole and never reaches the copies.
  if (reader.Failed()) return false;
  _copies.ExpectTemplates(std::move(templates));
  return true;
}

bool ClientNet::ReadSnapshot(Entity connection, BitReader& reader) {
  if (!_world.Has<InGame>(connection)) return true;  // not in game yet: the server repeats the snapshot
  if (!_copies.MatchTemplates()) {
    _links.Disconnect(connection, DisconnectReason::Protocol);
    return true;
  }
  const uint32_t stamp = reader.U32();
  const double held = reader.U16() / kHeldSteps;
  // Taken before the copies read the packet, which may change it. If the number goes from 10 to
  // 13, 2 packets were lost.
  const uint32_t last = _copies.NewestPacket();
  if (!_copies.Read(reader)) return false;
  const double now = NetTime();
  // Stamp 0 stands for none. An older stamp's slot has been used again: with _lastStamp 300, stamp
  // 44 is 256 behind and its slot holds the time of 300. A stamp that was never sent wraps to a
  // large difference and is ignored too.
  if (stamp > 0 && _lastStamp - stamp < kStamps)
    _clock.OnRoundTrip(std::max(0.0, now - _stampTimes[stamp % kStamps] - held));
  _clock.OnSnapshot(_copies.NewestTick(), now);
  if (NetStats* stats = _world.Get<NetStats>(connection)) {
    stats->packetsLost += _copies.NewestPacket() - last - 1;
    stats->roundTrip = static_cast<float>(_clock.RoundTrip() * 1000);
  }
  return true;
}

void ClientNet::Advance() {
  const TickRate* rate = _world.Single<TickRate>();
  const ClientTickRate* settings = _world.Single<ClientTickRate>();
  _clock.Advance(NetTime(), rate ? *rate : TickRate(), settings ? *settings : ClientTickRate());
}

void ClientNet::SendCommands() {
  const Entity connection = _connections.First();
  if (!connection) return;
  BeginPacket(_writer, PacketKind::Commands);
  _writer.U32(_copies.NewestPacket());
  _writer.U32(_copies.PacketsBefore());
  // Incremented before use, so the first stamp is 1 and differs from none.
  _writer.U32(++_lastStamp);
  _stampTimes[_lastStamp % kStamps] = NetTime();
  // The player gave the command when the screen still showed the last update. What it showed of a tick is what the next
  // tick began with.
  const uint32_t played = _clock.PlayedTick(), seen = std::exchange(_shownTick, _clock.InterpolationTick()) + 1;
  // Example: played 608 and seen 594 give 14, which takes 8 bits. If the played tick isn't newer,
  // 0 is sent.
  _writer.PackedUInt(IsNewer(played, seen) ? played - seen : 0, 0);
  const CommandTarget* target = _world.Get<CommandTarget>(connection);
  // Without a target the packet is still sent, because the clock needs the echo of its stamp to
  // start.
  if (target && _layouts.Commands().write) _layouts.Commands().write(_world, target->entity, _writer);
  _links.Send(connection, _writer.Data(), Delivery::Unreliable);
  _links.Flush();
}

void ClientNet::ListArrivals() {
  _copies.DestroyVanished();
  _copies.ListArrivals(_clock);
}

void ClientNet::ShowCopies() {
  _copies.MakeArrivals(_clock);
  _copies.ShowInterpolated(_clock);
}

void ClientNet::Predict(FunctionRef<void()> playTick) {
  const TickRate* rate = _world.Single<TickRate>();
  // Uses the same default rate as Advance if the world has none, so that clock and prediction
  // agree on the length of a tick.
  _prediction.Run(_clock, static_cast<float>((rate ? *rate : TickRate()).Interval()), playTick);
}

}  // namespace engine
