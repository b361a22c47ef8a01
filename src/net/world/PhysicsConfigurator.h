#pragma once

#include <cstdint>

#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// Singleton: how many ticks of the past a battle keeps.
struct PhysicsSettings {
  int32_t ClientWorldHistorySize = 0;
  int32_t ServerWorldHistorySize = 0;
};

// Gives worlds the settings of their physics, when they are new.
class PhysicsConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit PhysicsConfigurator(engine::World& world);

  // As configured, until they are set.
  int32_t FixedSimulationTickRate;  // steps a second
  bool MultiThreaded;
  engine::Vec3 Gravity;
  int32_t SolverIterationCount;
  bool SynchronizeCollisionWorld;  // questions see the bodies where the step has left them
  bool UseCompatibleRateManager;   // PhysicsRateManager
  int32_t RateManagerMaxUpdatesPerFrame;

  void ApplyConfiguration() const;

  // For battles: has the world keep its past.
  static void KeepHistory(engine::World& world);

 private:
  engine::World& _world;
};

// Makes the fixed steps that are due at the time of the update, a few at most. What is left of the time is dropped: the
// steps end when the world's ticks do.
class PhysicsRateManager final : public engine::IRateManager {
 public:
  PhysicsRateManager(float timestep, int32_t maxUpdatesPerFrame);

  float Timestep() const { return _fixedTimestep; }  // seconds
  void SetTimestep(float seconds);                   // 0.0001 to 10
  double LastElapsedTime() const { return _lastElapsedTime; }
  int32_t LastGroupCheckUpdatesCount() const { return _lastGroupCheckUpdatesCount; }  // steps of the last update

  bool ShouldUpdate(engine::SystemGroup& group) override;

 private:
  const int32_t _maxUpdatesPerFrame;
  float _fixedTimestep = 0;
  int32_t _remainingUpdates = 0;
  double _lastElapsedTime = 0;
  int32_t _lastGroupCheckUpdatesCount = 0;
};

}  // namespace net
