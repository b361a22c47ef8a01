#pragma once

#include "ai/navigation/AreaUtils.h"
#include "ai/navigation/InfluenceMapGraph.h"

namespace engine {
class CollisionWorld;
class NavMesh;
class World;
}  // namespace engine

// The first steps of a request: place the graph on the ground, and cut off points that a bot can't reach.
namespace ai {

// Places the points around a position, on the ground below or above them.
struct InfluenceMapUpdatePositionJob {
  const engine::CollisionWorld& CollisionWorld;
  const AreaBoxesList* AreasBuffer = nullptr;  // excludes points outside; null: no limit
  const engine::NavMesh* Navmesh = nullptr;    // null: excludes all points
  engine::Vec3 Position;

  void Execute(InfluenceMapGraph& graph) const;
};

// Tests which edges between the points a bot can walk along.
struct InfluenceMapUpdateEdgesJob {
  const engine::World& World;
  const engine::CollisionWorld& CollisionWorld;
  const engine::NavMesh* Navmesh = nullptr;  // null: only obstacles count
  bool AllowDoorsOpening = false;

  void Execute(InfluenceMapGraph& graph) const;

 private:
  void Test(const InfluenceMapGraph& graph, InfluenceMapEdge& edge) const;
};

}  // namespace ai
