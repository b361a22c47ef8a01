#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/entity/Query.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/EntityRows.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/RowHistory.h"

namespace engine {

class BitReader;

// A replica on a client: its rows, and from some time on its entity.
struct ReplicaCopy {
  ReplicaId name;
  int32_t type = 0;
  CopyKind kind;
  Entity entity;            // null until it is made
  bool isOutdated = false;  // the entity has another kind now and has to be made anew
  RowHistory rows;
};

// The client's part of replication: reads snapshots, makes and removes copies, and shows copies without prediction at
// the interpolation tick.
class ReplicaCopies final : public IReplicaNames {
 public:
  ReplicaCopies(World& world, Replicas& replicas);
  ~ReplicaCopies() override;

  // The hashes and names of the server's templates, in the server's order.
  using TemplateList = std::vector<std::pair<uint64_t, std::string>>;
  void ExpectTemplates(TemplateList templates);
  // Call it before a snapshot is read. False, with an error in the log, when a template is missing here.
  bool MatchTemplates();
  // Reads a snapshot without its header. False for an unreadable snapshot, and for one older than the newest; these
  // aren't confirmed. A thin client confirms snapshots without reading them, because it has no copies.
  bool Read(BitReader& reader);
  uint32_t NewestPacket() const { return _newestPacket; }
  uint32_t PacketsBefore() const { return _packetsBefore; }  // a bit for each of the 32 packets before the newest
  uint32_t NewestTick() const { return _newestTick; }

  // The steps of an update, in this order. Classification runs between ListArrivals and MakeArrivals.
  void DestroyVanished();
  void ListArrivals(const ClientClock& clock);
  void MakeArrivals(const ClientClock& clock);
  void ShowInterpolated(const ClientClock& clock);

  // Call it when the link has ended: removes all copies in the next update, and prepares for a new link.
  void DropAll();

  const ReplicaCopy* Find(ReplicaId name) const;

  ReplicaId NameOf(Entity entity) const override;
  Entity FindReplica(ReplicaId name) const override;

 private:
  bool ReadRows(BitReader& reader, uint32_t tick);
  bool ReadReplica(BitReader& reader, uint32_t index, uint32_t tick);

  World& _world;
  Replicas& _replicas;
  TemplateList _expected;       // not compared yet
  std::vector<int32_t> _types;  // this world's type for each type of the server
  std::vector<std::unique_ptr<ReplicaCopy>> _copies;
  std::vector<ReplicaCopy*> _arriving;  // parallel to Replicas::Arrivals
  EntityQuery _ownSpawns;
  std::vector<Entity> _vanished;
  uint32_t _newestPacket = 0;
  uint32_t _packetsBefore = 0;
  uint32_t _newestTick = 0;
  RowWords _row;
  RowWords _baseline;
};

}  // namespace engine
