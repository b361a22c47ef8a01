/*
 * Gives matchmaker tests a fixed latency of 1 ms for one region, without measuring anything.
 */
#pragma once

#include "net/matchmaking/IQosService.h"

namespace net {

// Answers at once, with a single region.
class NearQosService final : public IQosService {
 public:
  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::Null; }
  // The beacons are ignored, so a missing list gets the same result.
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>>) override {
    GetQosResult result;
    result.RegionResults.emplace_back();
    result.RegionResults.back().Region = "OFFLINE_REGION";
    result.RegionResults.back().LatencyMs = 1;
    co_return result;
  }
};

}  // namespace net
