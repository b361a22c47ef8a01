/*
 * Chooses where a bot goes on its influence map and writes the way there into the path. For each
 * kind of destination the graph is first weighed with a matching method; then, except for an
 * ambush, a point is picked by smallest weight or at random, and its route is traced. The order
 * matters, because the choice and the trace read what the weighing left in the graph. When no
 * suitable point is found, the path stays empty.
 */
#include "ai/navigation/InfluenceMapChoice.h"

#include <cmath>

#include "ai/navigation/InfluenceMapWeights.h"
#include "core/random/RandomUtils.h"
#include "engine/base/FunctionRef.h"

namespace ai {

namespace {

constexpr int32_t kNone = -1;
constexpr int32_t kFirstRing = 2;  // nearer points aren't worth moving to
constexpr int32_t kFirstRandomRing = 3;
constexpr float kMaxRandomWeight = 100;

using Test = engine::FunctionRef<bool(const InfluenceMapNode&)>;

// Returns whether the weights that were spread from the centre have found a path to the point. A bot that is sent to
// any other point runs straight at it, into whatever is between them.
bool IsReached(const InfluenceMapNode& node) {
  return node.WeightlessEdgeIndex >= 0;
}

// Returns the suitable point with the smallest weight, the first one of several, or kNone.
int32_t FindBest(const InfluenceMapGraph& graph, int32_t firstRing, float InfluenceMapNode::*weight, Test isSuitable) {
  // A weight must be below this start value, so a point whose weight is the maximum, infinite or
  // NaN is never chosen.
  float best = std::numeric_limits<float>::max();
  int32_t found = kNone;
  // Goes from the inner rings outwards. As the comparison is strict, the inner point wins a tie.
  for (size_t ring = static_cast<size_t>(firstRing); ring < graph.Circles.size(); ++ring) {
    const auto& [offset, range, radius] = graph.Circles[ring];
    for (int32_t i = offset; i < range; ++i) {
      const InfluenceMapNode& node = graph.NodeAt(i);
      if (!(node.*weight < best) || !isSuitable(node)) continue;
      best = node.*weight;
      found = i;
    }
  }
  return found;
}

// Ranks by SelfWeight, whereas covers are ranked by PathWeight. A point whose rating is NaN is
// ruled out.
int32_t FindShootingPoint(const InfluenceMapGraph& graph) {
  return FindBest(graph, kFirstRing, &InfluenceMapNode::SelfWeight, [](const InfluenceMapNode& node) {
    const InfluenceMapInfo& info = node.Info;
    return IsReached(node) && info.IsVisible && info.AtGunPoint && !info.IsRisky &&
           !std::isnan(info.ShootingRangeRating);
  });
}

int32_t FindCoverPoint(const InfluenceMapGraph& graph, bool isCoverRequired) {
  // When no cover is required, being out of sight is enough.
  return FindBest(graph, kFirstRing, &InfluenceMapNode::PathWeight, [=](const InfluenceMapNode& node) {
    return !node.Info.IsVisible && (node.Info.IsCoverPoint || !isCoverRequired);
  });
}

// Draws one of the candidates. The last one is never drawn, unless it is the only one.
int32_t Draw(const std::vector<int32_t>& candidates) {
  if (candidates.empty()) return kNone;
  return candidates[static_cast<size_t>(core::RandomUtils::Next(0, static_cast<int32_t>(candidates.size()) - 1))];
}

// Gathers the candidates of all rings from kFirstRing on before drawing, so unlike in
// DrawRandomPoint the outer rings have no priority.
int32_t DrawHideoutPoint(const InfluenceMapGraph& graph) {
  std::vector<int32_t> candidates;
  for (size_t ring = kFirstRing; ring < graph.Circles.size(); ++ring)
    for (int32_t i = graph.Circles[ring].NodeIndexOffset; i < graph.Circles[ring].NodeIndexRange; ++i)
      if (IsReached(graph.NodeAt(i)) && graph.NodeAt(i).Info.IsHideoutPoint) candidates.push_back(i);
  return Draw(candidates);
}

// Draws a point from the outermost ring that has suitable ones.
int32_t DrawRandomPoint(const InfluenceMapGraph& graph) {
  // The decrement comes after the comparison, so with 5 rings this visits 4 and then 3. With 3
  // rings or fewer it visits none.
  for (size_t ring = graph.Circles.size(); ring-- > kFirstRandomRing;) {
    std::vector<int32_t> candidates;
    for (int32_t i = graph.Circles[ring].NodeIndexOffset; i < graph.Circles[ring].NodeIndexRange; ++i)
      if (IsReached(graph.NodeAt(i)) && !(graph.NodeAt(i).SelfWeight >= kMaxRandomWeight)) candidates.push_back(i);
    if (!candidates.empty()) return Draw(candidates);
  }
  return kNone;
}

// Makes the path lead to the point, along the cheapest way.
void TraceTo(InfluenceMapGraph& graph, int32_t node, InfluenceMapPath& path) {
  if (node == kNone) return;
  graph.CalculateWeightlessPath(node);
  // The indices run from the chosen point back to the centre, so each position goes in at the
  // front: 9, 4, 0 becomes 0, 4, 9.
  for (const int32_t i : graph.PathNodesIndices) path.Insert(0, graph.NodeAt(i).Position);
}

}  // namespace

void FindInfluenceMapPath(InfluenceMapGraph& graph, InfluenceMapPointType pointType, InfluenceMapPath& path) {
  path.Clear();
  // IsReached relies on weights that were spread from the centre, so the cases that use it pass
  // true.
  const auto weigh = [&graph](WeightMethod method, bool fromCentre) {
    InfluenceMapCalculatePathJob{.Method = method, .Inverted = fromCentre}.Execute(graph);
  };
  switch (pointType) {
    case InfluenceMapPointType::Undefined:
      return;
    case InfluenceMapPointType::ShootingPosition:
      weigh(WeightMethod::Shooting, true);
      return TraceTo(graph, FindShootingPoint(graph), path);
    case InfluenceMapPointType::AmbushPosition:
      weigh(WeightMethod::Ambush, false);
      // Here the weights were not spread from the centre, so the trace starts at node 0 and
      // already has the order in which the bot walks. That is why positions are added at the end,
      // and no point is chosen beforehand.
      graph.CalculateWeightlessPath(0);
      for (const int32_t i : graph.PathNodesIndices) path.Add(graph.NodeAt(i).Position);
      return;
    case InfluenceMapPointType::CoverForFightPosition: {
      weigh(WeightMethod::CoverForFight, true);
      const int32_t cover = FindCoverPoint(graph, true);
      TraceTo(graph, cover, path);
      if (cover == kNone) return;
      // A trace that doesn't end at node 0 has no connection to the centre. The path is dropped,
      // as the bot would otherwise run straight at the cover.
      if (graph.PathNodesIndices.back() != 0) return path.Clear();
      // The last step leads from the point on the map to the cover position itself.
      return path.Add(graph.NodeAt(cover).Info.CoverPosition);
    }
    case InfluenceMapPointType::RandomPosition:
      weigh(WeightMethod::Alert, true);
      return TraceTo(graph, DrawRandomPoint(graph), path);
    case InfluenceMapPointType::CoverForFleePosition: {
      weigh(WeightMethod::CoverForFlee, true);
      int32_t cover = FindCoverPoint(graph, true);
      // A fleeing bot settles for a point that is merely out of sight when there is no cover.
      if (cover == kNone) cover = FindCoverPoint(graph, false);
      if (cover == kNone) return;
      TraceTo(graph, cover, path);
      const InfluenceMapInfo& info = graph.NodeAt(cover).Info;
      // After the second search the point may have no cover, and a cover position equal to the
      // default vector isn't added. In both cases the path ends at the point itself.
      if (info.IsCoverPoint && info.CoverPosition != engine::Vec3()) path.Add(info.CoverPosition);
      return;
    }
    case InfluenceMapPointType::CoverForSniperPosition:
      weigh(WeightMethod::CoverForFlee, true);
      // Starts at ring 1 instead of kFirstRing and doesn't ask whether the point is visible, so
      // covers qualify here that the other cases pass over.
      return TraceTo(graph,
                     FindBest(graph, 1, &InfluenceMapNode::PathWeight,
                              [](const InfluenceMapNode& node) { return node.Info.IsCoverPoint; }),
                     path);
    case InfluenceMapPointType::HideoutPosition:
      weigh(WeightMethod::Alert, true);
      return TraceTo(graph, DrawHideoutPoint(graph), path);
  }
}

}  // namespace ai
