#pragma once

#include "net/matchmaking/IQosService.h"

namespace net {

// There is one region, and it is near.
class OfflineQosService final : public IQosService {
 public:
  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::Null; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;
};

}  // namespace net
