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

// The places of a frame where work can be attached, in the order in which they run. The frame's own numbering (1 to 13)
// is in brackets. Before the first, the clocks are read and the main thread's queue is emptied [1].
enum class FrameStep : uint8_t {
  SystemEvents,    // [2]
  InputDevices,    // [2]
  PointerEvents,   // [2] to the user interface
  InputActions,    // [2]
  Start,           // [3] first calls of new scene components
  Fixed,           // [3] 0 to 8 times a frame, each standing for FrameHost::kFixedStep seconds
  Host,            // [4] the game loops
  Components,      // [5] frame steps of scene components
  Tick,            // [6] entry points of scopes, scopes in order of creation
  Tweens,          // [6] routines with frame waits go on after these
  Worlds,          // [7] entity worlds in order of creation, each once and whole
  Animation,       // [8] animators, clip events, inverse kinematics
  Cameras,         // [9]
  LateComponents,  // [10]
  LateTick,        // [10] entry points of scopes
  LateHost,        // [10]
  Destruction,     // [11] deferred destruction
  Layout,          // [12]
  Culling,         // [12] reports of culling groups
  Drawing,         // [13] those who wait for the end of the frame go on after it
};

// Runs the frames of the process on the main thread: each part of the program attaches its work to a step. Within a
// step, work runs in the order of attaching. An exception costs only the callback that threw: it is logged at Error
// with the callback's name, and the next callback and the next frame run.
class FrameHost {
 public:
  static constexpr double kFixedStep = 0.02;
  static constexpr int kMostFixedSteps = 8;  // what a long frame owes beyond these is dropped

  // The newest host; null when there is none (a test without frames).
  static FrameHost* Current();

  // The thread that makes the host becomes the main thread. The frame clock starts anew.
  FrameHost();
  FrameHost(const FrameHost&) = delete;
  FrameHost& operator=(const FrameHost&) = delete;
  ~FrameHost();

  // Calls f in that step of every frame until the subscription ends. Attached during a frame, before its step: runs in
  // this frame; during the step itself: from the next one on.
  [[nodiscard]] Subscription Attach(FrameStep step, std::string name, std::function<void()> f);

  // Frames a second: -1 follows the display. A late frame is not made up for.
  void SetTargetRate(int framesPerSecond) { _targetRate = framesPerSecond; }
  int TargetRate() const { return _targetRate; }
  // Told by the back end that shows the pictures: the display's rate, or 0 when showing one waits for the display.
  void SetDisplayRate(double framesPerSecond) { _displayRate = framesPerSecond; }

  // Runs frames in real time until `stop` answers true, which is asked after each frame.
  void Run(const std::function<bool()>& stop);
  // Runs one frame at once, as if that time had passed since the one before. For tests.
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
