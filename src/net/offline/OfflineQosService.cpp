/*
 * Answers a latency query without contacting any server: after a wait of 50 to 99 milliseconds it
 * returns one fixed region, whatever beacons were passed.
 */
#include "net/offline/OfflineQosService.h"

#include "net/offline/OfflineUtils.h"

namespace net {

engine::Task<IQosService::GetQosResult> OfflineQosService::GetQos(std::optional<std::vector<meta::QosBeacon>>) {
  co_await OfflineUtils::RandomDelay(50);
  GetQosResult result;
  GetQosResult::RegionResult& region = result.RegionResults.emplace_back();
  region.Region = "OFFLINE_REGION";
  region.LatencyMs = 1;
  co_return result;
}

}  // namespace net
