/*
 * Passes the beacons of the regions to the engine's latency measurement and translates the outcome
 * into the result that all QoS services share. A failure that arrives as a standard exception ends
 * up in that result too, with NoResult and the exception's text.
 */
#include "net/matchmaking/PlayFabQosService.h"

#include "engine/base/Error.h"
#include "net/NetworkConfigVars.h"

namespace net {

namespace {

constexpr int kRegionsAtOnce = 4;

// Beacons without a region or a domain are skipped. A repeated region throws, which makes GetQos
// answer NoResult for all regions, not just for this one.
engine::OrderedMap<std::string, std::string> HostsByRegion(const std::vector<meta::QosBeacon>& beacons) {
  engine::OrderedMap<std::string, std::string> hosts;
  for (const meta::QosBeacon& beacon : beacons) {
    if (beacon.LocationName.empty() || beacon.Domain.empty()) continue;
    if (!hosts.Add(beacon.LocationName, beacon.Domain))
      throw engine::Argument("Two beacons for the region " + beacon.LocationName);
  }
  return hosts;
}

// Both enums have to agree on the numbers 1 to 5, because the code is cast; a number outside that
// range becomes Success.
QosError ErrorOf(engine::LatencyError error) {
  const auto code = static_cast<int32_t>(error);
  return code >= 1 && code <= 5 ? static_cast<QosError>(code) : QosError::Success;
}

}  // namespace

engine::Task<IQosService::GetQosResult> PlayFabQosService::GetQos(
    std::optional<std::vector<meta::QosBeacon>> qosServers) {
  GetQosResult result;
  try {
    // Thrown inside the try block, so a missing list gives a result with NoResult instead of an
    // exception.
    if (!qosServers) throw engine::Argument("Beacon list is null");
    const engine::Task<engine::LatencyResult> measurement =
        _latency.Measure(HostsByRegion(*qosServers), NetworkConfigVars::QosMaxTimeout(),
                         NetworkConfigVars::QosMeasuresCount(), kRegionsAtOnce);
    const engine::LatencyResult measured = co_await measurement;
    result.ErrorCode = ErrorOf(measured.error);
    result.ErrorMessage = measured.message;
    for (const engine::RegionLatency& region : measured.regions)
      result.RegionResults.push_back(
          {region.region, region.latencyMs, region.measurementsMs, region.timeouts, ErrorOf(region.error)});
  } catch (const std::exception& exception) {
    result.ErrorCode = QosError::NoResult;
    result.ErrorMessage = exception.what();
  }
  co_return result;
}

}  // namespace net
