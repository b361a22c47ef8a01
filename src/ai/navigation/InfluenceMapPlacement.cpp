/*
 * Fits the fixed layout of a graph to the ground around a requested position. The position job
 * sets Position and Ground of each point. The edge job then tests the edges whose two ends have
 * ground, and finally spreads reachability from the centre outwards. Both jobs overwrite the
 * results of the previous request, since a graph is used again and again.
 */
#include "ai/navigation/InfluenceMapPlacement.h"

#include "ai/navigation/InfluenceMapCasts.h"
#include "battle/rules/world/Doors.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/nav/NavMesh.h"

namespace ai {

using engine::Vec3;

namespace {

constexpr float kNavmeshDistance = 0.5f;
// Clears the bit of locked doors from the mask of all areas, so that no point is put on such
// ground.
constexpr int32_t kOpenGround = engine::kAllNavAreas & ~static_cast<int32_t>(engine::NavArea::DoorLocked);
constexpr float kMaxClimb = 2.5f;
constexpr float kMaxDrop = 0.75f;
constexpr Vec3 kObstaclesOffset{0, 0.15f, 0};  // low steps are no obstacles
constexpr float kWalkerRadius = 0.25f;

// Marks the points from which a bot can get to the centre by moving only inwards and along rings. Disconnects the edges
// of all other points.
void UpdateReachability(InfluenceMapGraph& graph) {
  using enum InfluenceMapDirection;
  // The centre counts as reached even without ground. Its edges are then all unconnected, so no
  // other point is reached.
  graph.NodeAt(0).IsConnected = true;
  // The rings go from the inside out, because each one relies on the final flags of the ring
  // within it.
  for (size_t ring = 1; ring < graph.Circles.size(); ++ring) {
    const auto [offset, range, radius] = graph.Circles[ring];
    const auto isReachedBy = [&graph](int32_t node, InfluenceMapDirection direction) {
      const InfluenceMapEdge* edge = graph.ConnectedEdgeOf(node, direction);
      return edge && graph.NodeAt(edge->OtherEnd(node)).IsConnected;
    };
    // Sets each flag anew, which also removes those of the previous request. On ring 1 only
    // InnerDirect exists, and the other two directions give false.
    for (int32_t node = offset; node < range; ++node)
      graph.NodeAt(node).IsConnected = isReachedBy(node, InnerDirect) || isReachedBy(node, InnerClockwise) ||
                                       isReachedBy(node, InnerCounterclockwise);
    // Goes around the ring twice, as the first point may be reached by way of the last.
    for (int32_t i = 0; i < 2 * InfluenceMapGraph::kNodesOnCircle; ++i) {
      // One index runs up the ring and the other down, so reachability spreads both ways. If only
      // point 15 of ring 1 is reached from inside and its edge to 14 is blocked, point 16 follows
      // at i = 15 and point 1 at i = 16, in the second round.
      const int32_t forth = offset + i % InfluenceMapGraph::kNodesOnCircle;
      const int32_t back = range - 1 - i % InfluenceMapGraph::kNodesOnCircle;
      if (isReachedBy(forth, NeighbourCounterclockwise)) graph.NodeAt(forth).IsConnected = true;
      if (isReachedBy(back, NeighbourClockwise)) graph.NodeAt(back).IsConnected = true;
    }
  }
  for (InfluenceMapEdge& edge : graph.Edges)
    if (!graph.NodeAt(edge.SourceNode).IsConnected || !graph.NodeAt(edge.TargetNode).IsConnected)
      edge.IsConnected = false;
}

}  // namespace

void InfluenceMapUpdatePositionJob::Execute(InfluenceMapGraph& graph) const {
  const Vec3 upper{0, graph.Configuration.UpperCastOffset, 0};
  const Vec3 bottom{0, -graph.Configuration.BottomCastOffset, 0};
  for (InfluenceMapNode& node : graph.Nodes) {
    node.Position = node.SourcePosition + Position;
    engine::CollisionHit hit;
    const bool isCentre = &node == &graph.Nodes.front();
    // The ray goes from above the point to below it, so the point lands on the highest obstacle in
    // that span. The centre keeps the requested height instead, and a point whose ray hits nothing
    // stays level with it.
    if (!isCentre && InfluenceMapCasts::Ray(CollisionWorld, node.Position + upper, node.Position + bottom,
                                            InfluenceMapCasts::kObstacles, hit))
      node.Position = hit.position;
    // Tests the position after the drop to the ground, as the height may have changed.
    node.IsInsideArea = AreaUtils::IsExtendedAreaContainsPoint(AreasBuffer, {}, node.Position, true);
    node.Ground = node.IsInsideArea && Navmesh ? Navmesh->NearestWithin(node.Position, kNavmeshDistance, 0, kOpenGround)
                                               : engine::NavPoint();
    if (node.Ground) node.Position = node.Ground.position;
  }
}

void InfluenceMapUpdateEdgesJob::Execute(InfluenceMapGraph& graph) const {
  for (InfluenceMapEdge& edge : graph.Edges) {
    // Edges that lack ground at one end aren't tested and keep these values.
    edge.IsConnected = edge.IsBehindTheDoor = false;
    if (graph.NodeAt(edge.SourceNode).Ground && graph.NodeAt(edge.TargetNode).Ground) Test(graph, edge);
  }
  UpdateReachability(graph);
}

void InfluenceMapUpdateEdgesJob::Test(const InfluenceMapGraph& graph, InfluenceMapEdge& edge) const {
  const InfluenceMapNode& sourceNode = graph.NodeAt(edge.SourceNode);
  const InfluenceMapNode& targetNode = graph.NodeAt(edge.TargetNode);
  const Vec3 source = sourceNode.Position, target = targetNode.Position;
  const float climb = target.y - source.y;
  // The height is taken from source to target. With the source at 0 m, a target at 2 m passes and
  // one at -1 m fails. For edges between rings the source is the outer point, so the inner one may
  // lie much higher, but only a little lower.
  const bool isClimbable = climb > 0 ? climb < kMaxClimb : -climb < kMaxDrop;
  engine::CollisionHit hit;
  if (InfluenceMapCasts::Ray(CollisionWorld, target + kObstaclesOffset, source + kObstaclesOffset,
                             InfluenceMapCasts::kObstacles, hit)) {
    // A hit blocks the edge unless it is a door that the bot may open. This has to return here, as
    // the sphere cast below would meet the same door.
    edge.IsBehindTheDoor = AllowDoorsOpening && World.Has<battle::Door>(hit.entity);
    edge.IsConnected = edge.IsBehindTheDoor && isClimbable;
    return;
  }
  // The sphere's centre starts 0.25 + 0.15 = 0.4 m above the point, so its underside passes 0.15 m
  // above the ground, level with the ray.
  const Vec3 start = target + Vec3::Up() * kWalkerRadius + kObstaclesOffset;
  // A cast sphere alone isn't enough: it meets nothing on the way up to a ramp or a platform, but no bot gets up there.
  edge.IsConnected =
      isClimbable && (!Navmesh || Navmesh->LeadsStraight(sourceNode.Ground, targetNode.Ground)) &&
      !CollisionWorld.CastSphere(
          kWalkerRadius, start, start + source - target,
          {.belongsTo = battle::CollisionCategory::kCharacters, .collidesWith = InfluenceMapCasts::kObstacles}, hit);
}

}  // namespace ai
