#pragma once

#include <cstdint>
#include <functional>

#include "engine/entity/System.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class PerformanceManager;

// Fills the counters of a PerformanceManager once in each update of a client's world, and tells regularly during a raid
// that the statistics are due.
//
// Not created automatically: the battle state adds the system to the world, and destroys it before the state ends.
class CollectPerformanceStatisticSystem final : public engine::System {
 public:
  ENGINE_TYPE(CollectPerformanceStatisticSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Gets the time of the sample: a multiple of the interval, in seconds of the raid.
  using SampleListener = std::function<void(int32_t)>;
  explicit CollectPerformanceStatisticSystem(SampleListener onSample = {}) : _onSample(std::move(onSample)) {}

  // Null: nothing is measured.
  void SetPerformanceManager(PerformanceManager* performanceManager) { _performanceManager = performanceManager; }
  // Takes the raid's last sample.
  void OnBattleResultsReceived();

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void MeasureFrameRate();
  void MeasureConnection();
  void MeasureSimulation();
  void TakeSampleIfDue();

  PerformanceManager* _performanceManager = nullptr;
  const SampleListener _onSample;
  engine::EntityQuery _connections;
  int32_t _samplesCount = 0;
  bool _hasReportedFrameRate = false;
};

}  // namespace battle
