/*
 * Times HEAD requests to the host of each region and reduces them to a median per region. Measure
 * runs the regions in parallel up to a limit, while the pings of one region follow each other.
 * Each region has a shared record that its own coroutine fills; Measure collects the records after
 * all have finished.
 */
#include "net/matchmaking/WebLatency.h"

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/Numeric.h"
#include "engine/io/HttpClient.h"
#include "engine/log/Log.h"
#include "engine/tasks/Workers.h"
#include "net/matchmaking/GameLiftQosService.h"

namespace net {

using engine::RegionLatency;
using engine::Task;

namespace {

const engine::Logger kLog = engine::Logger::Get("WebLatency");

// The first request also looks the host up and connects to it.
constexpr int kTimeoutsToConnect = 2;

struct Region {
  std::string host;
  RegionLatency latency;
};

// Returns the latency in milliseconds, or nothing when no answer comes in time.
Task<std::optional<int>> Ping(std::string url, int timeoutMs, int connectTimeoutMs) {
  // The timer limits the whole request, the comparison below only the measured latency. With a
  // timeout of 500 ms, the first ping may run for 1500 ms, but a latency of 600 ms still counts as
  // a timeout.
  engine::CancelSource timer;
  timer.CancelAfter(timeoutMs + connectTimeoutMs);
  try {
    const Task<engine::HttpResponse> answering =
        engine::HttpClient().Send(engine::HttpRequest("HEAD", std::move(url)), timer.Token());
    const engine::HttpResponse response = co_await answering;
    if (response.latencyMs <= timeoutMs) co_return engine::TruncToInt32(engine::RoundHalfEven(response.latencyMs));
  } catch (const engine::HttpError&) {
  } catch (const engine::TaskCancelled&) {
    if (!timer.Token().IsCancelled()) throw;  // the process ends
  }
  // Late answers, HTTP errors and the timer's cancellation all get here, and MeasureRegion counts
  // each as a timeout.
  co_return std::nullopt;
}

// Takes the pointer by value, so the coroutine keeps its record alive across the waits.
Task<> MeasureRegion(std::shared_ptr<Region> region, int timeoutMs, int pings) {
  RegionLatency& latency = region->latency;
  for (int i = 0; i < pings; ++i) {
    const int connectTimeoutMs = i == 0 ? kTimeoutsToConnect * timeoutMs : 0;
    const std::optional<int> milliseconds = co_await Ping("http://" + region->host, timeoutMs, connectTimeoutMs);
    if (milliseconds) {
      latency.measurementsMs.push_back(*milliseconds);
    } else {
      ++latency.timeouts;
    }
  }
  latency.latencyMs = GameLiftQosService::CalculateMedian(latency.measurementsMs);
  // One answer is enough for a result: four timeouts out of five pings leave the error unset.
  if (latency.measurementsMs.empty()) latency.error = engine::LatencyError::NoResult;
  kLog.Info("Latency of {Region}: {LatencyMs} ms (Host={Host};Timeouts={Timeouts})", latency.region, latency.latencyMs,
            region->host, latency.timeouts);
}

}  // namespace

Task<engine::LatencyResult> WebLatency::Measure(engine::OrderedMap<std::string, std::string> hostsByRegion,
                                                int timeoutMs, int pingsPerRegion, int regionsAtOnce) {
  std::vector<std::shared_ptr<Region>> regions;
  for (const auto& [name, host] : hostsByRegion) {
    regions.push_back(std::make_shared<Region>());
    regions.back()->host = host;
    regions.back()->latency.region = name;
  }
  const auto measure = [timeoutMs, pingsPerRegion](const std::shared_ptr<Region>& region) {
    return MeasureRegion(region, timeoutMs, pingsPerRegion);
  };
  const Task<> measuring = engine::ForEachParallel(regions, regionsAtOnce, measure);
  co_await measuring;
  engine::LatencyResult result;
  // The results have the order of the map, whichever region finished first.
  for (const auto& region : regions) result.regions.push_back(std::move(region->latency));
  co_return result;
}

}  // namespace net
