#pragma once

#include <cstdint>

#include "engine/base/Time.h"

namespace engine {

// Where the whole program reads the time. Tests put a clock of their own in place of the system's.
class IClock {
 public:
  virtual ~IClock() = default;

  virtual UtcTime UtcNow() const = 0;
  // Local minus UTC at that moment, daylight saving included.
  virtual Duration LocalOffset(UtcTime at) const = 0;
  // Counts up from an arbitrary start and never jumps, whatever happens to the date.
  virtual int64_t Nanoseconds() const = 0;
};

// The clock in force. Any thread.
const IClock& CurrentClock();
// Null puts the system's clock back. The given one must outlive its time in force. Returns the one before.
const IClock* SetClock(const IClock* clock);

UtcTime UtcNow();
LocalTime LocalNow();
Duration LocalOffset();

// Measures real time from its construction or last restart.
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
