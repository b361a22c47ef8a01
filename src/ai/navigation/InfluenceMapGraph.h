#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <vector>

#include "engine/math/Types.h"
#include "items/data/AiGlobalSettings.h"

// The points around a bot among which it looks for a place to go to: a centre and rings of 16, joined by edges. Each
// bot has one graph, which is laid anew around some position for every request.
namespace ai {

// What is known of one point. Ratings are distances in metres, squared unless a comment says otherwise, and powers of
// cosines; which of them are good depends on what the bot is after.
struct InfluenceMapInfo {
  static constexpr float kUnrated = std::numeric_limits<float>::lowest();

  float ThreatRangeRating = kUnrated;
  float ShootingRangeRating = kUnrated;  // metres off the distance that the weapon is best at; NaN: out of its range
  float AllyRangeRating = kUnrated;
  float LineOfSightRating = kUnrated;  // how much it lies ahead of the bot
  float LineOfFireRating = kUnrated;   // how near it is to a threat's line towards the bot
  float CoverRangeRating = kUnrated;   // to the obstacle that covers it
  float DistanceRating = kUnrated;     // from the bot
  bool AtGunPoint = false;             // the bot could hit a threat from there
  bool IsVisible = false;              // to a threat
  bool IsHideoutPoint = false;         // the bot can't see it
  bool IsCoverPoint = false;
  bool IsRisky = false;
  bool IsFocusPointVisible = false;
  bool IsBehindTheDoor = false;
  engine::Vec3 CoverPosition;  // where to stand behind the cover

  // Keeps AtGunPoint, IsBehindTheDoor and CoverPosition.
  void Reset();
};

// The slots of a point for its edges. Clockwise is towards the next index on a ring.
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
  bool IsConnected = false;  // a bot can go along it
  bool IsBehindTheDoor = false;

  int32_t OtherEnd(int32_t node) const { return node == SourceNode ? TargetNode : SourceNode; }
};

struct InfluenceMapCircle {
  int32_t NodeIndexOffset = 0;
  int32_t NodeIndexRange = 0;  // the index behind its last point
  float Radius = 0;
};

struct InfluenceMapNode {
  engine::Vec3 SourcePosition;  // from the centre
  engine::Vec3 Position;
  engine::Vec3 Normal;  // of the ground
  bool IsInsideArea = false;
  bool IsOnNavmesh = false;
  bool IsConnected = false;  // with the centre
  InfluenceMapInfo Info;
  float SelfWeight = 0;
  float PathWeight = 0;
  int32_t WeightlessEdgeIndex = -1;  // towards the point before it on the way; -1: none

  bool IsUsable() const { return IsOnNavmesh && IsConnected; }
};

class InfluenceMapGraph {
 public:
  static constexpr int32_t kNodesOnCircle = 16;
  static constexpr int32_t kDirectionsCount = 8;

  explicit InfluenceMapGraph(const items::InfluenceMapConfiguration& configuration);

  items::InfluenceMapConfiguration Configuration;
  InfluenceMapInfo NormalizationInfo;       // the largest ratings of all usable points
  std::vector<InfluenceMapCircle> Circles;  // the first one is the centre
  std::vector<InfluenceMapNode> Nodes;
  std::vector<InfluenceMapEdge> Edges;
  std::vector<std::array<int32_t, kDirectionsCount>> NodesToEdgesMapping;  // by point and direction; -1: no edge
  std::vector<int32_t> PathNodesIndices;                                   // the last way that was traced

  // -1 when there is none.
  int32_t EdgeIndexOf(int32_t node, InfluenceMapDirection direction) const {
    return NodesToEdgesMapping[static_cast<size_t>(node)][static_cast<size_t>(direction)];
  }
  // Null when a bot can't go that way.
  const InfluenceMapEdge* ConnectedEdgeOf(int32_t node, InfluenceMapDirection direction) const {
    const int32_t index = EdgeIndexOf(node, direction);
    return index >= 0 && Edges[static_cast<size_t>(index)].IsConnected ? &Edges[static_cast<size_t>(index)] : nullptr;
  }
  InfluenceMapNode& NodeAt(int32_t index) { return Nodes[static_cast<size_t>(index)]; }
  const InfluenceMapNode& NodeAt(int32_t index) const { return Nodes[static_cast<size_t>(index)]; }

  void CalculateNormalizationInfo();
  // Follows the edges that the weights have chosen, from that point until none goes on, and keeps the points in
  // PathNodesIndices.
  void CalculateWeightlessPath(int32_t node);

  // The larger one, or the one that is a number.
  static float GetValidMax(float a, float b);

 private:
  void AddEdge(int32_t from, InfluenceMapDirection direction, int32_t to, InfluenceMapDirection counterDirection);
};

}  // namespace ai
