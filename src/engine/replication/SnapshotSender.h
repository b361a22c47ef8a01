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

// The server's half of replication. On each network tick every replica's row is written once; each client is then sent
// what it doesn't have, the most important first, as differences from rows that it has confirmed.
class SnapshotSender final : public IReplicaNames {
 public:
  // What one client has been sent and has confirmed. Packets are numbered and confirmed one by one.
  class Client;

  SnapshotSender(World& world, Replicas& replicas);
  ~SnapshotSender() override;

  // Lives until Disconnect.
  Client& Connect(Entity connection, int32_t networkId);
  void Disconnect(Entity connection);
  // The number of the newest packet that arrived, and a bit for each of the 32 before.
  void Confirm(Client& client, uint32_t newest, uint32_t before);

  // Gives new replicas their identity. At once for one, or for all that were made since the last call.
  void Adopt(Entity entity, uint32_t tick);
  void AdoptAll(uint32_t tick);

  // Writes the rows of this tick. Before the first SendTo of the tick.
  void WriteRows(uint32_t tick);
  // Fills packets of at most IPacketTransport::kPacketSize bytes, if one replica doesn't need more: one, and up to four
  // while replicas wait that were never sent. `head` begins each.
  void SendTo(Client& client, uint32_t tick, const Relevancy& relevancy, FunctionRef<void(BitWriter&)> head,
              FunctionRef<void(std::span<const uint8_t>)> send);

  // True when the client has confirmed the present state of everything.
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

  void End(uint32_t index);
  void BeginEnd(Client& client, uint32_t index);
  void Forget(Client& client, uint32_t index);
  void FindCandidates(Client& client, uint32_t tick, const Relevancy& relevancy);
  void WriteEnds(Client& client, Packet& packet);
  void WriteReplica(const Known& known, const Slot& slot, uint32_t tick, uint32_t last);

  World& _world;
  Replicas& _replicas;
  EntityQuery _unnamed;
  std::vector<Slot> _slots;     // by id - 1
  std::vector<uint32_t> _free;  // slots whose ends all clients have confirmed
  std::vector<std::unique_ptr<Client>> _clients;
  std::vector<Candidate> _candidates;
  std::vector<uint64_t> _sentBits;  // by template
  RowWords _row;
  RowWords _baseline;
  BitWriter _writer;
};

}  // namespace engine
