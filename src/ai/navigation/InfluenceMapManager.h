#pragma once

#include <deque>
#include <unordered_map>

#include "ai/navigation/InfluenceMapGraph.h"
#include "ai/navigation/InfluenceMaps.h"

namespace engine {
class World;
}

namespace ai {

// Has an influence map for each bot, and handles one request in each tick: places the bot's graph around the requested
// position, rates the points, and stores the path to the best one.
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

  // Does nothing for an entity that already has an influence map.
  void AddInfluenceMapForEntity(engine::Entity entity, const items::InfluenceMapConfiguration& configuration);
  void RemoveInfluenceMapForEntity(engine::Entity entity) override;

  void RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) override;

 private:
  void Serve(InfluenceMapRequest& request);
  static void Rate(const InfluenceMapRequest& request, InfluenceMapGraph& graph);

  std::unordered_map<engine::Entity, InfluenceMapGraph> _influenceMaps;
  std::unordered_map<const InfluenceMapPath*, std::shared_ptr<InfluenceMapRequest>> _requestsMapping;  // latest request
  std::deque<std::shared_ptr<InfluenceMapRequest>> _requestQueue;
  std::vector<float> _influenceMapPerformance;  // milliseconds of each request since the last report
};

}  // namespace ai
