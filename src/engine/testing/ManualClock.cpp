#include "engine/testing/ManualClock.h"

#include "engine/tasks/TaskHost.h"

namespace engine {

// Goes on from the count of the clock before, so that times measured across the change stay sensible.
ManualClock::ManualClock(UtcTime now, Duration localOffset)
    : _utc(now.Ticks()),
      _nanoseconds(CurrentClock().Nanoseconds()),
      _localOffset(localOffset),
      _previous(SetClock(this)) {}

ManualClock::~ManualClock() {
  SetClock(_previous);
  tasks::CancelDelays();  // delays go by this clock, and the thread that watches them may be reading it
}

void ManualClock::Advance(Duration time) {
  _utc = (UtcNow() + time).Ticks();
  _nanoseconds += time.Ticks() * 100;
  tasks::FireDelays();
}

}  // namespace engine
