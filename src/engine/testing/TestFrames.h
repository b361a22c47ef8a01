#pragma once

#include "engine/process/FrameHost.h"
#include "engine/testing/ManualClock.h"

namespace engine {

// Frames without a window and with the clock in hand.
class TestFrames {
 public:
  FrameHost& Host() { return _host; }
  ManualClock& Clock() { return _clock; }

  // Lets the time pass and runs one frame.
  void Step(double seconds = 1.0 / 60) {
    _clock.Advance(Duration::FromSeconds(seconds));
    _host.Step(seconds);
  }

 private:
  ManualClock _clock;
  FrameHost _host;
};

}  // namespace engine
