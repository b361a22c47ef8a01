#pragma once

#include <cstdint>

#include "core/random/HistogramCounter.h"
#include "core/utils/PerformanceCounter.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// How well a raid runs on this device, and how good its connection to the battle server is. Made anew for each raid;
// CollectPerformanceStatisticSystem fills the counters. Times are in milliseconds.
class PerformanceManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  PerformanceManager();

  // Begins a new sample of the raid's statistics. The counters of the connection's quality go on.
  void ResetSessionStatisticsCounters();

  // Whether the server is silent now, has answered slowly on average, or is far away.
  bool HasLostConnection() const;
  bool HasWeakConnection() const;
  bool HasHighLatency() const;

  core::HistogramCounter FpsHistogram;
  core::HistogramCounter RttHistogram;
  core::PerformanceCounter FpsCounter;
  core::PerformanceCounter RttCounter;
  core::PerformanceCounter PredictionLoopCounter;         // predicted ticks in each update
  core::PerformanceCounter FixedStepGroupUpdatesCounter;  // physics steps in each update
  core::PerformanceCounter RttQualityCounter;
  core::PerformanceCounter LastResponseTimeQualityCounter;  // since the server's last packet
  uint32_t DisconnectCounter = 0;
  uint32_t ForceReconnectCounter = 0;
  uint32_t PredictionLoopErrors = 0;

 private:
  const float _lostConnectionTime;
  const float _weakConnectionTime;
  const float _highLatency;
};

}  // namespace battle
