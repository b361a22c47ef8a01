#pragma once

#include "ai/navigation/InfluenceMapGraph.h"
#include "ai/navigation/InfluenceMaps.h"

namespace ai {

// Picks the best point of that type from a rated graph and replaces the path by the way there, or by nothing.
void FindInfluenceMapPath(InfluenceMapGraph& graph, InfluenceMapPointType pointType, InfluenceMapPath& path);

}  // namespace ai
