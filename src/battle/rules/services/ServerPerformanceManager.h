#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <vector>

#include "core/utils/PerformanceCounter.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class System;
class World;
}  // namespace engine

namespace battle {

class IAIAgentsManager;
class IInfluenceMapManager;

// Writes to the log of a battle server, from time to time while somebody plays, how long its frames take, and each
// system that is marked net::kPerformanceMeter and exists when the manager is made.
class ServerPerformanceManager final : public engine::ITickable, public engine::ILateTickable {
 public:
  ServerPerformanceManager(IAIAgentsManager& aiAgentsManager, IInfluenceMapManager& influenceMapManager,
                           engine::World& world);

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void Tick() override;
  void LateTick() override;

 private:
  struct Metric {
    std::string Name;
    core::PerformanceCounter Counter;
  };
  struct SystemPerformanceCounter {
    engine::System& System;
    core::PerformanceCounter& Counter;
  };

  core::PerformanceCounter& AddCounter(std::string name, int32_t timeToResetMinMax);
  void WarnOfSlowFrame(float deltaTime);
  void Report();

  IAIAgentsManager& _aiAgentsManager;
  IInfluenceMapManager& _influenceMapManager;
  engine::World& _world;
  const float _reportTimeout;  // seconds
  std::list<Metric> _metrics;  // in the order of the report; a list, since pointers into it are kept
  core::PerformanceCounter& _summary;
  core::PerformanceCounter& _simulation;
  core::PerformanceCounter& _aiAgentUpdate;
  core::PerformanceCounter& _influenceMap;
  std::vector<SystemPerformanceCounter> _systems;
  double _lastReportTime = 0;  // seconds since the start; 0 before the first frame
  int64_t _frameStart = 0;     // nanoseconds of the clock
  float _silence = 0;          // seconds in which further slow frames aren't reported
  int _slowFrames = 0;
};

}  // namespace battle
