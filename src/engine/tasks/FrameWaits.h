#pragma once

#include <functional>

#include "engine/tasks/Cancel.h"
#include "engine/tasks/Task.h"

namespace engine {

// Done when at least that long has passed by the monotonic clock; the token ends it with TaskCancelled. Any thread.
Task<> Delay(double milliseconds, CancelToken token = {});

// What a frame-stepped routine awaits: it goes on within a frame, not in the next one's step 1, and never in the frame
// in which the wait began (but for EndOfFrame). For coroutines of the main thread.
struct FrameWait {
  enum class Kind : uint8_t { Frame, EndOfFrame, ScaledTime, RealTime, Test };

  Kind kind = Kind::Frame;
  double time = 0;  // when it is over
  std::function<bool()> test;

  void Begin(detail::TaskCell& coroutine);
};

FrameWait NextFrame();                  // step 6 of the next frame
FrameWait EndOfFrame();                 // after drawing, step 13
FrameWait Seconds(double seconds);      // step 6 of the first frame at or after the time; scaled, stands in a pause
FrameWait RealSeconds(double seconds);  // the same, unscaled
FrameWait Until(std::function<bool()> test);  // step 6 of the first frame in which it answers true

}  // namespace engine
