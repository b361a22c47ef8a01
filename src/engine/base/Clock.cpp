/*
 * Serves the current time from one replaceable clock, held in an atomic pointer that is null while
 * the system's clock applies. The free functions fetch that pointer through CurrentClock, so
 * SetClock redirects them on all threads.
 */
#include "engine/base/Clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace engine {

namespace {

class SystemClock final : public IClock {
 public:
  // Reads seconds and fraction separately: nanoseconds in 64 bits end in 2262.
  UtcTime UtcNow() const override {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    // A tick is 100 nanoseconds, so 1,500 ns past a second add 15 ticks.
    return UtcTime::FromTicks(UtcTime::kUnixEpochTicks + now.tv_sec * Duration::kTicksPerSecond + now.tv_nsec / 100);
  }

  Duration LocalOffset(UtcTime at) const override {
    const time_t seconds = (at.Ticks() - UtcTime::kUnixEpochTicks) / Duration::kTicksPerSecond;
    tm local{};
    // localtime_r fails when the year doesn't fit into tm; the offset is then zero.
    if (!localtime_r(&seconds, &local)) return Duration();
    return Duration::FromTicks(local.tm_gmtoff * Duration::kTicksPerSecond);
  }

  int64_t Nanoseconds() const override {
    return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
  }
};

std::atomic<const IClock*> current = nullptr;  // null: the system's clock

}  // namespace

const IClock& CurrentClock() {
  // Never destroyed: threads ask for the time until the very end.
  static const SystemClock& systemClock = *new SystemClock();
  const IClock* clock = current.load(std::memory_order_acquire);
  return clock ? *clock : systemClock;
}

const IClock* SetClock(const IClock* clock) {
  return current.exchange(clock);
}

UtcTime UtcNow() {
  return CurrentClock().UtcNow();
}

LocalTime LocalNow() {
  // Clock and time are fetched once, so the offset belongs to the same clock and instant even if
  // SetClock runs meanwhile.
  const IClock& clock = CurrentClock();
  const UtcTime now = clock.UtcNow();
  return LocalTime::From(now, clock.LocalOffset(now));
}

Duration LocalOffset() {
  const IClock& clock = CurrentClock();
  return clock.LocalOffset(clock.UtcNow());
}

}  // namespace engine
