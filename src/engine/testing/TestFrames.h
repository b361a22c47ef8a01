#pragma once

#include "engine/process/FrameHost.h"
#include "engine/testing/ManualClock.h"

namespace engine {

// Frames for tests, without a window and with a ManualClock.
class TestFrames {
 public:
  FrameHost& Host() { return _host; }
  ManualClock& Clock() { return _clock; }

  // Advances the time and runs one frame.
  void Step(double seconds = 1.0 / 60) {
    _clock.Advance(Duration::FromSeconds(seconds));
    _host.Step(seconds);
  }

 private:
  ManualClock _clock;
  FrameHost _host;
};

}  // namespace engine
