#include "net/offline/OfflineQosService.h"

namespace net {

engine::Task<IQosService::GetQosResult> OfflineQosService::GetQos(std::optional<std::vector<meta::QosBeacon>>) {
  GetQosResult result;
  GetQosResult::RegionResult& region = result.RegionResults.emplace_back();
  region.Region = "OFFLINE_REGION";
  region.LatencyMs = 1;
  co_return result;
}

}  // namespace net
