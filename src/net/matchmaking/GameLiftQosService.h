#pragma once

#include <span>

#include "net/matchmaking/IQosService.h"

namespace net {

// Pings the beacon of each region itself, up to 16 regions at a time, and takes the median.
class GameLiftQosService final : public IQosService {
 public:
  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::GameLift; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;

  // Sorts the values. The mean of the middle two where there are two, -1 of nothing.
  static int32_t CalculateMedian(std::span<int32_t> values);
};

}  // namespace net
