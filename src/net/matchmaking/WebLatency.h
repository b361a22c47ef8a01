#pragma once

#include "engine/services/Latency.h"

namespace net {

// Measures how fast the web server of each region answers a small request. Any response counts, and the time to connect
// doesn't. The latency of a region is the median.
class WebLatency final : public engine::ILatency {
 public:
  engine::Task<engine::LatencyResult> Measure(engine::OrderedMap<std::string, std::string> hostsByRegion, int timeoutMs,
                                              int pingsPerRegion, int regionsAtOnce) override;
};

}  // namespace net
