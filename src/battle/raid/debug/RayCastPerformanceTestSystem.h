#pragma once

#include <cstdint>
#include <vector>

#include "core/utils/PerformanceCounter.h"
#include "engine/entity/System.h"

namespace battle {

// Measures the time of ray casts through the bodies around a player, in a plain loop and in a job. Developers add the
// system to a client's world by hand:
//
//   world.Presentation().Append(world.GetOrCreate<RayCastPerformanceTestSystem>());
//
// Measures in every tenth frame. After the last measurement it logs the averages and disables itself.
class RayCastPerformanceTestSystem final : public engine::System {
 public:
  ENGINE_TYPE(RayCastPerformanceTestSystem)
  static void Place(engine::SystemPlace& p);

  RayCastPerformanceTestSystem();

 private:
  void OnUpdate() override;

  std::vector<core::PerformanceCounter> _performanceCounters;  // of milliseconds, one for each test
  int32_t _tickPassed = 0;                                     // ticks since the last measurement
  int32_t _samplesCount = 0;
};

}  // namespace battle
