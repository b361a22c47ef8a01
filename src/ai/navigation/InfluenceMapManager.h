#pragma once

#include <deque>
#include <unordered_map>

#include "ai/navigation/InfluenceMapGraph.h"
#include "ai/navigation/InfluenceMaps.h"

namespace engine {
class World;
}

namespace ai {

// Holds a graph for each bot, and answers the requests one after the other, one a tick: the bot's graph is laid around
// the place that is meant, its points are rated, and the way to the best one goes into the path.
class InfluenceMapManager final : public IInfluenceMapManager {
 public:
  std::shared_ptr<InfluenceMapRequest> CalculateInfluenceMap(AIAgent& aiAgent, InfluenceMapPath& influenceMapPath,
                                                             std::vector<InfluenceMapMarker> additionalMarkers,
                                                             InfluenceMapPointType pointType, engine::Vec3 position,
                                                             engine::Vec3 lookDirection, float coverMinHeight,
                                                             bool allowDoorOpening, bool ignoreGuardArea,
                                                             engine::Vec3 focusPoint) override;
  void AbortCalculation(const InfluenceMapPath& influenceMapPath) override;
  void Update() override;

  // Nothing happens when it has one.
  void AddInfluenceMapForEntity(engine::Entity entity, const items::InfluenceMapConfiguration& configuration);
  void RemoveInfluenceMapForEntity(engine::Entity entity) override;
  // Null when there is none.
  const InfluenceMapGraph* FindInfluenceMap(engine::Entity entity) const;

  void RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) override;

 private:
  void Serve(InfluenceMapRequest& request);
  static void Rate(const InfluenceMapRequest& request, InfluenceMapGraph& graph);

  std::unordered_map<engine::Entity, InfluenceMapGraph> _influenceMaps;
  std::unordered_map<const InfluenceMapPath*, std::shared_ptr<InfluenceMapRequest>> _requestsMapping;  // the latest
  std::deque<std::shared_ptr<InfluenceMapRequest>> _requestQueue;
  std::vector<float> _influenceMapPerformance;  // milliseconds of each request since the last report
};

}  // namespace ai
