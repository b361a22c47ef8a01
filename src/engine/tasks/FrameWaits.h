#pragma once

#include <functional>

#include "engine/tasks/Cancel.h"
#include "engine/tasks/Task.h"

namespace engine {

// Ends after at least that time by the monotonic clock; the token ends it with TaskCancelled. Usable on any thread.
Task<> Delay(double milliseconds, CancelToken token = {});

// A wait for a later frame, for coroutines on the main thread: the coroutine continues in the step below, not in step
// 1. Only EndOfFrame may end in the frame in which the wait has begun.
struct FrameWait {
  enum class Kind : uint8_t { Frame, EndOfFrame, ScaledTime, RealTime, Test };

  Kind kind = Kind::Frame;
  double time = 0;  // the time at which the wait ends
  std::function<bool()> test;

  void Begin(detail::TaskCell& coroutine);
};

FrameWait NextFrame();                  // ends in step 6 of the next frame
FrameWait EndOfFrame();                 // ends after drawing, in step 13
FrameWait Seconds(double seconds);      // ends in step 6 of the first frame at or after that time; scaled, can pause
FrameWait RealSeconds(double seconds);  // the same without scaling
FrameWait Until(std::function<bool()> test);  // ends in step 6 of the first frame in which `test` returns true

}  // namespace engine
