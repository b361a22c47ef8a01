/*
 * Turns the physics config variables into the settings of a world and decides how many fixed steps
 * each update runs. The order of calls matters: RegisterConfigVars first, then the constructor,
 * which copies variables into fields, then ApplyConfiguration, which writes the fields to the
 * world and installs a rate manager. KeepHistory comes last, because it reads the PhysicsSettings
 * singleton that ApplyConfiguration stores.
 */
#include "net/world/PhysicsConfigurator.h"

#include <algorithm>
#include <cmath>

#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/physics/RateManager.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("PhysicsConfigurator");

// These pointers are null until RegisterConfigVars has run. The constructor and ApplyConfiguration
// dereference them, so registration has to come first.
core::ConfigVar* _fixedSimulationTickRate;
core::ConfigVar* _multiThreaded;
core::ConfigVar* _gravity;
core::ConfigVar* _solverIterationCount;
core::ConfigVar* _syncCollisionWorld;
core::ConfigVar* _useCompatibleRateManager;
core::ConfigVar* _maxUpdatesPerFrame;
core::ConfigVar* _historyClientSize;
core::ConfigVar* _historyServerSize;

}  // namespace

void PhysicsConfigurator::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_fixedSimulationTickRate, {"physics.fixed_simulation_tick_rate", "60",
                                                    "Specifies how many tick should be simulated per second"});
  vars.RegisterConfigVar(_multiThreaded, {"physics.multi_threaded", "false",
                                          "Set to true if you want to run physics over several threads."});
  vars.RegisterConfigVar(_gravity, {"physics.gravity", "-9.81", "Default value for physics gravity"});
  vars.RegisterConfigVar(_solverIterationCount,
                         {"physics.solver_iteration_count", "4",
                          "Specifies the number of solver iterations the physics engine will perform. Higher values "
                          "mean more stability, but also worse performance."});
  vars.RegisterConfigVar(_syncCollisionWorld, {"physics.sync_collision_world", "false",
                                               "Specifies whether to update the collision world after the step for "
                                               "more precise queries."});
  vars.RegisterConfigVar(_useCompatibleRateManager, {"physics.use_compatible_rate_manager", "true",
                                                     "Makes physics steps at the times of the network's ticks"});
  vars.RegisterConfigVar(_maxUpdatesPerFrame, {"physics.rate_manager.max_updates_per_frame", "3",
                                               "How many updated per frame physics can perform."});
  vars.RegisterConfigVar(_historyClientSize,
                         {"physics.history_client_size", "16", "Size of buffer for client physics world history"});
  vars.RegisterConfigVar(_historyServerSize,
                         {"physics.history_server_size", "16", "Size of buffer for server physics world history"});
}

// Takes a snapshot: a variable that changes later does not reach these fields. The configurator
// keeps a reference to the world, which must outlive it.
PhysicsConfigurator::PhysicsConfigurator(engine::World& world)
    : FixedSimulationTickRate(_fixedSimulationTickRate->IntValue()),
      MultiThreaded(_multiThreaded->BoolValue()),
      Gravity{0, _gravity->FloatValue(), 0},
      SolverIterationCount(_solverIterationCount->IntValue()),
      SynchronizeCollisionWorld(_syncCollisionWorld->BoolValue()),
      UseCompatibleRateManager(_useCompatibleRateManager->BoolValue()),
      RateManagerMaxUpdatesPerFrame(_maxUpdatesPerFrame->IntValue()),
      _world(world) {}

void PhysicsConfigurator::ApplyConfiguration() const {
  _world.SetSingle(engine::PhysicsStepSettings{.gravity = Gravity,
                                               .solverIterations = SolverIterationCount,
                                               .refreshAfterStep = SynchronizeCollisionWorld,
                                               .multiThreaded = MultiThreaded});
  // The lower bound of 1 rules out a division by zero and a negative step: a rate of 60 gives
  // about 0.0167 s, a rate of 0 or -5 gives 1 s.
  const float timestep = 1 / static_cast<float>(std::max(FixedSimulationTickRate, 1));
  auto& group = _world.GetOrCreate<engine::FixedStepGroup>();
  if (UseCompatibleRateManager) {
    // Only this manager gets the limit on updates; RateManagerMaxUpdatesPerFrame has no effect in
    // the other branch.
    group.SetRateManager(std::make_unique<PhysicsRateManager>(timestep, RateManagerMaxUpdatesPerFrame));
  } else {
    group.SetRateManager(std::make_unique<engine::FixedRateManager>(timestep));
  }
  // The history sizes have no field in the configurator. They are read from the variables at this
  // moment, not at construction.
  _world.SetSingle(PhysicsSettings{_historyClientSize->IntValue(), _historyServerSize->IntValue()});
}

// Without the singleton it logs an error and leaves the world's LagCompensation as it was.
void PhysicsConfigurator::KeepHistory(engine::World& world) {
  const auto* settings = world.Single<PhysicsSettings>();
  if (!settings) return kLog.Error("Can't find physics settings singleton");
  // Only the world's own side gets a history: with both sizes at 16, a server world stores 16 and
  // 0, a client world 0 and 16.
  world.SetSingle(engine::LagCompensation{.server = world.IsServer() ? settings->ServerWorldHistorySize : 0,
                                          .client = world.IsServer() ? 0 : settings->ClientWorldHistorySize});
}

// The limit is at least 1, since a limit of 0 would never let a step run and a negative one would
// give std::clamp in ShouldUpdate a reversed range.
PhysicsRateManager::PhysicsRateManager(float timestep, int32_t maxUpdatesPerFrame)
    : _maxUpdatesPerFrame(std::max(maxUpdatesPerFrame, 1)) {
  SetTimestep(timestep);
}

// Keeps the step positive, which ShouldUpdate needs to divide by it. NaN is handled apart because
// std::clamp would pass it through; it becomes the longest step, 10 s.
void PhysicsRateManager::SetTimestep(float seconds) {
  constexpr float kMinFixedDeltaTime = 0.0001f;
  constexpr float kMaxFixedDeltaTime = 10;
  _fixedTimestep =
      std::isnan(seconds) ? kMaxFixedDeltaTime : std::clamp(seconds, kMinFixedDeltaTime, kMaxFixedDeltaTime);
}

// Meant to be called again after each true until it returns false. Each true leaves a pushed time
// on the world, which the next call pops.
bool PhysicsRateManager::ShouldUpdate(engine::SystemGroup& group) {
  constexpr double kSlack = 0.001;  // a step that is almost due
  engine::World& world = group.GetWorld();
  if (_remainingUpdates > 0) {
    // Removes the time of the step that has just run, so that world.Time() below is again the time
    // of the whole update.
    world.PopTime();
    if (--_remainingUpdates == 0) return false;
  } else {
    const double now = world.Time().elapsed;
    // With a step of 1/60 s and 0.05 s since the last run, 0.051 * 60 = 3.06 gives 3 steps. After
    // 0.016 s the slack lifts 0.96 to 1.02, so one step runs.
    const double due = std::trunc((now - _lastElapsedTime + kSlack) / _fixedTimestep);
    // Moves to now, not by whole steps, so the remainder is dropped. When nothing is due it stays,
    // and short frames add up until a step is due.
    if (due >= 1) _lastElapsedTime = now;
    // The clamp comes before the cast, so a huge gap can't overflow int32_t. A gap of 0.1 s at
    // 1/60 s makes 6 steps due; with a limit of 3, the other 3 are lost.
    _remainingUpdates = _lastGroupCheckUpdatesCount =
        static_cast<int32_t>(std::clamp(due, 0.0, static_cast<double>(_maxUpdatesPerFrame)));
    if (_remainingUpdates == 0) return false;
  }
  // Spaces the steps so that the last one ends at the time of the update: 3 steps of 1/60 s at 1.0
  // s end at about 0.967, 0.983 and 1.0.
  const double left = static_cast<double>(_fixedTimestep) * (_remainingUpdates - 1);
  world.PushTime({world.Time().elapsed - left, _fixedTimestep});
  return true;
}

}  // namespace net
