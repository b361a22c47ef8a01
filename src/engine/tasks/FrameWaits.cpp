/*
 * Lets main-thread coroutines wait for a later frame: Begin files a wait into one of two lists,
 * and the steps of the frame resume those that are over. BeginFrame must come first in a frame,
 * since the later steps judge waits by the moment it stores. No lock guards the lists, so Wait
 * rejects other threads.
 */
#include "engine/tasks/FrameWaits.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/tasks/MainQueue.h"
#include "engine/tasks/TaskHost.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Tasks");

struct Waiting {
  detail::CellRef<detail::TaskCell> coroutine;
  FrameWait wait;
  uint64_t begunIn;
};

// The waits for frames, used only by the main thread.
struct Frames {
  tasks::FrameMoment now;
  std::vector<Waiting> waits;
  std::vector<Waiting> spare;  // empty: its memory is used in every second frame
  std::vector<Waiting> ends;   // waits for the end of the frame
};

Frames& TheFrames() {
  static Frames& frames = *new Frames();
  return frames;
}

bool IsOver(const Waiting& waiting, const tasks::FrameMoment& now) {
  // A wait begun earlier in the same frame stays for the next one; otherwise NextFrame called from
  // the main queue would end in the same frame.
  if (waiting.begunIn == now.number) return false;
  switch (waiting.wait.kind) {
    case FrameWait::Kind::ScaledTime:
      return now.scaled >= waiting.wait.time;
    case FrameWait::Kind::RealTime:
      return now.real >= waiting.wait.time;
    case FrameWait::Kind::Test:
      return waiting.wait.test();
    default:
      return true;
  }
}

FrameWait Wait(FrameWait::Kind kind, double time = 0, std::function<bool()> test = nullptr) {
  if (!IsMainThread()) throw InvalidOperation("Only coroutines of the main thread can wait for frames.");
  return {kind, time, std::move(test)};
}

}  // namespace

void FrameWait::Begin(detail::TaskCell& coroutine) {
  Frames& frames = TheFrames();
  auto& list = kind == Kind::EndOfFrame ? frames.ends : frames.waits;
  list.push_back({detail::CellRef<detail::TaskCell>(&coroutine), std::move(*this), frames.now.number});
}

FrameWait NextFrame() {
  return Wait(FrameWait::Kind::Frame);
}
FrameWait EndOfFrame() {
  return Wait(FrameWait::Kind::EndOfFrame);
}
FrameWait Seconds(double seconds) {
  return Wait(FrameWait::Kind::ScaledTime, TheFrames().now.scaled + seconds);
}
FrameWait RealSeconds(double seconds) {
  return Wait(FrameWait::Kind::RealTime, TheFrames().now.real + seconds);
}
FrameWait Until(std::function<bool()> test) {
  return Wait(FrameWait::Kind::Test, 0, std::move(test));
}

namespace tasks {

void BeginFrame(const FrameMoment& now) {
  // Set first, so that waits begun by the functions called below carry the new frame's number.
  TheFrames().now = now;
  FireDelays();
  detail::MainQueue::Get().Run();
}

void ResumeFrameWaits() {
  Frames& frames = TheFrames();
  // Coroutines that resume may begin new waits, which go into frames.waits while the loop runs
  // over its own list.
  std::vector<Waiting> waits = std::exchange(frames.waits, std::exchange(frames.spare, {}));
  size_t keptCount = 0;
  for (Waiting& waiting : waits) {
    if (!waiting.coroutine->IsWaiting()) continue;  // it has ended, and what its test refers to may be gone
    try {
      if (IsOver(waiting, frames.now)) {
        waiting.coroutine->Resume();
      } else {
        std::swap(waits[keptCount++], waiting);
      }
    } catch (...) {
      kLog.Error(std::current_exception(), "The test of a frame wait failed");
      // The wait is no longer kept, so without Stop the coroutine would never continue or end.
      waiting.coroutine->Stop();
    }
  }
  // If A, B and C wait, A ends and begins D, and C ends, the list has become B, A, C; it is cut to
  // B and then gets D.
  waits.erase(waits.begin() + static_cast<std::ptrdiff_t>(keptCount), waits.end());
  std::ranges::move(frames.waits, std::back_inserter(waits));
  frames.waits.clear();
  frames.spare = std::exchange(frames.waits, std::move(waits));
}

void ResumeEndOfFrame() {
  // Takes the list first, so a coroutine that waits for the end of the frame again continues in
  // the next frame, not in this loop.
  for (const Waiting& waiting : std::exchange(TheFrames().ends, {})) waiting.coroutine->Resume();
}

void EndFrames() {
  Frames& frames = TheFrames();
  for (auto* list : {&frames.waits, &frames.ends})
    for (const Waiting& waiting : std::exchange(*list, {})) waiting.coroutine->Stop();
  frames.now = {};
  detail::MainQueue::Get().Clear();
}

}  // namespace tasks
}  // namespace engine
