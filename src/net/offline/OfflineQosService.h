#pragma once

#include "net/matchmaking/IQosService.h"

namespace net {

// Reports a single region with a low latency.
class OfflineQosService final : public IQosService {
 public:
  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::Null; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;
};

}  // namespace net
