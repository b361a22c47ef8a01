#pragma once

#include "ai/navigation/AreaUtils.h"
#include "ai/navigation/InfluenceMapGraph.h"

namespace engine {
class CollisionWorld;
class NavMesh;
class World;
}  // namespace engine

// The first steps of a request: the graph is laid on the ground, and what a bot can't reach is cut off.
namespace ai {

// Puts the points around a position, on the ground below or above.
struct InfluenceMapUpdatePositionJob {
  const engine::CollisionWorld& CollisionWorld;
  const AreaBoxesList* AreasBuffer = nullptr;  // points outside can't be used; null: there is no limit
  const engine::NavMesh* Navmesh = nullptr;    // null: nothing can be used
  engine::Vec3 Position;

  void Execute(InfluenceMapGraph& graph) const;
};

// Tests which way a bot can go from point to point.
struct InfluenceMapUpdateEdgesJob {
  const engine::World& World;
  const engine::CollisionWorld& CollisionWorld;
  bool AllowDoorsOpening = false;

  void Execute(InfluenceMapGraph& graph) const;

 private:
  void Test(const InfluenceMapGraph& graph, InfluenceMapEdge& edge) const;
};

}  // namespace ai
