/*
 * Times the frames of a battle server and logs averages and maxima at a regular interval. Tick
 * notes when the frame's work starts and, when the interval is over, reports and resets the
 * counters; LateTick then records the time since that start, along with the figures of the bots,
 * the influence map and the measured systems. The counters live in one list, which the report
 * walks, while the other members refer to its elements.
 */
#include "battle/rules/services/ServerPerformanceManager.h"

#include <algorithm>

#include "battle/rules/bots/IAIAgentsManager.h"
#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Clock.h"
#include "engine/entity/System.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "net/world/SystemGroups.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerPerformanceManager");

constexpr float kSlowFrame = 2;  // seconds
constexpr int kSlowFramesInARow = 10;
constexpr float kSilence = 30;
constexpr int32_t kTimeToResetMinMax = 30;

core::ConfigVar* _samples;
core::ConfigVar* _timeout;

// Divides as a double, since a float can't hold large nanosecond counts exactly; 2500000 gives
// 2.5.
float ToMilliseconds(int64_t nanoseconds) {
  return static_cast<float>(static_cast<double>(nanoseconds) / 1e6);
}

}  // namespace

void ServerPerformanceManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_samples,
                         {"server.performance_counter_samples", "30", "Set amount of samples for performance counter"});
  vars.RegisterConfigVar(_timeout, {"server.performance_report_timeout", "30.0",
                                    "Set timeout of performance statistics reporting in seconds"});
}

// The config variables must be registered before this runs, because the initializers already read
// both the timeout and the sample count.
ServerPerformanceManager::ServerPerformanceManager(IAIAgentsManager& aiAgentsManager,
                                                   IInfluenceMapManager& influenceMapManager, engine::World& world)
    : _aiAgentsManager(aiAgentsManager),
      _influenceMapManager(influenceMapManager),
      _world(world),
      _reportTimeout(_timeout->FloatValue()),
      _summary(AddCounter("Summary", 0)),
      _simulation(AddCounter("Simulation", 0)),
      _aiAgentUpdate(AddCounter("AiAgentUpdate", 0)),
      _influenceMap(AddCounter("InfluenceMap", 0)) {
  world.EachSystem([this](engine::System& system) {
    if (!system.GetType().HasMark(net::kPerformanceMeter)) return;
    system.SetMeasured(true);
    _systems.push_back({system, AddCounter(std::string(system.GetType().Name()), kTimeToResetMinMax)});
  });
}

core::PerformanceCounter& ServerPerformanceManager::AddCounter(std::string name, int32_t timeToResetMinMax) {
  // At least one sample is kept, even if the variable is set to zero or less.
  const auto samples = static_cast<size_t>(std::max(_samples->IntValue(), 1));
  return _metrics.emplace_back(Metric{std::move(name), {samples, timeToResetMinMax, true}}).Counter;
}

void ServerPerformanceManager::Tick() {
  const engine::FrameClock& clock = engine::FrameClock::Get();
  WarnOfSlowFrame(clock.Delta());
  _frameStart = engine::CurrentClock().Nanoseconds();
  const double now = clock.SinceStart();
  // The first interval starts at the first frame rather than at the start of the process.
  if (_lastReportTime == 0) _lastReportTime = now;
  if (now - _lastReportTime < _reportTimeout) return;
  // Advances by the interval and not to the current time, so late frames don't shift the schedule:
  // with a start at 5 and a timeout of 30, a report at 35.2 is still followed by one due at 65.
  _lastReportTime += _reportTimeout;
  Report();
}

void ServerPerformanceManager::WarnOfSlowFrame(float deltaTime) {
  if (deltaTime < kSlowFrame) return;
  if (_silence > 0) {
    // Only slow frames use up the silence. At 2.5 seconds each, twelve of them pass unlogged
    // before the next is logged.
    _silence -= deltaTime;
    return;
  }
  kLog.Warn("Server tortoise DeltaTime detected: (DeltaTime={DeltaTime:0.000})", deltaTime);
  kLog.Error("Server tortoise DeltaTime detected");
  // Ten slow frames are logged and counted; the eleventh is logged too, then starts the silence
  // and sets the count back to zero.
  if (++_slowFrames <= kSlowFramesInARow) return;
  _silence = kSilence;
  _slowFrames = 0;
}

void ServerPerformanceManager::LateTick() {
  const float deltaTime = engine::FrameClock::Get().Delta();
  // Before the first Tick there is no start time, and the difference would be the clock's whole
  // reading.
  if (_frameStart != 0)
    _simulation.RecordValue(ToMilliseconds(engine::CurrentClock().Nanoseconds() - _frameStart), deltaTime);
  _summary.RecordValue(deltaTime * 1000, deltaTime);
  _aiAgentsManager.RecordPerformanceValues(_aiAgentUpdate, deltaTime);
  _influenceMapManager.RecordPerformanceValues(_influenceMap, deltaTime);
  for (const auto& [system, counter] : _systems) {
    counter.RecordValue(ToMilliseconds(system.LastEnd() - system.LastStart()), deltaTime);
    system.ResetMeasure();  // a system that doesn't run takes no time
  }
}

void ServerPerformanceManager::Report() {
  const BattleSession* session = BattleSessionAccessPoint::Find(_world);
  // Without a session this is false, so the metrics are still logged.
  const bool isDeserted = session && !session->HasHumanPlayers(BattleSession::Statuses::Normal);
  for (auto& [name, counter] : _metrics) {
    if (!isDeserted)
      kLog.Info("Server performance {MetricName} ms (Average={Average:0.000};Max={Max:0.000})", name,
                counter.AverageValue(), counter.MaxValue());
    // Reset even when nothing was logged, so that the next report covers its own interval only.
    counter.ResetAverageCounter();
    counter.ResetMinMax();
  }
}

}  // namespace battle
