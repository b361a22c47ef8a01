/*
 * Measures a client's frame rate, connection and simulation, and signals when a statistics sample
 * is due. An update first feeds the counters of the performance manager, if one is set, and then
 * compares the raid's elapsed time with the number of samples taken. That number is shared with
 * the handler of the battle results, which takes a sample without looking at the timer. The config
 * variables must be registered before an update reads them, since their pointers start as null.
 */
#include "battle/rules/services/CollectPerformanceStatisticSystem.h"

#include <algorithm>

#include "battle/client/services/PerformanceManager.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Numeric.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/replication/Net.h"
#include "engine/replication/NetStats.h"
#include "engine/replication/Prediction.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PhysicsConfigurator.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("CollectPerformanceStatisticSystem");

constexpr float kMaxFps = 1000;

core::ConfigVar* _sampleTime;
core::ConfigVar* _rttAwaitTime;
core::ConfigVar* _rttMaxValue;

}  // namespace

void CollectPerformanceStatisticSystem::Describe(engine::TypeBuilder<CollectPerformanceStatisticSystem>& t) {
  t.Base<engine::System>();
}
void CollectPerformanceStatisticSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").ByHand();
}

void CollectPerformanceStatisticSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_sampleTime, {"analytics.session_statistics_sample_time", "30",
                                       "Time in seconds when we should sample session statistics"});
  vars.RegisterConfigVar(_rttAwaitTime,
                         {"analytics.rtt_await_time_ms", "500", "Number of milliseconds to wait to receive rtt"});
  vars.RegisterConfigVar(_rttMaxValue, {"analytics.rtt_max_value", "5000", "Max value of rtt for analytics"});
}

void CollectPerformanceStatisticSystem::OnCreate() {
  _connections = NewQuery().All<engine::NetStats>();
}

void CollectPerformanceStatisticSystem::OnUpdate() {
  if (_performanceManager) {
    MeasureFrameRate();
    MeasureConnection();
    MeasureSimulation();
  }
  // Runs without a performance manager too, so the listener hears of due samples even when nothing
  // is measured.
  TakeSampleIfDue();
}

void CollectPerformanceStatisticSystem::MeasureFrameRate() {
  float deltaTime = engine::FrameClock::Get().UnscaledDelta();
  // A delta of zero or less counts as 1 ms, which keeps the division below from failing or giving
  // a negative rate.
  if (deltaTime <= 0) deltaTime = 0.001f;
  const float fps = 1 / deltaTime;
  // A frame of 4 ms gives 250 fps and is recorded; one of 0.5 ms gives 2000 fps, which is left out
  // and logged only the first time.
  if (fps < kMaxFps) {
    _performanceManager->FpsCounter.RecordValue(fps, deltaTime);
    _performanceManager->FpsHistogram.RecordValue(fps);
  } else if (!std::exchange(_hasReportedFrameRate, true)) {
    kLog.Error("Unrealistically high fps (fps={Fps};deltaTime={DeltaTime})", fps, deltaTime);
  }
}

// Records the connection's own round trip time while packets arrive, else the time since the last packet.
void CollectPerformanceStatisticSystem::MeasureConnection() {
  const auto* stats = GetWorld().Get<engine::NetStats>(_connections.First());
  if (!stats) return;
  const float deltaTime = GetWorld().Time().delta;
  // Unsigned subtraction stays right when the clock wraps around: now = 5 and lastPacket =
  // 4294967291 give 10.
  const uint32_t silence = stats->now - stats->lastPacket;
  const bool isAnswering = silence <= static_cast<uint32_t>(_rttAwaitTime->IntValue());
  // With the default wait of 500, a silence of 200 records the rounded round trip, while a silence
  // of 800 is itself recorded as 800.
  const float rtt = isAnswering ? engine::RoundHalfEven(stats->roundTrip) : static_cast<float>(silence);
  _performanceManager->LastResponseTimeQualityCounter.RecordValue(static_cast<float>(silence), deltaTime);
  // Only this counter gets the capped value; the quality counter and the histogram below take the
  // full one.
  _performanceManager->RttCounter.RecordValue(std::min(rtt, _rttMaxValue->FloatValue()), deltaTime);
  _performanceManager->RttQualityCounter.RecordValue(rtt, deltaTime);
  _performanceManager->RttHistogram.RecordValue(rtt);
}

void CollectPerformanceStatisticSystem::MeasureSimulation() {
  const float deltaTime = GetWorld().Time().delta;
  engine::Net& replication = GetWorld().Net();
  _performanceManager->PredictionLoopCounter.RecordValue(static_cast<float>(replication.PlayedTicks().size()),
                                                         deltaTime);
  _performanceManager->PredictionLoopErrors += replication.TakePredictionErrors();
  const auto* steps = GetWorld().Find<engine::FixedStepGroup>();
  const auto* rateManager = steps ? dynamic_cast<const net::PhysicsRateManager*>(steps->RateManager()) : nullptr;
  // Without a fixed step group, or with another kind of rate manager, a zero is recorded rather
  // than nothing.
  const int32_t updates = rateManager ? rateManager->LastGroupCheckUpdatesCount() : 0;
  _performanceManager->FixedStepGroupUpdatesCounter.RecordValue(static_cast<float>(updates), deltaTime);
}

// --- Samples

void CollectPerformanceStatisticSystem::TakeSampleIfDue() {
  const auto* timer = GetWorld().Single<BattleSessionTimer>();
  if (!timer || !_onSample) return;
  const int32_t interval = _sampleTime->IntValue();
  const float elapsed = timer->Duration - timer->TimeLeft;
  // With an interval of 30, the first sample comes once more than 30 seconds have passed, and
  // reports 30. An update takes at most one sample, so a jump to 95 seconds reports 30, 60 and 90
  // in three updates.
  if (elapsed - static_cast<float>(interval * _samplesCount) > static_cast<float>(interval))
    _onSample(++_samplesCount * interval);
}

void CollectPerformanceStatisticSystem::OnBattleResultsReceived() {
  // The last sample also gets a full multiple: after two samples of 30 seconds, a raid that ends
  // at 70 seconds reports 90. The count advances even without a listener.
  ++_samplesCount;
  if (_onSample) _onSample(_samplesCount * _sampleTime->IntValue());
}

}  // namespace battle
