/*
 * Drives the frames: Run measures the time between them, and Step advances the clock, then walks
 * the callback lists in the order of FrameStep and resumes waiting tasks at fixed points between
 * them. Each callback shares an atomic flag with its subscription; once the flag is false, the
 * callback is skipped and then dropped from its list.
 */
#include "engine/process/FrameHost.h"

#include <chrono>
#include <thread>

#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "engine/tasks/TaskHost.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("FrameHost");

constexpr double kRounding = 1e-6;  // a frame that lasts exactly one fixed step runs exactly one

}  // namespace

struct FrameHost::Callback {
  std::string name;
  std::function<void()> function;
  std::shared_ptr<std::atomic<bool>> isAttached;
};

FrameHost* FrameHost::Current() {
  return Newest<FrameHost>::Get();
}

// One list for each step, which requires Drawing to stay the last value of the enum.
FrameHost::FrameHost() : _steps(static_cast<size_t>(FrameStep::Drawing) + 1) {
  tasks::ClaimMainThread();
  FrameClock::Get() = FrameClock();
}

FrameHost::~FrameHost() {
  tasks::EndFrames();
}

Subscription FrameHost::Attach(FrameStep step, std::string name, std::function<void()> f) {
  auto isAttached = std::make_shared<std::atomic<bool>>(true);
  _steps[static_cast<size_t>(step)].push_back(
      std::make_shared<Callback>(Callback{std::move(name), std::move(f), isAttached}));
  return Subscription(std::move(isAttached));
}

// Callbacks may attach others and detach any, also themselves: the list only grows while it is walked.
void FrameHost::RunStep(FrameStep step) {
  List& list = _steps[static_cast<size_t>(step)];
  const size_t count = list.size();
  for (size_t i = 0; i < count; ++i) {
    // A copy of the pointer, because an attaching callback can make the list move its elements
    // while this one runs.
    const std::shared_ptr<Callback> callback = list[i];
    if (!*callback->isAttached) continue;
    try {
      callback->function();
    } catch (...) {
      kLog.Error(std::current_exception(), "Frame callback {Name} failed", callback->name);
    }
  }
  std::erase_if(list, [](const auto& callback) { return !*callback->isAttached; });
}

void FrameHost::RunFixedSteps(double seconds) {
  _fixedRemainder += seconds;
  // Limited before the cast, since a huge quotient wouldn't fit an int. A remainder of 0.05 s
  // gives 2 steps and leaves 0.01; 0.27 s would give 13, is cut to 9 here and to 8 below, and also
  // leaves 0.01.
  int steps = static_cast<int>(std::min((_fixedRemainder + kRounding) / kFixedStep, kMostFixedSteps + 1.0));
  if (steps > kMostFixedSteps) {
    steps = kMostFixedSteps;
    _fixedRemainder = std::fmod(_fixedRemainder, kFixedStep);
  } else {
    // May end slightly below 0, as kRounding lets a step begin a little early.
    _fixedRemainder -= steps * kFixedStep;
  }
  for (; steps > 0; --steps) RunStep(FrameStep::Fixed);
}

void FrameHost::Step(double seconds) {
  FrameClock& clock = FrameClock::Get();
  clock.Advance(seconds);
  tasks::BeginFrame({clock.FrameNumber(), clock.Time(), clock.SinceStart()});
  for (size_t i = 0; i < _steps.size(); ++i) {
    const auto step = static_cast<FrameStep>(i);
    if (step == FrameStep::Fixed) {
      // Scaled time: a frame of 0.04 s at time scale 0.5 adds 0.02 s, one fixed step.
      RunFixedSteps(clock._delta);
    } else {
      RunStep(step);
    }
    if (step == FrameStep::Tweens) tasks::ResumeFrameWaits();
  }
  tasks::ResumeEndOfFrame();
}

void FrameHost::Run(const std::function<bool()>& stop) {
  if (stop()) return;
  Stopwatch sinceLast;
  while (true) {
    const double seconds = sinceLast.Seconds();
    // Restarted before the frame's work, so that this work counts towards the next delta and
    // shortens the sleep below: at 60 frames per second, 10 ms of work leave about 6.7 ms.
    sinceLast.Restart();
    Step(FrameClock::Get().FrameNumber() == 0 ? 0 : seconds);
    if (stop()) return;
    const double rate = _targetRate > 0 ? _targetRate : _displayRate;
    const double early = rate > 0 ? 1 / rate - sinceLast.Seconds() : 0;
    if (early > 0) std::this_thread::sleep_for(std::chrono::duration<double>(early));
  }
}

}  // namespace engine
