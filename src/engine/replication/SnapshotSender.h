#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/entity/Query.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/RowHistory.h"

namespace engine {

class Relevancy;

// The server's part of replication. On each network tick every replica's row is written once. Then each client gets the
// changes that it lacks, the most important first, as differences from rows that it has confirmed.
class SnapshotSender final : public IReplicaNames {
 public:
  // The rows that one client was sent and has confirmed. Packets are numbered and confirmed one by one.
  class Client;

  SnapshotSender(World& world, Replicas& replicas);
  ~SnapshotSender() override;

  // The client object exists until Disconnect.
  Client& Connect(Entity connection, int32_t networkId);
  void Disconnect(Entity connection);
  // The number of the newest received packet, and a bit for each of the 32 packets before.
  void Confirm(Client& client, uint32_t newest, uint32_t before);
  // The tick of the newest packet that the client has confirmed, 0 before the first.
  uint32_t ConfirmedTick(const Client& client) const;

  // Give new replicas their names: a single one, or all that were made since the last call.
  void Adopt(Entity entity, uint32_t tick);
  void AdoptAll(uint32_t tick);

  // Writes the rows of this tick. Call it before the first SendTo of the tick.
  void WriteRows(uint32_t tick);
  // Sends packets of at most IPacketTransport::kPacketSize bytes, unless a single replica needs more: normally one, but
  // up to four while there are replicas that were never sent. `head` writes the start of each packet.
  void SendTo(Client& client, uint32_t tick, const Relevancy& relevancy, FunctionRef<void(BitWriter&)> head,
              FunctionRef<void(std::span<const uint8_t>)> send);

  // Whether the client has confirmed the current state of all replicas.
  bool IsSettled(const Client& client) const;

  std::vector<TemplateTraffic> Traffic() const;

  ReplicaId NameOf(Entity entity) const override;
  Entity FindReplica(ReplicaId name) const override;

 private:
  struct Slot;
  struct Known;
  struct Packet;
  struct Candidate {
    bool isNew = false;
    float priority = 0;
    uint32_t slot = 0;
  };

  void AddAwake(uint32_t index);
  void WakeUp();
  void End(uint32_t index);
  void BeginEnd(Client& client, uint32_t index);
  void Forget(Client& client, uint32_t index);
  void FindCandidates(Client& client, uint32_t tick, const Relevancy& relevancy);
  bool AddCandidate(Client& client, uint32_t index, uint32_t tick, const Relevancy& relevancy);
  void WriteEnds(Client& client, Packet& packet);
  void WriteReplica(const Known& known, const Slot& slot, uint32_t tick, uint32_t last);

  World& _world;
  Replicas& _replicas;
  EntityQuery _unnamed, _resting;
  std::vector<Slot> _slots;     // by id - 1
  std::vector<uint32_t> _free;  // slots whose replicas' ends all clients have confirmed
  // The slots of living replicas, in order: those whose rows are written each time, and those at rest.
  std::vector<uint32_t> _awake, _atRest;
  uint64_t _restChanges = 0;  // increases when _atRest changes
  std::vector<std::unique_ptr<Client>> _clients;
  std::vector<Candidate> _candidates;
  std::vector<uint64_t> _sentBits;  // by template
  RowWords _row;
  RowWords _baseline;
  BitWriter _writer;
};

}  // namespace engine
