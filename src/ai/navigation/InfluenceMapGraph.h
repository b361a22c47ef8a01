#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine/nav/NavMesh.h"
#include "items/data/AiGlobalSettings.h"

// The points around a bot from which it chooses its next position: a centre and rings of 16 points, connected by edges.
// Each bot has one graph, which is placed around a new position for each request.
namespace ai {

// The ratings of one point: distances in metres, squared unless a comment says otherwise, and powers of cosines. The
// type of point that the bot needs decides which values are good.
struct InfluenceMapInfo {
  static constexpr float kUnrated = std::numeric_limits<float>::lowest();

  float ThreatRangeRating = kUnrated;
  float ShootingRangeRating = kUnrated;  // difference to the weapon's preferred distance in metres; NaN: out of range
  float AllyRangeRating = kUnrated;
  float LineOfSightRating = kUnrated;  // how far the point is in the bot's view direction
  float LineOfFireRating = kUnrated;   // how near the point is to the line from a threat to the bot
  float CoverRangeRating = kUnrated;   // distance to the obstacle that covers the point
  float DistanceRating = kUnrated;     // distance to the bot
  bool AtGunPoint = false;             // from the point, the bot could hit a threat
  bool IsVisible = false;              // a threat can see the point
  bool IsHideoutPoint = false;         // the bot can't see the point
  bool IsCoverPoint = false;
  bool IsRisky = false;
  bool IsFocusPointVisible = false;
  bool IsBehindTheDoor = false;
  engine::Vec3 CoverPosition;  // the bot's position behind the cover

  // Resets all fields except AtGunPoint, IsBehindTheDoor and CoverPosition.
  void Reset();
};

// The indices of a point's edges by direction. Clockwise means towards the next index on a ring.
enum class InfluenceMapDirection : int32_t {
  InnerDirect = 0,
  InnerClockwise = 1,
  InnerCounterclockwise = 2,
  NeighbourClockwise = 3,
  NeighbourCounterclockwise = 4,
  OuterClockwise = 5,
  OuterCounterclockwise = 6,
  OuterDirect = 7
};

struct InfluenceMapEdge {
  int32_t SourceNode = -1;
  int32_t TargetNode = -1;
  bool IsConnected = false;  // a bot can walk along the edge
  bool IsBehindTheDoor = false;

  int32_t OtherEnd(int32_t node) const { return node == SourceNode ? TargetNode : SourceNode; }
};

struct InfluenceMapCircle {
  int32_t NodeIndexOffset = 0;
  int32_t NodeIndexRange = 0;  // the index after the ring's last point
  float Radius = 0;
};

struct InfluenceMapNode {
  engine::Vec3 SourcePosition;  // relative to the centre
  engine::Vec3 Position;
  engine::NavPoint Ground;  // the place on the navigation mesh; invalid: the point isn't on it
  bool IsInsideArea = false;
  bool IsConnected = false;  // reachable from the centre
  InfluenceMapInfo Info;
  float SelfWeight = 0;
  float PathWeight = 0;
  int32_t WeightlessEdgeIndex = -1;  // the edge to the previous point of the path; -1: none

  bool IsUsable() const { return Ground.valid && IsConnected; }
};

class InfluenceMapGraph {
 public:
  static constexpr int32_t kNodesOnCircle = 16;
  static constexpr int32_t kDirectionsCount = 8;

  explicit InfluenceMapGraph(const items::InfluenceMapConfiguration& configuration);

  items::InfluenceMapConfiguration Configuration;
  InfluenceMapInfo NormalizationInfo;       // the largest ratings of all usable points
  std::vector<InfluenceMapCircle> Circles;  // starts with the centre
  std::vector<InfluenceMapNode> Nodes;
  std::vector<InfluenceMapEdge> Edges;
  std::vector<std::array<int32_t, kDirectionsCount>> NodesToEdgesMapping;  // by point and direction; -1: no edge
  std::vector<int32_t> PathNodesIndices;                                   // the path that was calculated last

  // -1 when the point has no such edge.
  int32_t EdgeIndexOf(int32_t node, InfluenceMapDirection direction) const {
    return NodesToEdgesMapping[static_cast<size_t>(node)][static_cast<size_t>(direction)];
  }
  // Null when a bot can't walk in that direction.
  const InfluenceMapEdge* ConnectedEdgeOf(int32_t node, InfluenceMapDirection direction) const {
    const int32_t index = EdgeIndexOf(node, direction);
    return index >= 0 && Edges[static_cast<size_t>(index)].IsConnected ? &Edges[static_cast<size_t>(index)] : nullptr;
  }
  InfluenceMapNode& NodeAt(int32_t index) { return Nodes[static_cast<size_t>(index)]; }
  const InfluenceMapNode& NodeAt(int32_t index) const { return Nodes[static_cast<size_t>(index)]; }

  void CalculateNormalizationInfo();
  // Follows the edges with the best weights, from that point to the last one, and stores the points in
  // PathNodesIndices.
  void CalculateWeightlessPath(int32_t node);

  // The larger number. If one value is NaN, the other one.
  static float GetValidMax(float a, float b);

 private:
  void AddEdge(int32_t from, InfluenceMapDirection direction, int32_t to, InfluenceMapDirection counterDirection);
};

}  // namespace ai
