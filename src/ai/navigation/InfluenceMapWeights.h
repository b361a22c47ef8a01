#pragma once

#include <cstdint>

#include "ai/navigation/InfluenceMapGraph.h"

// What the ratings of the points come to. Low weights are good.
namespace ai {

enum class WeightMethod : int32_t { Alert = 0, Shooting = 1, Ambush = 2, CoverForFight = 3, CoverForFlee = 4 };

namespace InfluenceMapWeightCalculator {

float Calculate(WeightMethod method, const InfluenceMapInfo& nodeInfo, const InfluenceMapInfo& normalizationInfo);

}

// Gives every point its weight, and the weight of the way to it with the edge that the way begins with: from the centre
// outwards, or from the rim inwards. Ways avoid risky points.
struct InfluenceMapCalculatePathJob {
  WeightMethod Method = WeightMethod::Alert;
  bool Inverted = false;  // from the centre
  float DistanceWeightMultiplier = 0;

  void Execute(InfluenceMapGraph& graph) const;

 private:
  void Relax(InfluenceMapGraph& graph, int32_t node, InfluenceMapDirection direction) const;
};

}  // namespace ai
