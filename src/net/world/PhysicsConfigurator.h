#pragma once

#include <cstdint>

#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// Singleton: the number of past ticks whose physics a battle stores.
struct PhysicsSettings {
  int32_t ClientWorldHistorySize = 0;
  int32_t ServerWorldHistorySize = 0;
};

// Applies the physics settings to new worlds.
class PhysicsConfigurator {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit PhysicsConfigurator(engine::World& world);

  // The values of the config variables, until they are set here.
  int32_t FixedSimulationTickRate;  // steps per second
  bool MultiThreaded;
  engine::Vec3 Gravity;
  int32_t SolverIterationCount;
  bool SynchronizeCollisionWorld;  // queries see the bodies after the step
  bool UseCompatibleRateManager;   // uses PhysicsRateManager
  int32_t RateManagerMaxUpdatesPerFrame;

  void ApplyConfiguration() const;

  // For battles: makes the world store its past ticks.
  static void KeepHistory(engine::World& world);

 private:
  engine::World& _world;
};

// Runs the fixed steps that are due at the time of the update, up to a maximum. Drops the remaining time: the steps end
// together with the world's ticks.
class PhysicsRateManager final : public engine::IRateManager {
 public:
  PhysicsRateManager(float timestep, int32_t maxUpdatesPerFrame);

  float Timestep() const { return _fixedTimestep; }  // seconds
  void SetTimestep(float seconds);                   // 0.0001 to 10
  double LastElapsedTime() const { return _lastElapsedTime; }
  int32_t LastGroupCheckUpdatesCount() const { return _lastGroupCheckUpdatesCount; }  // steps in the last update

  bool ShouldUpdate(engine::SystemGroup& group) override;

 private:
  const int32_t _maxUpdatesPerFrame;
  float _fixedTimestep = 0;
  int32_t _remainingUpdates = 0;
  double _lastElapsedTime = 0;
  int32_t _lastGroupCheckUpdatesCount = 0;
};

}  // namespace net
