/*
 * Turns the ratings of graph points into weights and looks for low-weight ways from the start to
 * the other points. Execute first stores each point's own weight for the chosen method, because
 * Relax then adds these weights up along the edges. Two sweeps follow: one between the rings, then
 * one along them. The ratings and NormalizationInfo have to be filled in before.
 */
#include "ai/navigation/InfluenceMapWeights.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/math/Vector.h"

namespace ai {

using enum InfluenceMapDirection;

namespace {

// Adding a weight to this value doesn't make it smaller, so an unreached point passes nothing on
// in Relax.
constexpr float kUnreached = std::numeric_limits<float>::max();

// Returns the rating as a share of the normalizer, from min to 1. NaN counts as 1, the worst.
float Share(float rating, float normalizer, float min = 0) {
  const float share = rating / normalizer;
  return std::isnan(share) ? 1 : std::clamp(share, min, 1.0f);
}

}  // namespace

float InfluenceMapWeightCalculator::Calculate(WeightMethod method, const InfluenceMapInfo& nodeInfo,
                                              const InfluenceMapInfo& normalizationInfo) {
  using Rating = float InfluenceMapInfo::*;
  // Without a positive normalizer a rating has no scale, and both sat and inv give 0 for it. A NaN
  // shooting range is treated the same way, while NaN in another rating goes on to Share and
  // becomes 1.
  const auto isRated = [&](Rating rating) {
    return normalizationInfo.*rating > 0 &&
           !(rating == &InfluenceMapInfo::ShootingRangeRating && std::isnan(nodeInfo.*rating));
  };
  const auto sat = [&](Rating rating) {
    return isRated(rating) ? Share(nodeInfo.*rating, normalizationInfo.*rating) : 0;
  };
  // For ratings where more is better: a rating of 3 with normalizer 12 gives 0.75, and 12 gives 0.
  const auto inv = [&](Rating rating) {
    return isRated(rating) ? 1 - Share(nodeInfo.*rating, normalizationInfo.*rating) : 0;
  };
  constexpr Rating kThreat = &InfluenceMapInfo::ThreatRangeRating;
  constexpr Rating kShooting = &InfluenceMapInfo::ShootingRangeRating;
  constexpr Rating kFire = &InfluenceMapInfo::LineOfFireRating;
  constexpr Rating kCover = &InfluenceMapInfo::CoverRangeRating;
  constexpr Rating kDistance = &InfluenceMapInfo::DistanceRating;
  switch (method) {
    case WeightMethod::Alert:
      return engine::MaxFirst(inv(kThreat) * inv(kShooting), sat(kFire));
    case WeightMethod::Shooting: {
      const float fire = isRated(kFire) ? 2 * Share(nodeInfo.*kFire, normalizationInfo.*kFire, -1) : 0;
      return engine::MaxFirst(inv(kThreat) + inv(kShooting), fire) + sat(kDistance);
    }
    case WeightMethod::Ambush:
      return nodeInfo.IsFocusPointVisible ? engine::MaxFirst(inv(kThreat) * inv(kShooting), sat(kFire)) : 0;
    // A cover point scales the whole sum by its cover share, so it usually beats open ground. With
    // a cover share of 0.4 and all others 0.5, it gets 0.4 * 1.5 = 0.6, the open point 1.5 + 1 =
    // 2.5.
    case WeightMethod::CoverForFight:
      return nodeInfo.IsCoverPoint ? sat(kCover) * (inv(kThreat) + sat(kShooting) + sat(kDistance))
                                   : 3 * inv(kThreat) + sat(kShooting) + sat(kDistance);
    case WeightMethod::CoverForFlee:
      return sat(kCover) + 0.5f * (inv(kThreat) + sat(kDistance));
  }
  return 0;
}

void InfluenceMapCalculatePathJob::Execute(InfluenceMapGraph& graph) const {
  graph.PathNodesIndices.clear();
  const auto last = static_cast<int32_t>(graph.Nodes.size()) - 1;
  for (int32_t i = 0; i <= last; ++i) {
    InfluenceMapNode& node = graph.NodeAt(i);
    node.SelfWeight = InfluenceMapWeightCalculator::Calculate(Method, node.Info, graph.NormalizationInfo);
    node.WeightlessEdgeIndex = -1;
    const bool isStart = Inverted ? i == 0
                                  : i > 0 && !graph.ConnectedEdgeOf(i, OuterClockwise) &&
                                        !graph.ConnectedEdgeOf(i, OuterCounterclockwise) &&
                                        !graph.ConnectedEdgeOf(i, OuterDirect);
    node.PathWeight = isStart ? 0 : kUnreached;
  }
  const auto sweep = [&](std::initializer_list<InfluenceMapDirection> directions) {
    for (int32_t i = 1; i <= last; ++i) {
      // Visits points in the direction of travel, so that a point has its path weight before it
      // passes it on. This relies on inner points having lower indices than outer ones.
      const int32_t node = Inverted ? i : last + 1 - i;
      if (!graph.NodeAt(node).IsUsable()) continue;
      for (const InfluenceMapDirection direction : directions) Relax(graph, node, direction);
    }
  };
  sweep({InnerDirect, InnerClockwise, InnerCounterclockwise});
  sweep({NeighbourClockwise, NeighbourCounterclockwise});
}

void InfluenceMapCalculatePathJob::Relax(InfluenceMapGraph& graph, int32_t node,
                                         InfluenceMapDirection direction) const {
  const InfluenceMapEdge* edge = graph.ConnectedEdgeOf(node, direction);
  if (!edge) return;
  InfluenceMapNode* from = &graph.NodeAt(edge->OtherEnd(node));
  InfluenceMapNode* to = &graph.NodeAt(node);
  if (!from->IsUsable()) return;
  // The edge is looked up from the point towards the centre, so outward paths enter the point and
  // inward paths leave it.
  if (!Inverted) std::swap(from, to);
  if (to->Info.IsRisky) return;
  const float distance = engine::Distance(from->Position, to->Position) * DistanceWeightMultiplier;
  // Leaves out the weight of the point entered; that is added when a path goes on from there.
  // Example: 0.4 + 1.0 + 0.5 for the distance = 1.9.
  const float weight = from->SelfWeight + from->PathWeight + distance;
  if (!(weight < to->PathWeight)) return;
  to->PathWeight = weight;
  to->WeightlessEdgeIndex = graph.EdgeIndexOf(node, direction);
}

}  // namespace ai
