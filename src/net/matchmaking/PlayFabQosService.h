#pragma once

#include "engine/services/Latency.h"
#include "net/matchmaking/IQosService.h"

namespace net {

// Has the game's backend measure its own regions.
class PlayFabQosService final : public IQosService {
 public:
  explicit PlayFabQosService(engine::ILatency& latency) : _latency(latency) {}

  meta::SessionServerPlatform Platform() const override { return meta::SessionServerPlatform::PlayFab; }
  engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) override;

 private:
  engine::ILatency& _latency;
};

}  // namespace net
