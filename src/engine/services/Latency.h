#pragma once

#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"

namespace engine {

// The numbers of the service; others are passed on unchanged.
enum class LatencyError { Success = 0, NoResult = 5 };

struct RegionLatency {
  std::string region;
  int latencyMs = -1;
  std::vector<int> measurementsMs;
  int timeouts = 0;
  LatencyError error = LatencyError::Success;
};

struct LatencyResult {
  std::vector<RegionLatency> regions;
  LatencyError error = LatencyError::Success;
  std::string message;

  LatencyResult() = default;
};

// Measures the latency to the regions in which battles can run.
class ILatency {
 public:
  virtual ~ILatency() = default;

  virtual Task<LatencyResult> Measure(OrderedMap<std::string, std::string> hostsByRegion, int timeoutMs,
                                      int pingsPerRegion, int regionsAtOnce) = 0;
};

class NoLatency final : public ILatency {
 public:
  Task<LatencyResult> Measure(OrderedMap<std::string, std::string> hostsByRegion, int timeoutMs, int pingsPerRegion,
                              int regionsAtOnce) override;
};

}  // namespace engine
