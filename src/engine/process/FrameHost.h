#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/process/FrameClock.h"

namespace engine {

// The steps of a frame to which callbacks can be attached, in their order. The numbers of the frame's phases (1 to 13)
// are in brackets. Before the first step, the clocks are read and the main thread's queue is processed [1].
enum class FrameStep : uint8_t {
  SystemEvents,    // [2]
  InputDevices,    // [2]
  PointerEvents,   // [2] to the user interface
  InputActions,    // [2]
  Start,           // [3] first calls of new scene components
  Fixed,           // [3] 0 to 8 times a frame, each for FrameHost::kFixedStep seconds
  Host,            // [4] the game loops
  Components,      // [5] frame steps of scene components
  Tick,            // [6] entry points of scopes, in the order of the scopes' creation
  Tweens,          // [6] afterwards, routines that wait for the next frame continue
  Worlds,          // [7] entity worlds in the order of creation, each one once
  Animation,       // [8] animators, clip events, inverse kinematics
  Cameras,         // [9]
  LateComponents,  // [10]
  LateTick,        // [10] entry points of scopes
  LateHost,        // [10]
  Destruction,     // [11] deferred destruction
  Layout,          // [12]
  Culling,         // [12] reports of culling groups
  Drawing,         // [13] afterwards, routines that wait for the end of the frame continue
};

// Runs the frames of the process on the main thread. Each part of the program attaches callbacks to a step; within a
// step, they run in the order of attaching. An exception only ends the callback that threw it: it is logged as an error
// with the callback's name, and the next callback runs.
class FrameHost {
 public:
  static constexpr double kFixedStep = 0.02;
  static constexpr int kMostFixedSteps = 8;  // a long frame drops further steps

  // The newest host; null when there is none, as in tests without frames.
  static FrameHost* Current();

  // The thread that makes the host becomes the main thread. Also restarts the frame clock.
  FrameHost();
  FrameHost(const FrameHost&) = delete;
  FrameHost& operator=(const FrameHost&) = delete;
  ~FrameHost();

  // Calls f in that step of every frame until the subscription ends. A callback that is attached before its step
  // already runs in the current frame; one attached during the step runs from the next frame on.
  [[nodiscard]] Subscription Attach(FrameStep step, std::string name, std::function<void()> f);

  // Frames per second; -1 means the display's rate. After a late frame, the next ones aren't faster.
  void SetTargetRate(int framesPerSecond) { _targetRate = framesPerSecond; }
  int TargetRate() const { return _targetRate; }
  // Set by the backend that shows the frames: the display's rate, or 0 when showing a frame waits for the display.
  void SetDisplayRate(double framesPerSecond) { _displayRate = framesPerSecond; }

  // Runs frames in real time until `stop`, which is called after each frame, returns true.
  void Run(const std::function<bool()>& stop);
  // For tests: runs one frame at once, as if `seconds` had passed since the previous one.
  void Step(double seconds);

 private:
  struct Callback;
  using List = std::vector<std::shared_ptr<Callback>>;

  void RunStep(FrameStep step);
  void RunFixedSteps(double seconds);

  std::vector<List> _steps;  // by FrameStep
  int _targetRate = -1;
  double _displayRate = 60;
  double _fixedRemainder = 0;
  Newest<FrameHost> _newest{this};
};

}  // namespace engine
