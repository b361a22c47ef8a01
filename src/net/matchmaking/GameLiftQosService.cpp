/*
 * Measures the latency to each region by sending UDP pings to its beacon. GetQos moves the
 * blocking work to a long-running job, where MeasureAll spreads the beacons over threads; each
 * thread takes the next beacon, resolves its domain, pings it one ping after another and takes the
 * median. A region that fails yields a result without a latency instead of stopping the others.
 * The threads share only the beacon counter and the result list, which a mutex guards.
 */
#include "net/matchmaking/GameLiftQosService.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/base/Numeric.h"
#include "engine/base/Text.h"
#include "engine/io/Resolver.h"
#include "engine/io/UdpSocket.h"
#include "engine/log/Log.h"
#include "engine/tasks/Workers.h"
#include "net/NetworkConfigVars.h"

namespace net {

using meta::QosBeacon;
using RegionResult = IQosService::GetQosResult::RegionResult;

namespace {

const engine::Logger kLog = engine::Logger::Get("GameLiftQosService");

constexpr int32_t kDefaultPort = 7770;
constexpr size_t kRegionsAtOnce = 16;
constexpr std::array<uint8_t, 1> kPing = {'W'};

struct PingSettings {
  int32_t Count;
  int32_t TimeoutMs;
};

int32_t PortOf(const QosBeacon& beacon) {
  return beacon.Port.value_or(kDefaultPort);
}

// Gives a beacon without a name one that can still be told apart in results and logs, such as its
// domain followed by ":7770" when it has no port either.
std::string SafeRegionName(const QosBeacon& beacon) {
  if (!engine::TrimBlanks(beacon.LocationName).empty()) return beacon.LocationName;
  return beacon.Domain + ":" + std::to_string(PortOf(beacon));
}

// For regions that were never pinged. Callers pass the full number of pings as timeouts, so the
// region looks like one that answered none of them.
RegionResult EmptyResult(std::string regionName, int32_t timeouts) {
  return {std::move(regionName), -1, {}, timeouts, QosError::NoResult};
}

// Blocks until the lookup is done, so it belongs on the measuring threads. Prefers the first IPv4
// address and takes the first address of another kind only if there is none.
engine::IpAddress ResolveFirstIp(const std::string& domain) {
  const std::vector<engine::IpAddress> addresses = engine::Resolver::Lookup(domain).Wait();
  if (addresses.empty()) throw std::runtime_error("No addresses returned");
  const auto v4 = std::ranges::find(addresses, engine::IpFamily::V4, &engine::IpAddress::family);
  return v4 == addresses.end() ? addresses.front() : *v4;
}

// Sends one ping and waits for its answer. Any datagram counts as the answer, even a late one to an earlier ping.
void Ping(const engine::UdpSocket& socket, const engine::IpEndpoint& endpoint, int32_t current,
          const PingSettings& settings, RegionResult& result) {
  // Only the arrival counts; the content is never looked at.
  std::array<uint8_t, 64> answer;
  const engine::Stopwatch stopwatch;
  const auto received =
      socket.SendTo(endpoint, kPing) ? socket.ReceiveFrom(answer, settings.TimeoutMs).result : engine::UdpResult::Error;
  // Rounds to whole milliseconds, with halves going to the even neighbour: 12.5 becomes 12 and
  // 13.5 becomes 14.
  const int32_t latencyMs = engine::TruncToInt32(engine::RoundHalfEven(stopwatch.Milliseconds()));
  switch (received) {
    case engine::UdpResult::Data:
      result.RawMeasurements.push_back(latencyMs);
      kLog.Debug("Ping (regionName={regionName};current={current};target={totalPings};latencyMs={latencyMs})",
                 result.Region, current, settings.Count, latencyMs);
      return;
    case engine::UdpResult::Timeout:
      kLog.Warn("Ping timeout (regionName={regionName};current={current};target={target};timeoutMs={timeoutMs})",
                result.Region, current, settings.Count, settings.TimeoutMs);
      break;
    case engine::UdpResult::Error:
      kLog.Warn("Ping socket error (regionName={regionName};current={current};target={target})", result.Region, current,
                settings.Count);
      break;
  }
  // Reached after socket errors too, so measurements and timeouts together add up to the number of
  // pings.
  ++result.NumTimeouts;
}

RegionResult MeasureRegion(const QosBeacon& beacon, const PingSettings& settings) {
  RegionResult result;
  result.Region = SafeRegionName(beacon);
  if (engine::TrimBlanks(beacon.Domain).empty()) {
    kLog.Warn("Skipped invalid beacon (regionName={regionName})", result.Region);
    return EmptyResult(result.Region, settings.Count);
  }
  const int32_t port = PortOf(beacon);
  kLog.Info(
      "Measuring UDP latency "
      "(regionName={regionName};domain={domain};port={port};numPings={numPings};timeoutMs={timeoutMs})",
      result.Region, beacon.Domain, port, settings.Count, settings.TimeoutMs);
  // Has to come before the cast, which would wrap silently: 70000 would turn into port 4464.
  // MeasureRegionOrLog catches the exception.
  if (port < 0 || port > UINT16_MAX) throw std::runtime_error("There is no port " + std::to_string(port));
  engine::IpEndpoint endpoint{{}, static_cast<uint16_t>(port)};
  try {
    endpoint.address = ResolveFirstIp(beacon.Domain);
  } catch (const std::exception& exception) {
    kLog.Warn(exception, "DNS resolution failed (regionName={regionName};domain={domain})", result.Region,
              beacon.Domain);
    return EmptyResult(result.Region, settings.Count);
  }
  // The socket has to be of the same family as the address, so it can't be opened before the
  // lookup.
  const std::optional<engine::UdpSocket> socket = engine::UdpSocket::Open(endpoint.address.family);
  if (!socket) throw std::runtime_error("Can't open a socket");
  for (int32_t current = 1; current <= settings.Count; ++current) Ping(*socket, endpoint, current, settings, result);

  // Sorts RawMeasurements in place, so the result lists them by size and no longer in the order of
  // the pings. Without any, the latency becomes -1.
  result.LatencyMs = GameLiftQosService::CalculateMedian(result.RawMeasurements);
  if (result.RawMeasurements.empty()) {
    result.ErrorCode = QosError::NoResult;
    kLog.Warn("No successful pings (regionName={regionName};attempts={attempts};timeouts={timeouts})", result.Region,
              settings.Count, result.NumTimeouts);
  } else {
    kLog.Info(
        "Median latency (regionName={regionName};latencyMs={latencyMs};"
        "successfulMeasurementsCount={measurementsCount};timeoutsCount={timeouts})",
        result.Region, result.LatencyMs, result.RawMeasurements.size(), result.NumTimeouts);
  }
  return result;
}

// Runs directly on the threads of MeasureAll, where an exception that got out would end the
// program.
RegionResult MeasureRegionOrLog(const QosBeacon& beacon, const PingSettings& settings) {
  try {
    return MeasureRegion(beacon, settings);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Unexpected error (regionName={name})", SafeRegionName(beacon));
    return EmptyResult(SafeRegionName(beacon), settings.Count);
  }
}

// Measures regions on threads of its own, because these wait most of the time and would block shared threads.
std::vector<RegionResult> MeasureAll(const std::vector<QosBeacon>& beacons, const PingSettings& settings) {
  std::vector<RegionResult> results;
  std::mutex mutex;
  std::atomic<size_t> next = 0;
  const auto measure = [&] {
    // The atomic increment hands each index to one thread only. A thread that gets an index past
    // the end stops.
    for (size_t i; (i = next++) < beacons.size();) {
      RegionResult result = MeasureRegionOrLog(beacons[i], settings);
      // Taken only after the measurement, so that threads don't wait for each other's pings.
      // Results therefore come in the order of completion, not in that of the beacons.
      const std::lock_guard lock(mutex);
      results.push_back(std::move(result));
    }
  };
  // Declared after everything the threads use: if starting one throws, those already running are
  // joined before the mutex and the results go away. Three beacons get 3 threads, 40 get 16.
  std::vector<std::jthread> threads;
  while (threads.size() < std::min(beacons.size(), kRegionsAtOnce)) threads.emplace_back(measure);
  // Has to come before the return, which would otherwise move the results while threads still add
  // to them.
  threads.clear();  // waits until the threads are done
  return results;
}

}  // namespace

// A missing list is an error, but an empty one isn't: it gives no regions and Success.
engine::Task<IQosService::GetQosResult> GameLiftQosService::GetQos(std::optional<std::vector<QosBeacon>> qosServers) {
  GetQosResult result;
  if (!qosServers) {
    result.ErrorCode = QosError::FailedToRetrieveServerList;
    result.ErrorMessage = "Beacon list is null";
    co_return result;
  }
  // Read once up front, so that all regions are measured with the same settings.
  const PingSettings settings{NetworkConfigVars::QosMeasuresCount(), NetworkConfigVars::QosMaxTimeout()};
  try {
    // The job owns its beacons and settings and doesn't depend on this coroutine's variables.
    const engine::Task<std::vector<RegionResult>> measurement = engine::RunLong(
        "Latency of regions", [beacons = std::move(*qosServers), settings] { return MeasureAll(beacons, settings); });
    result.RegionResults = co_await measurement;
  } catch (const std::exception& exception) {
    result.ErrorCode = QosError::NoResult;
    result.ErrorMessage = exception.what();
  }
  co_return result;
}

int32_t GameLiftQosService::CalculateMedian(std::span<int32_t> values) {
  if (values.empty()) return -1;
  std::ranges::sort(values);
  const size_t middle = values.size() / 2;
  if (values.size() % 2 == 1) return values[middle];
  // Adds as double, because the sum of two large int32_t values could overflow. For 30, 10, 13, 12
  // the sorted middle values are 12 and 13, and their mean 12.5 rounds to the even 12.
  const double sum = static_cast<double>(values[middle - 1]) + values[middle];
  return engine::TruncToInt32(engine::RoundHalfEven(sum / 2));
}

}  // namespace net
