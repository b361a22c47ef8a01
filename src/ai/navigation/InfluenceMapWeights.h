#pragma once

#include <cstdint>

#include "ai/navigation/InfluenceMapGraph.h"

// Calculates the weights of points from their ratings. Low weights are good.
namespace ai {

enum class WeightMethod : int32_t { Alert = 0, Shooting = 1, Ambush = 2, CoverForFight = 3, CoverForFlee = 4 };

namespace InfluenceMapWeightCalculator {

float Calculate(WeightMethod method, const InfluenceMapInfo& nodeInfo, const InfluenceMapInfo& normalizationInfo);

}

// Calculates the weight of every point, and for each point the path with the lowest weight and its first edge. Paths
// start at the centre or at the outermost ring, and avoid risky points.
struct InfluenceMapCalculatePathJob {
  WeightMethod Method = WeightMethod::Alert;
  bool Inverted = false;  // true: paths start at the centre
  float DistanceWeightMultiplier = 0;

  void Execute(InfluenceMapGraph& graph) const;

 private:
  void Relax(InfluenceMapGraph& graph, int32_t node, InfluenceMapDirection direction) const;
};

}  // namespace ai
