#pragma once

#include "engine/services/Latency.h"
#include "net/matchmaking/IQosService.h"

namespace net {

// Measures the regions of the game's backend, through the backend's own function.
class PlayFabQosService final : public IQosService {
 public:
  explicit PlayFabQosService(engine::ILatency& latency) : _latency(latency) {}

  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::PlayFab; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;

 private:
  engine::ILatency& _latency;
};

}  // namespace net
