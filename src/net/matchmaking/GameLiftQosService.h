#pragma once

#include <span>

#include "net/matchmaking/IQosService.h"

namespace net {

// Pings the beacon of each region, up to 16 regions at a time, and uses the median.
class GameLiftQosService final : public IQosService {
 public:
  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::GameLift; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;

  // Sorts the values. For an even number of values, returns the mean of the middle two; -1 for an empty list.
  static int32_t CalculateMedian(std::span<int32_t> values);
};

}  // namespace net
