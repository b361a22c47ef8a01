#pragma once

#include <cstdint>

#include "engine/base/Time.h"

namespace engine {

// The clock for the whole program. Tests replace the system's clock by their own.
class IClock {
 public:
  virtual ~IClock() = default;

  virtual UtcTime UtcNow() const = 0;
  // Local time minus UTC at that time, including daylight saving.
  virtual Duration LocalOffset(UtcTime at) const = 0;
  // Counts up from an arbitrary start. Never jumps, even when the date is changed.
  virtual int64_t Nanoseconds() const = 0;
};

// The current clock. Usable on any thread.
const IClock& CurrentClock();
// Null restores the system's clock. The given clock has to live until it is replaced. Returns the previous clock.
const IClock* SetClock(const IClock* clock);

UtcTime UtcNow();
LocalTime LocalNow();
Duration LocalOffset();

// Measures real time since its construction or last restart.
class Stopwatch {
 public:
  Stopwatch() { Restart(); }

  void Restart() { _start = CurrentClock().Nanoseconds(); }

  int64_t Nanoseconds() const { return CurrentClock().Nanoseconds() - _start; }
  int64_t WholeMilliseconds() const { return Nanoseconds() / 1'000'000; }
  double Milliseconds() const { return static_cast<double>(Nanoseconds()) / 1e6; }
  double Seconds() const { return static_cast<double>(Nanoseconds()) / 1e9; }

 private:
  int64_t _start;
};

}  // namespace engine
