/*
 * Keeps a slot for each replica with a history of its rows, and for each client what it knows of
 * each slot. WriteRows stores the rows of the tick and must run before SendTo, which picks what
 * the client lacks, writes it against confirmed rows and notes in each packet what it held.
 * Confirm looks those packets up again and turns them into baselines for later rows. Replicas at
 * rest leave the awake list, so their rows aren't rewritten. The slot of a destroyed replica is
 * reused only after each client that knew it has confirmed the end or disconnected.
 */
#include "engine/replication/SnapshotSender.h"

#include <algorithm>

#include "engine/entity/AtRest.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/replication/Connection.h"
#include "engine/replication/DeltaPredictor.h"
#include "engine/replication/EntityRows.h"
#include "engine/replication/Relevancy.h"
#include "engine/replication/Ticks.h"
#include "engine/transport/IPacketTransport.h"

namespace engine {
namespace {

constexpr size_t kPacketBits = IPacketTransport::kPacketSize * 8;
constexpr int kMostPackets = 4;    // to one client per tick
constexpr size_t kMostEnds = 100;  // ends of replicas in one packet
// The packets form a ring by number. As 128 divides 2^32, the positions stay in step even when the
// number wraps around.
constexpr uint32_t kPacketsKept = 128;

}  // namespace

struct SnapshotSender::Slot {
  Entity entity;
  ReplicaId name;
  int32_t type = 0;
  int32_t owner = 0;
  bool isAlive = false;
  uint32_t ends = 0;  // clients that haven't confirmed the end yet
  RowHistory rows;
};

struct SnapshotSender::Known {
  enum class State : uint8_t { Unknown, Sent, Ending };

  State state = State::Unknown;
  bool isNew = true;  // not sent yet as a copy of this kind
  CopyKind kind;
  uint8_t confirmedCount = 0;
  std::array<uint32_t, 3> confirmed{};  // ticks of confirmed rows, newest first
  uint32_t lastSent = 0;                // tick
  uint32_t firstPacket = 0;             // confirmations of earlier packets don't count for this slot

  // With rows[0].first at 100, confirmed ticks {100, 98} still need another packet, while {102,
  // 100} don't. Predicted copies need rows all the time.
  bool Needs(const RowHistory& rows) const {
    // A row that is confirmed twice tells the client that the change is over: else the client would carry it on.
    return kind.predicted || confirmedCount < 2 || IsNewer(rows[0].first, confirmed[1]);
  }
};

struct SnapshotSender::Packet {
  uint32_t number = 0;  // 0 once the packet is confirmed
  uint32_t tick = 0;
  std::vector<uint32_t> sent;  // slots
  std::vector<uint32_t> ended;
};

class SnapshotSender::Client {
 public:
  Packet& Next(uint32_t tick) {
    // Takes over the oldest entry of the ring, so a confirmation that comes more than 127 packets
    // late finds another number there and is ignored. The first number is 1, as 0 marks an entry
    // with nothing to confirm.
    Packet& packet = packets[++newest % kPacketsKept];
    packet.number = newest;
    packet.tick = tick;
    packet.sent.clear();
    packet.ended.clear();
    return packet;
  }

  int32_t networkId = 0;
  Entity connection;
  std::vector<Known> known;      // by slot
  std::vector<uint32_t> ending;  // slots
  // The slots of replicas at rest that the client may still need. The list is made anew when the sender's number of
  // changes or the client's relevancy is no longer the one stored here.
  std::vector<uint32_t> restingToSend;
  uint64_t restChanges = 0;
  Relevancy relevancy;
  std::array<Packet, kPacketsKept> packets;
  uint32_t newest = 0;
  uint32_t confirmedTick = 0;
};

SnapshotSender::SnapshotSender(World& world, Replicas& replicas)
    : _world(world),
      _replicas(replicas),
      _unnamed(world.NewQuery().All<ReplicaSettings>()),
      _resting(world.NewQuery().All<Replica, AtRest>().WithDisabled()) {}
// Defined here because Slot and Client are incomplete types in the header.
SnapshotSender::~SnapshotSender() = default;

SnapshotSender::Client& SnapshotSender::Connect(Entity connection, int32_t networkId) {
  Client& client = *_clients.emplace_back(std::make_unique<Client>());
  client.networkId = networkId;
  client.connection = connection;
  // Each client's known list must be as long as _slots, since both share their indices; Adopt
  // extends them together.
  client.known.resize(_slots.size());
  return client;
}

// Forgets the ends that the client still owed, or their slots would wait for its confirmation
// forever. Forget takes each one off the list, which ends the loop.
void SnapshotSender::Disconnect(Entity connection) {
  const auto client = std::ranges::find(_clients, connection, &Client::connection);
  if (client == _clients.end()) return;
  while (!(*client)->ending.empty()) Forget(**client, (*client)->ending.back());
  _clients.erase(client);
}

void SnapshotSender::Adopt(Entity entity, uint32_t tick) {
  const ReplicaSettings* settings = _world.Get<ReplicaSettings>(entity);
  if (!settings || settings->type < 0 || _world.Has<Replica>(entity)) return;
  const int32_t type = settings->type;
  uint32_t index = static_cast<uint32_t>(_slots.size());
  if (_free.empty()) {
    _slots.emplace_back();
    for (const auto& client : _clients) client->known.emplace_back();
  } else {
    index = _free.front();
    _free.erase(_free.begin());
  }
  Slot& slot = _slots[index];
  slot.entity = entity;
  // The tick tells apart replicas that use the same slot one after the other. With index 4 the id
  // is 5, so 0 is no replica's id.
  slot.name = {static_cast<int32_t>(index + 1), tick};
  slot.type = type;
  slot.isAlive = true;
  slot.rows.Clear();
  AddAwake(index);
  // Takes the entity out of the _unnamed query, so that AdoptAll doesn't find it again.
  _world.Remove<ReplicaSettings>(entity);
  _world.Add(entity, Replica{slot.name, type});
  if (_replicas.Templates()[type].settings.mode != ReplicaMode::Interpolated) _world.Add(entity, Predicted{});
}

void SnapshotSender::AdoptAll(uint32_t tick) {
  if (!_unnamed.IsEmpty())
    for (Entity entity : _unnamed.ToList()) Adopt(entity, tick);
}

void SnapshotSender::AddAwake(uint32_t index) {
  _awake.insert(std::ranges::lower_bound(_awake, index), index);
}

// Moves replicas that aren't at rest any more back to the awake ones.
void SnapshotSender::WakeUp() {
  // The partition is stable, so the remaining ones keep their order and the woken ones form the
  // tail that is erased below. A destroyed entity has no AtRest either and moves too; WriteRows
  // then ends it from the awake list.
  const auto woken = std::ranges::stable_partition(
      _atRest, [this](uint32_t index) { return _world.Has<AtRest>(_slots[index].entity); });
  if (woken.empty()) return;
  for (const uint32_t index : woken) AddAwake(index);
  _atRest.erase(woken.begin(), woken.end());
  ++_restChanges;
}

void SnapshotSender::WriteRows(uint32_t tick) {
  // Counts replicas that have just come to rest, too: else they could make up for woken ones, tick after tick.
  const auto newlyAtRest =
      std::ranges::count_if(_awake, [this](uint32_t index) { return _world.Has<AtRest>(_slots[index].entity); });
  // Suppose 5 are listed at rest, one of them wakes and another replica comes to rest: the query
  // still counts 5, but the right side is 6, so WakeUp runs. When the counts agree, the search
  // through _atRest is saved.
  if (static_cast<size_t>(_resting.Count()) != _atRest.size() + static_cast<size_t>(newlyAtRest)) WakeUp();
  const size_t restingBefore = _atRest.size();
  std::erase_if(_awake, [&](uint32_t index) {
    Slot& slot = _slots[index];
    if (!_world.Exists(slot.entity)) {
      End(index);
      return true;
    }
    const ReplicaOwner* owner = _world.Get<ReplicaOwner>(slot.entity);
    slot.owner = owner ? owner->networkId : 0;
    WriteRow(_world, slot.entity, _replicas.Templates()[slot.type].layout, *this, _row);
    slot.rows.Store(tick, _row);
    // The row was stored just before this test, so a replica that comes to rest leaves its final
    // state as the newest row.
    if (!_world.Has<AtRest>(slot.entity)) return false;
    _atRest.push_back(index);
    return true;
  });
  if (_atRest.size() == restingBefore) return;
  std::ranges::sort(_atRest);
  ++_restChanges;
}

void SnapshotSender::End(uint32_t index) {
  Slot& slot = _slots[index];
  slot.isAlive = false;
  for (const auto& client : _clients) {
    if (client->known[index].state == Known::State::Unknown) continue;
    BeginEnd(*client, index);
    // Clients that were already ending their copy, because it was hidden from them, are counted
    // too: Forget will subtract one for each of them.
    ++slot.ends;
  }
  if (slot.ends == 0) _free.push_back(index);
}

void SnapshotSender::BeginEnd(Client& client, uint32_t index) {
  Known& known = client.known[index];
  if (known.state != Known::State::Sent) return;
  known.state = Known::State::Ending;
  // Only packets from the next one on can carry this end. A confirmation of an older packet,
  // perhaps with an earlier end of the same slot, must not complete it.
  known.firstPacket = client.newest + 1;
  client.ending.push_back(index);
}

void SnapshotSender::Forget(Client& client, uint32_t index) {
  client.known[index] = {};
  std::erase(client.ending, index);
  Slot& slot = _slots[index];
  // The count is touched only for a dead replica. When a living one was merely hidden, the client
  // forgets it and the slot stays in use.
  if (!slot.isAlive && --slot.ends == 0) _free.push_back(index);
}

void SnapshotSender::Confirm(Client& client, uint32_t newest, uint32_t before) {
  // Goes from the oldest packet to the newest, so that the newest tick of this call ends up in
  // front. With newest 40 and before 0b101, packets 37, 39 and 40 are confirmed in that order.
  for (int back = 32; back >= 0; --back) {
    if (back > 0 && !(before >> (back - 1) & 1)) continue;
    const uint32_t number = newest - static_cast<uint32_t>(back);
    Packet& packet = client.packets[number % kPacketsKept];
    if (number == 0 || packet.number != number) continue;
    for (uint32_t index : packet.sent) {
      Known& known = client.known[index];
      // The slot may since have been ended, reused or made anew as another kind of copy. Rows from
      // before that are no baseline for the present copy.
      if (known.state != Known::State::Sent || IsNewer(known.firstPacket, number)) continue;
      known.confirmed = {packet.tick, known.confirmed[0], known.confirmed[1]};
      known.confirmedCount = static_cast<uint8_t>(std::min(known.confirmedCount + 1, 3));
    }
    for (uint32_t index : packet.ended)
      if (client.known[index].state == Known::State::Ending && !IsNewer(client.known[index].firstPacket, number))
        Forget(client, index);
    // Later calls repeat the same numbers in their bits. Clearing the number makes each packet
    // count once.
    packet.number = 0;
    if (client.confirmedTick == 0 || IsNewer(packet.tick, client.confirmedTick)) client.confirmedTick = packet.tick;
  }
}

uint32_t SnapshotSender::ConfirmedTick(const Client& client) const {
  return client.confirmedTick;
}

void SnapshotSender::FindCandidates(Client& client, uint32_t tick, const Relevancy& relevancy) {
  _candidates.clear();
  for (const uint32_t index : _awake) AddCandidate(client, index, tick, relevancy);
  // Replicas at rest are dropped from the client's list once it needs nothing of them, so the full
  // list has to come back when one of these changes. A new client's 0 matches only while none has
  // ever come to rest.
  if (client.restChanges != _restChanges || client.relevancy != relevancy) {
    client.restChanges = _restChanges;
    client.relevancy = relevancy;
    client.restingToSend = _atRest;
  }
  std::erase_if(client.restingToSend, [&](uint32_t index) { return !AddCandidate(client, index, tick, relevancy); });
  std::ranges::sort(_candidates, [](const Candidate& a, const Candidate& b) {
    // New replicas come first whatever their priority; SendTo relies on this when it decides about
    // another packet. The slot breaks ties, so the order is fully determined.
    if (a.isNew != b.isNew) return a.isNew;
    if (a.priority != b.priority) return a.priority > b.priority;
    return a.slot < b.slot;
  });
}

// Adds the replica to the candidates for the client's next packets. Returns false when the client needs nothing of the
// replica until the replica changes, or who may see it.
bool SnapshotSender::AddCandidate(Client& client, uint32_t index, uint32_t tick, const Relevancy& relevancy) {
  const Slot& slot = _slots[index];
  Known& known = client.known[index];
  if (relevancy.IsHidden(client.networkId, slot.name.id)) {
    BeginEnd(client, index);
    return false;
  }
  const ReplicaSettings& settings = _replicas.Templates()[slot.type].settings;
  // An owner of 0 means that nobody owns the replica.
  const bool owned = slot.owner > 0 && slot.owner == client.networkId;
  const CopyKind kind{
      settings.mode == ReplicaMode::Predicted || (settings.mode == ReplicaMode::OwnerPredicted && owned), owned};
  if (known.state != Known::State::Sent || known.kind != kind) {
    // The replica is new to this client, or has to be made anew there.
    if (known.state == Known::State::Ending) std::erase(client.ending, index);
    // A copy that the client may already have stays Sent, so that it still gets an end if the
    // replica goes. One that was never sent stays Unknown and needs no end. Either way the
    // confirmed rows are dropped, and the replica is written in full.
    const bool isThere = known.state != Known::State::Unknown;
    known = {
        .state = isThere ? Known::State::Sent : Known::State::Unknown, .kind = kind, .firstPacket = client.newest + 1};
  }
  if (!known.Needs(slot.rows)) return false;
  const DistanceImportance* distance = _world.Single<DistanceImportance>();
  const ConnectionPosition* viewer = _world.Get<ConnectionPosition>(client.connection);
  // Waiting raises the priority: importance 2 after 5 ticks gives 10 and passes importance 8 after
  // 1 tick. So replicas left out of full packets get their turn.
  float priority = settings.importance * static_cast<float>(known.isNew ? 1 : tick - known.lastSent);
  if (distance && viewer) priority *= distance->Factor(PoseOf(_world, slot.entity).position, viewer->position);
  _candidates.push_back({known.isNew, priority, index});
  return true;
}

void SnapshotSender::SendTo(Client& client, uint32_t tick, const Relevancy& relevancy,
                            FunctionRef<void(BitWriter&)> head, FunctionRef<void(std::span<const uint8_t>)> send) {
  FindCandidates(client, tick, relevancy);
  _sentBits.resize(_replicas.Templates().size());
  size_t next = 0;
  for (int i = 0; i < kMostPackets; ++i) {
    // At least one packet goes out even without candidates, which still brings the client the
    // head, the tick and the ends.
    Packet& packet = client.Next(tick);
    _writer.Clear();
    head(_writer);
    _writer.U32(packet.number);
    _writer.U32(tick);
    WriteEnds(client, packet);
    // Indices are packed against the one before, starting from 0 in each packet, so that a packet
    // can be read when others are lost.
    for (uint32_t lastId = 0; next < _candidates.size(); ++next) {
      const size_t before = _writer.LengthInBits();
      const uint32_t index = _candidates[next].slot;
      WriteReplica(client.known[index], _slots[index], tick, lastId);
      // A replica too big for any packet travels in a packet of its own.
      if (_writer.LengthInBits() >= kPacketBits && !packet.sent.empty()) {
        // Takes back the replica that didn't fit; next still points to it, so the following packet
        // starts with it. The test above uses >= to leave a bit for the closing false.
        _writer.Truncate(before);
        break;
      }
      lastId = index;
      Known& known = client.known[index];
      known.state = Known::State::Sent;
      known.isNew = false;
      known.lastSent = tick;
      packet.sent.push_back(index);
      _sentBits[static_cast<size_t>(_slots[index].type)] += _writer.LengthInBits() - before;
    }
    _writer.Bool(false);
    send(_writer.Data());
    // Only replicas never sent as this kind of copy justify another packet. They are sorted to the
    // front, so looking at the first one left is enough. The others wait for the next snapshot
    // with a higher priority.
    if (next == _candidates.size() || !_candidates[next].isNew) break;
  }
}

void SnapshotSender::WriteEnds(Client& client, Packet& packet) {
  // Ends are repeated in each packet until one is confirmed. Those beyond the first 100 move up as
  // Forget removes confirmed ones.
  const size_t count = std::min(client.ending.size(), kMostEnds);
  packet.ended.assign(client.ending.begin(), client.ending.begin() + static_cast<ptrdiff_t>(count));
  _writer.PackedUInt(static_cast<uint32_t>(count), 0);
  uint32_t last = 0;
  for (uint32_t index : packet.ended) {
    _writer.PackedUInt(index, last);
    last = index;
  }
}

void SnapshotSender::WriteReplica(const Known& known, const Slot& slot, uint32_t tick, uint32_t last) {
  const RowLayout& layout = _replicas.Templates()[slot.type].layout;
  const std::array<uint32_t, 3>& ticks = known.confirmed;
  // Null also when the history no longer holds the confirmed row; the replica is then written in
  // full, as if it were new.
  const RowWords* newest = known.confirmedCount > 0 ? slot.rows.At(ticks[0]) : nullptr;
  _writer.Bool(true);
  _writer.PackedUInt(static_cast<uint32_t>(slot.name.id) - 1, last);
  _writer.Bool(newest != nullptr);
  if (newest) {
    // A copy, because Foretell changes the baseline in place and the stored row must stay as the
    // client knows it.
    _baseline = *newest;
    const RowWords* third = known.confirmedCount == 3 ? slot.rows.At(ticks[2]) : nullptr;
    _writer.PackedUInt(tick - ticks[0], 0);
    _writer.Bool(third != nullptr);
    if (third) {
      // Prediction takes three confirmed rows. At tick 110 with ticks {106, 104, 100}, the
      // distances written are 4, 2 and 4, from which the reader can work out the same ticks.
      _writer.PackedUInt(ticks[0] - ticks[1], 1);
      _writer.PackedUInt(ticks[1] - ticks[2], 1);
      layout.Foretell(_baseline, *slot.rows.At(ticks[1]), *third, {tick, ticks[0], ticks[1], ticks[2]});
    }
  } else {
    // What the client needs to make the copy. It is repeated until a row is confirmed, since any
    // packet may be lost.
    _writer.PackedUInt(tick - slot.name.spawnTick, 0);
    _writer.PackedUInt(static_cast<uint32_t>(slot.type), 0);
    _writer.Bool(known.kind.predicted);
    _writer.Bool(known.kind.owned);
    layout.MakeZero(_baseline);
  }
  layout.Write(_writer, slot.rows[0].words, _baseline, known.kind);
}

std::vector<TemplateTraffic> SnapshotSender::Traffic() const {
  std::vector<TemplateTraffic> traffic(_replicas.Templates().size());
  // _sentBits may be shorter than the templates until the next SendTo resizes it. The sums cover
  // replicas that were really sent, without heads and ends.
  for (size_t i = 0; i < _sentBits.size(); ++i) traffic[i].bytes = _sentBits[i] / 8;
  for (const Slot& slot : _slots)
    if (slot.isAlive) ++traffic[static_cast<size_t>(slot.type)].replicas;
  return traffic;
}

ReplicaId SnapshotSender::NameOf(Entity entity) const {
  const Replica* replica = _world.Get<Replica>(entity);
  return replica ? replica->name : ReplicaId();
}

Entity SnapshotSender::FindReplica(ReplicaId name) const {
  // An id of 0 wraps around to the largest index and fails the size check. Comparing the whole
  // name rejects a former replica of a reused slot.
  const auto index = static_cast<uint32_t>(name.id - 1);
  return index < _slots.size() && _slots[index].isAlive && _slots[index].name == name ? _slots[index].entity : Entity();
}

bool SnapshotSender::IsSettled(const Client& client) const {
  if (!client.ending.empty()) return false;
  for (size_t i = 0; i < _slots.size(); ++i) {
    const Known& known = client.known[i];
    if (!_slots[i].isAlive || known.state != Known::State::Sent) continue;
    // A single confirmation of the newest row is enough here, whereas Needs asks for two before it
    // stops sending.
    if (known.confirmedCount == 0 || IsNewer(_slots[i].rows[0].first, known.confirmed[0])) return false;
  }
  return true;
}

}  // namespace engine
