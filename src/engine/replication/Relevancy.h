#pragma once

#include <cstdint>

#include "engine/base/OrderedMap.h"
#include "engine/math/Types.h"

namespace engine {

// Singleton of server worlds that send near replicas more often: divides their importance by the distance, in tiles,
// from the connection's position.
struct DistanceImportance {
  Vec3 tile{1, 1, 1};  // edges
  Vec3 center;         // a corner of the tile 0, 0, 0
  Vec3 border;         // so far outside a tile a replica still counts as inside, if that is nearer

  // Of a replica for a viewer; 1 in the same tile and the ones beside it.
  float Factor(Vec3 replica, Vec3 viewer) const;
};

// What single clients must not see. Replicas are sent to everybody else; one that becomes hidden vanishes on that
// client and comes anew later. The game fills it in each tick, before the snapshots.
class Relevancy {
 public:
  void Clear() { _hidden.Clear(); }
  // Twice does no harm.
  void Hide(int32_t networkId, int32_t replicaId) { _hidden.Add(Key(networkId, replicaId)); }
  bool IsHidden(int32_t networkId, int32_t replicaId) const { return _hidden.Has(Key(networkId, replicaId)); }

 private:
  static uint64_t Key(int32_t networkId, int32_t replicaId) {
    return uint64_t{static_cast<uint32_t>(networkId)} << 32 | static_cast<uint32_t>(replicaId);
  }

  OrderedSet<uint64_t> _hidden;
};

}  // namespace engine
