#pragma once

#include <cstdint>
#include <vector>

#include "core/utils/PerformanceCounter.h"
#include "engine/entity/System.h"

namespace battle {

// Measures what rays through the bodies around a player cost, as a plain loop and as a job. For developers, who give it
// to a client's world by hand:
//
//   world.Presentation().Append(world.GetOrCreate<RayCastPerformanceTestSystem>());
//
// Each tenth frame is a sample. After the last one it logs the averages and switches itself off.
class RayCastPerformanceTestSystem final : public engine::System {
 public:
  ENGINE_TYPE(RayCastPerformanceTestSystem)
  static void Place(engine::SystemPlace& p);

  RayCastPerformanceTestSystem();

 private:
  void OnUpdate() override;

  std::vector<core::PerformanceCounter> _performanceCounters;  // of milliseconds, one for each test
  int32_t _tickPassed = 0;                                     // since the last sample
  int32_t _samplesCount = 0;
};

}  // namespace battle
