#pragma once

#include <cstdint>

#include "engine/base/OrderedMap.h"
#include "engine/math/Types.h"

namespace engine {

// Singleton of server worlds that send near replicas more often: divides their importance by the distance, in tiles,
// from the connection's position.
struct DistanceImportance {
  Vec3 tile{1, 1, 1};  // the size of a tile
  Vec3 center;         // a corner of the tile 0, 0, 0
  Vec3 border;         // a replica up to this distance outside a tile still counts as inside, if that tile is nearer

  // The factor for a replica's importance; 1 in the viewer's tile and in those beside it.
  float Factor(Vec3 replica, Vec3 viewer) const;
};

// Replicas that single clients must not see; other clients receive them. A replica that becomes hidden disappears on
// that client, and can be sent again. The game sets the list in each tick, before the snapshots.
class Relevancy {
 public:
  void Clear() { _hidden.Clear(); }
  // Hiding a replica twice has no further effect.
  void Hide(int32_t networkId, int32_t replicaId) { _hidden.Add(Key(networkId, replicaId)); }
  bool IsHidden(int32_t networkId, int32_t replicaId) const { return _hidden.Has(Key(networkId, replicaId)); }

  friend bool operator==(const Relevancy&, const Relevancy&) = default;

 private:
  static uint64_t Key(int32_t networkId, int32_t replicaId) {
    return uint64_t{static_cast<uint32_t>(networkId)} << 32 | static_cast<uint32_t>(replicaId);
  }

  OrderedSet<uint64_t> _hidden;
};

}  // namespace engine
