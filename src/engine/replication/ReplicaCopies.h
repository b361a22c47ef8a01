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

// A replica as one client knows it: its rows, and from some moment on an entity.
struct ReplicaCopy {
  ReplicaId name;
  int32_t type = 0;
  CopyKind kind;
  Entity entity;            // null until it is made
  bool isOutdated = false;  // the entity is of another kind and is to be made anew
  RowHistory rows;
};

// The client's half of replication: reads snapshots, makes and removes the copies and shows those that aren't played
// ahead as they were at the interpolation tick.
class ReplicaCopies final : public IReplicaNames {
 public:
  ReplicaCopies(World& world, Replicas& replicas);
  ~ReplicaCopies() override;

  // The hashes and names of the server's templates, in its order.
  using TemplateList = std::vector<std::pair<uint64_t, std::string>>;
  void ExpectTemplates(TemplateList templates);
  // Before a snapshot is read. False, with an Error in the log, when a template is missing here.
  bool MatchTemplates();
  // A snapshot without its head. False when it can't be read or is older than the newest one; it isn't confirmed then.
  // A thin client confirms without reading: it has no copies.
  bool Read(BitReader& reader);
  uint32_t NewestPacket() const { return _newestPacket; }
  uint32_t PacketsBefore() const { return _packetsBefore; }  // a bit for each of the 32 before the newest
  uint32_t NewestTick() const { return _newestTick; }

  // The steps of an update, in this order; classification runs between the last two.
  void DestroyVanished();
  void ListArrivals(const ClientClock& clock);
  void MakeArrivals(const ClientClock& clock);
  void ShowInterpolated(const ClientClock& clock);

  // The link is gone: everything vanishes in the next update, and a new link starts afresh.
  void DropAll();

  const ReplicaCopy* Find(ReplicaId name) const;

  ReplicaId NameOf(Entity entity) const override;
  Entity FindReplica(ReplicaId name) const override;

 private:
  bool ReadRows(BitReader& reader, uint32_t tick);
  bool ReadReplica(BitReader& reader, uint32_t index, uint32_t tick);

  World& _world;
  Replicas& _replicas;
  TemplateList _expected;       // not matched yet
  std::vector<int32_t> _types;  // ours by the server's
  std::vector<std::unique_ptr<ReplicaCopy>> _copies;
  std::vector<ReplicaCopy*> _arriving;  // beside Replicas::Arrivals
  EntityQuery _ownSpawns;
  std::vector<Entity> _vanished;
  uint32_t _newestPacket = 0;
  uint32_t _packetsBefore = 0;
  uint32_t _newestTick = 0;
  RowWords _row;
  RowWords _baseline;
};

}  // namespace engine
