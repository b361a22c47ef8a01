#pragma once

#include "ai/navigation/InfluenceMapGraph.h"
#include "ai/navigation/InfluenceMaps.h"

namespace ai {

// Sets the path to the best point of that type in a rated graph; to an empty path when there is none.
void FindInfluenceMapPath(InfluenceMapGraph& graph, InfluenceMapPointType pointType, InfluenceMapPath& path);

}  // namespace ai
