#pragma once

#include <atomic>

#include "engine/base/Clock.h"

namespace engine {

// A clock that only tests advance. It is the program's clock as long as it exists.
class ManualClock final : public IClock {
 public:
  explicit ManualClock(UtcTime now = UtcTime::FromDate(2026, 12, 22, 12), Duration localOffset = {});
  ManualClock(const ManualClock&) = delete;
  ManualClock& operator=(const ManualClock&) = delete;
  ~ManualClock() override;

  // Advances the time and completes the delays that are due; coroutines that await them continue in the next frame.
  void Advance(Duration time);
  // Changes only the date, like a player in the settings of the device.
  void SetUtcNow(UtcTime now) { _utc = now.Ticks(); }

  UtcTime UtcNow() const override { return UtcTime::FromTicks(_utc); }
  Duration LocalOffset(UtcTime) const override { return _localOffset; }
  int64_t Nanoseconds() const override { return _nanoseconds; }

 private:
  std::atomic<int64_t> _utc;  // in units of 100 ns
  std::atomic<int64_t> _nanoseconds;
  const Duration _localOffset;
  const IClock* const _previous;
};

}  // namespace engine
