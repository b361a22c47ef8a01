/*
 * Estimates two times in ticks from the arrival of snapshots and the measured round trips. Advance
 * moves both towards their targets, and the accessors split them into a tick and a part. Nothing
 * moves until a snapshot and a round trip are known.
 */
#include "engine/replication/ClientClock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/log/Log.h"

namespace engine {
namespace {

const Logger kLog = Logger::Get("ClientClock");

constexpr double kSmoothing = 1 / 8.0;
constexpr double kJump = 8;          // ticks: a larger error is corrected at once
constexpr double kCorrection = 0.1;  // part of the error corrected per step, and the most a step is stretched
constexpr double kRounding = 0.001;  // ticks: a frame that ends with its tick doesn't begin the next one

// Example: from 100 with a step of 1 and the target 103, the error is 2; a tenth is 0.2, limited
// to 0.1, which gives 101.1.
double Move(double time, double target, double step) {
  const double next = time + step;
  const double error = target - next;
  if (std::abs(error) > kJump) return target;
  return next + std::clamp(error * kCorrection, -kCorrection * step, kCorrection * step);
}

}  // namespace

void ClientClock::OnSnapshot(uint32_t tick, double now) {
  // The signed difference survives the overflow of the tick number: from 4294967295 to tick 2 it
  // is 3.
  const auto newer = static_cast<int32_t>(tick - static_cast<uint32_t>(_snapshot));
  _snapshot = _snapshot == 0 ? tick : _snapshot + newer;
  _arrival = now;
}

void ClientClock::OnRoundTrip(double seconds) {
  if (!_measured) {
    _measured = true;
    _roundTrip = seconds;
    return;
  }
  const double error = seconds - _roundTrip;
  _roundTrip += error * kSmoothing;
  _deviation += (std::abs(error) - _deviation) * kSmoothing;
}

void ClientClock::Advance(double now, const TickRate& rate, const ClientTickRate& settings) {
  const double interval = rate.Interval();
  const double step = std::max(0.0, now - _now) / interval;
  // Also kept up to date while waiting, so that the wait doesn't count as one huge step.
  _now = now;
  if (!_measured || _snapshot == 0) return;
  const auto newest = static_cast<double>(_snapshot);
  const double since = (now - _arrival) / interval;

  const double furthest = newest + settings.maxPredictAhead / interval;
  // Example: for tick 600 that has just arrived, 60 ticks per second, a round trip of 0.1 s and a
  // slack of 2, the target is 600 + 6 + 2 = 608.
  const double played = std::min(newest + since + _roundTrip / interval + settings.commandSlack, furthest);
  const double before = std::exchange(_played, std::min(Move(_played, played, step), furthest));
  if (before - _played > kJump)
    kLog.Error("Large serverTick prediction error. Server tick rollback to {0} delta: {1} ~#~", PlayedTick(),
               static_cast<float>(before - _played));

  const double shown = newest + since - 2.0 * rate.TicksPerSnapshot() - _deviation / interval;
  _shown = std::max(0.0, Move(_shown, shown, step));
}

uint32_t ClientClock::PlayedTick() const {
  return static_cast<uint32_t>(static_cast<int64_t>(std::ceil(_played - kRounding)));
}

float ClientClock::PlayedPart() const {
  // Matches PlayedTick: 607.3 is tick 608 with the part 0.3, while 607.0005 is still tick 607,
  // with the part limited to 1.
  const double part = _played - (std::ceil(_played - kRounding) - 1);
  return static_cast<float>(std::min(part, 1.0));
}

}  // namespace engine
