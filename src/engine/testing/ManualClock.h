#pragma once

#include <atomic>

#include "engine/base/Clock.h"

namespace engine {

// A clock that only tests move. It is the program's clock as long as it lives.
class ManualClock final : public IClock {
 public:
  explicit ManualClock(UtcTime now = UtcTime::FromDate(2026, 12, 22, 12), Duration localOffset = {});
  ManualClock(const ManualClock&) = delete;
  ManualClock& operator=(const ManualClock&) = delete;
  ~ManualClock() override;

  // Lets time pass: completes the delays that are due; who awaits them goes on in the next frame.
  void Advance(Duration time);
  // Changes the date alone, as a player may in the settings of the device.
  void SetUtcNow(UtcTime now) { _utc = now.Ticks(); }

  UtcTime UtcNow() const override { return UtcTime::FromTicks(_utc); }
  Duration LocalOffset(UtcTime) const override { return _localOffset; }
  int64_t Nanoseconds() const override { return _nanoseconds; }

 private:
  std::atomic<int64_t> _utc;  // ticks
  std::atomic<int64_t> _nanoseconds;
  const Duration _localOffset;
  const IClock* const _previous;
};

}  // namespace engine
