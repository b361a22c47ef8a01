/*
 * Drives frames on the calling thread until a task has finished, with a short sleep after each
 * one, so that work on other threads can progress.
 */
#include "engine/testing/Await.h"

#include <chrono>
#include <thread>

#include "engine/base/Error.h"
#include "engine/process/FrameHost.h"
#include "engine/tasks/TaskHost.h"

namespace engine {

void RunFramesUntilFinished(const AnyTask& task) {
  using Clock = std::chrono::steady_clock;
  // Static, so that frame numbers keep rising from one call to the next.
  static uint64_t frame = 0;
  const auto start = Clock::now();
  while (!task.IsFinished()) {
    const std::chrono::duration<double> passed = Clock::now() - start;
    if (passed > std::chrono::seconds(30)) throw InvalidOperation("The task doesn't end");
    if (FrameHost* host = FrameHost::Current()) {
      host->Step(0.001);
    } else {
      tasks::BeginFrame({++frame, passed.count(), passed.count()});
      tasks::ResumeFrameWaits();
      tasks::ResumeEndOfFrame();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace engine
