/*
 * Lays out the points and edges of a bot's graph once, in the constructor, and afterwards only
 * reads or refills them. Placement, edge tests and ratings change the contents of Nodes and Edges,
 * while the indices stay fixed, so NodesToEdgesMapping stays valid for the graph's whole life.
 * CalculateNormalizationInfo depends on the usable points being rated already.
 * CalculateWeightlessPath depends on WeightlessEdgeIndex being set.
 */
#include "ai/navigation/InfluenceMapGraph.h"

#include <algorithm>
#include <cmath>

#include "engine/base/DetMath.h"

namespace ai {

void InfluenceMapInfo::Reset() {
  // Starting from a fresh object means that a field added to the struct is reset too, unless it is
  // copied here.
  InfluenceMapInfo fresh;
  fresh.AtGunPoint = AtGunPoint;
  fresh.IsBehindTheDoor = IsBehindTheDoor;
  fresh.CoverPosition = CoverPosition;
  *this = fresh;
}

InfluenceMapGraph::InfluenceMapGraph(const items::InfluenceMapConfiguration& configuration)
    : Configuration(configuration) {
  constexpr float kAngleStep = 0.3926991f;  // an eighth of half a turn
  const int32_t rings = configuration.CirclesCount;
  Circles.push_back({0, 1, 0});
  for (int32_t ring = 1; ring <= rings; ++ring) {
    // Index 0 is the centre, so ring 1 has the indices 1 to 16 and ring 2 has 17 to 32.
    const int32_t offset = 1 + kNodesOnCircle * (ring - 1);
    Circles.push_back({offset, offset + kNodesOnCircle, static_cast<float>(ring) * configuration.RadiusStep});
  }
  Nodes.resize(static_cast<size_t>(Circles.back().NodeIndexRange));
  NodesToEdgesMapping.resize(Nodes.size());
  for (auto& edges : NodesToEdgesMapping) edges.fill(-1);
  for (const auto& [offset, range, radius] : Circles) {
    for (int32_t node = offset; node < range; ++node) {
      // Using the index across all rings works because 16 steps are a full turn: points 1 and 17
      // both lie at 22.5 degrees, on one ray from the centre.
      const float angle = static_cast<float>(node) * kAngleStep;
      NodeAt(node).SourcePosition = {radius * engine::det::Cos(angle), 0, radius * engine::det::Sin(angle)};
    }
  }

  using enum InfluenceMapDirection;
  for (int32_t ring = 1; ring <= rings; ++ring) {
    const int32_t offset = Circles[static_cast<size_t>(ring)].NodeIndexOffset;
    const int32_t inner = offset - kNodesOnCircle;
    const auto next = [](int32_t i) { return (i + 1) % kNodesOnCircle; };
    const auto previous = [](int32_t i) { return (i + kNodesOnCircle - 1) % kNodesOnCircle; };
    for (int32_t i = 0; i < kNodesOnCircle; ++i) {
      AddEdge(offset + i, NeighbourClockwise, offset + next(i), NeighbourCounterclockwise);
      // This creates an edge only for the ring's first point, the one that closes the ring. For
      // the others the previous step has filled the slot, so a ring gets 16 edges and not 32.
      AddEdge(offset + i, NeighbourCounterclockwise, offset + previous(i), NeighbourClockwise);
    }
    for (int32_t i = 0; i < kNodesOnCircle; ++i) {
      if (ring == 1) {
        // The centre has a single OuterDirect slot, which ends up with the edge of the ring's last
        // point. The link is found from the other side, through each point's InnerDirect.
        AddEdge(offset + i, InnerDirect, 0, OuterDirect);
        continue;
      }
      AddEdge(offset + i, InnerDirect, inner + i, OuterDirect);
      AddEdge(offset + i, InnerClockwise, inner + next(i), OuterCounterclockwise);
      AddEdge(offset + i, InnerCounterclockwise, inner + previous(i), OuterClockwise);
    }
  }
}

void InfluenceMapGraph::AddEdge(int32_t from, InfluenceMapDirection direction, int32_t to,
                                InfluenceMapDirection counterDirection) {
  if (EdgeIndexOf(from, direction) >= 0) return;
  const auto index = static_cast<int32_t>(Edges.size());
  NodesToEdgesMapping[static_cast<size_t>(from)][static_cast<size_t>(direction)] = index;
  // Both ends share one edge, so IsConnected holds for both directions of travel.
  NodesToEdgesMapping[static_cast<size_t>(to)][static_cast<size_t>(counterDirection)] = index;
  Edges.push_back({.SourceNode = from, .TargetNode = to});
}

float InfluenceMapGraph::GetValidMax(float a, float b) {
  // Two NaN values give NaN. Any ordinary rating replaces kUnrated, as that is the lowest float.
  if (std::isnan(a)) return b;
  return std::isnan(b) || a > b ? a : b;
}

void InfluenceMapGraph::CalculateNormalizationInfo() {
  NormalizationInfo = {};
  for (const InfluenceMapNode& node : Nodes) {
    if (!node.IsUsable()) continue;
    for (float InfluenceMapInfo::*rating : {&InfluenceMapInfo::ThreatRangeRating, &InfluenceMapInfo::LineOfFireRating,
                                            &InfluenceMapInfo::ShootingRangeRating, &InfluenceMapInfo::CoverRangeRating,
                                            &InfluenceMapInfo::DistanceRating})
      NormalizationInfo.*rating = GetValidMax(NormalizationInfo.*rating, node.Info.*rating);
  }
}

void InfluenceMapGraph::CalculateWeightlessPath(int32_t node) {
  PathNodesIndices.push_back(node);
  for (int32_t edge = NodeAt(node).WeightlessEdgeIndex; edge >= 0; edge = NodeAt(node).WeightlessEdgeIndex) {
    node = Edges[static_cast<size_t>(edge)].OtherEnd(node);
    // Stops at a point that is already in the list, as edges that lead in a circle would otherwise
    // never end the loop.
    if (std::ranges::find(PathNodesIndices, node) != PathNodesIndices.end()) return;
    PathNodesIndices.push_back(node);
  }
}

}  // namespace ai
