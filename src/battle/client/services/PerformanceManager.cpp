/*
 * Measures a raid's frame rate and connection, and turns the connection's part into three
 * yes-or-no answers. RegisterConfigVars has to run before the first PerformanceManager is made,
 * because the constructor reads the thresholds through the pointers it fills. The thresholds are
 * copied then, so a changed config var takes effect with the next object. The session counters can
 * be reset between samples; the answers rest on two separate quality counters.
 */
#include "battle/client/services/PerformanceManager.h"

#include <array>

#include "core/config/ConfigVarManager.h"

namespace battle {

namespace {

constexpr std::array<int32_t, 9> kFpsRanges = {5, 10, 15, 20, 25, 30, 40, 50, 60};
constexpr std::array<int32_t, 8> kRttRanges = {50, 100, 150, 200, 250, 300, 400, 500};
constexpr size_t kSamples = 256;
constexpr int32_t kStatisticsResetTime = 60;  // seconds without a new minimum or maximum
constexpr int32_t kQualityResetTime = 10;

core::ConfigVar* _lostConnectionSeconds;
core::ConfigVar* _weakConnectionSeconds;
core::ConfigVar* _highLatencyAverageRtt;

}  // namespace

void PerformanceManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_lostConnectionSeconds, {"network.performance_ui.no_ack_before_lost_connection_seconds", "10",
                                                  "Show lost connection after (s)"});
  vars.RegisterConfigVar(_weakConnectionSeconds, {"network.performance_ui.no_ack_before_weak_connection_seconds", "2",
                                                  "Show weak connection when average response is more than (s)"});
  vars.RegisterConfigVar(_highLatencyAverageRtt, {"network.performance_ui.high_latency_average_rtt", "300",
                                                  "Show high latency when average rtt more than (ms)"});
}

// Two thresholds are configured in seconds and kept in milliseconds, so the default of 2 becomes
// 2000. The rtt limit is in milliseconds already.
PerformanceManager::PerformanceManager()
    : FpsHistogram(kFpsRanges),
      RttHistogram(kRttRanges),
      FpsCounter(kSamples, kStatisticsResetTime, true),
      RttCounter(kSamples, kStatisticsResetTime, true),
      PredictionLoopCounter(kSamples, kStatisticsResetTime, true),
      FixedStepGroupUpdatesCounter(kSamples, kStatisticsResetTime, true),
      RttQualityCounter(kSamples, kQualityResetTime, false),
      LastResponseTimeQualityCounter(kSamples, kQualityResetTime, false),
      _lostConnectionTime(_lostConnectionSeconds->FloatValue() * 1000),
      _weakConnectionTime(_weakConnectionSeconds->FloatValue() * 1000),
      _highLatency(_highLatencyAverageRtt->FloatValue()) {}

void PerformanceManager::ResetSessionStatisticsCounters() {
  FpsHistogram.Reset();
  RttHistogram.Reset();
  DisconnectCounter = ForceReconnectCounter = PredictionLoopErrors = 0;
  // A new session counter has to be added to this list too, or its minimum, maximum and average
  // carry over.
  for (core::PerformanceCounter* counter :
       {&FpsCounter, &RttCounter, &PredictionLoopCounter, &FixedStepGroupUpdatesCounter}) {
    counter->ResetMinMax();
    counter->ResetAverageCounter();
  }
}

// Looks at the newest sample instead of the average, so the answer changes as soon as that sample
// does.
bool PerformanceManager::HasLostConnection() const {
  return LastResponseTimeQualityCounter.CurrentSampleValue() > _lostConnectionTime;
}
// The average keeps one slightly late answer from counting as a weak connection.
bool PerformanceManager::HasWeakConnection() const {
  return LastResponseTimeQualityCounter.AverageValue() > _weakConnectionTime;
}
bool PerformanceManager::HasHighLatency() const {
  return RttQualityCounter.AverageValue() > _highLatency;
}

}  // namespace battle
