/*
 * Sums scaled and real time separately, one frame at a time.
 */
#include "engine/process/FrameClock.h"

#include "engine/base/Error.h"

namespace engine {

FrameClock& FrameClock::Get() {
  static FrameClock clock;
  return clock;
}

void FrameClock::SetTimeScale(float scale) {
  // Negated so that NaN, which fails every comparison, is refused too.
  if (!(scale >= 0)) throw OutOfRange("scale");
  _timeScale = scale;
}

void FrameClock::Advance(double seconds) {
  ++_frameNumber;
  _unscaledDelta = seconds;
  _delta = seconds * _timeScale;
  _sinceStart += seconds;
  _time += _delta;
}

}  // namespace engine
