/*
 * Tests how work is spread over worker threads and how its results come back to the main thread.
 * Every test first makes a FrameHost, then starts tasks with RunLong, RunOnWorker or
 * ForEachParallel, and waits for them from the main thread. Jobs share state with the test only
 * through atomics, such as the counters of Crowd, because they run at the same time on several
 * threads.
 */
#include <chrono>
#include <numeric>
#include <stdexcept>
#include <thread>

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/process/FrameHost.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tasks/Workers.h"
#include "engine/testing/Await.h"

namespace engine {

namespace {

// Counts how many jobs run at once.
struct Crowd {
  std::atomic<int> now = 0, most = 0;

  void Enter() {
    const int count = ++now;
    // Raises most to count unless another thread has stored a higher value. A failed exchange
    // loads the present value into seen, so the loop ends once seen has reached count.
    for (int seen = most; count > seen && !most.compare_exchange_weak(seen, count);) {
    }
  }
  void Leave() { --now; }
};

void Sleep(int milliseconds) {
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

}  // namespace

TEST(Workers, LongJobsQueueForEightThreads) {
  FrameHost host;
  uint64_t frames = 0;
  auto frame = host.Attach(FrameStep::Host, "count", [&] { ++frames; });
  Crowd crowd;
  std::vector<Task<int>> jobs;
  Stopwatch time;
  for (int i = 0; i < 63; ++i)
    jobs.push_back(RunLong("parse", [&crowd, i] {
      crowd.Enter();
      Sleep(50);
      crowd.Leave();
      return i;
    }));
  Await(WhenAll(jobs));
  EXPECT_EQ(crowd.most, 8);
  // Eight threads need eight rounds for 63 jobs, seven full ones and one of 7, and 8 * 50 ms is
  // 400 ms.
  EXPECT_GE(time.WholeMilliseconds(), 400);
  EXPECT_LT(time.WholeMilliseconds(), 1500);  // far below the 3150 ms of a single thread, even on a busy machine
  EXPECT_GT(frames, 50u);
  for (int i = 0; i < 63; ++i) EXPECT_EQ(jobs[i].Result(), i);
}

TEST(Workers, CoroutinesStayAtHome) {
  FrameHost host;
  // The closure dies at the end of this statement while its coroutine may still be suspended. That
  // is allowed only because it captures nothing.
  Task<bool> onMain = []() -> Task<bool> {
    auto job = RunOnWorker([]() -> Task<bool> {
      co_await Delay(1);
      co_return IsMainThread();
    });
    const bool workerIsMain = co_await job;
    co_return IsMainThread() && !workerIsMain;
  }();
  EXPECT_TRUE(Await(onMain));
  EXPECT_THROW(RunOnWorker([] { return 1; }).Wait(), Error) << "Wait() would have blocked the main thread";
  EXPECT_EQ(Await(RunLong("wait", [] { return RunOnWorker([] { return 2; }).Wait(); })), 2);
}

TEST(Workers, ParallelLoopKeepsItsLimitAndCallsEveryElement) {
  FrameHost host;
  Crowd crowd;
  std::atomic<int> sum = 0;
  std::vector<int> numbers(40);
  std::iota(numbers.begin(), numbers.end(), 0);
  Task<> all = ForEachParallel(numbers, 3, [&](int i) -> Task<> {
    crowd.Enter();
    co_await Delay(1);
    crowd.Leave();
    sum += i;
    // The numbers 7, 17, 27 and 37 throw, and Await must report the first. They throw after adding
    // to sum, so the sum of 0 to 39 is still 780 if no element is skipped.
    if (i % 10 == 7) throw std::runtime_error(std::to_string(i));
  });
  try {
    Await(all);
    FAIL();
  } catch (const std::runtime_error& e) {
    EXPECT_STREQ(e.what(), "7");
  }
  EXPECT_EQ(sum, 780);
  EXPECT_EQ(crowd.most, 3);
}

// Stopping a task races with the end of its wait. Either way the coroutine must end exactly once and clean up.
TEST(Workers, StoppedWhileTheirWaitsEnd) {
  FrameHost host;
  std::atomic<int> alive = 0;
  std::vector<Task<>> tasks;
  for (int i = 0; i < 2000; ++i) {
    tasks.push_back(RunOnWorker([&alive]() -> Task<> {
      ++alive;
      // The guard lowers the count whether the coroutine returns or is destroyed during a wait.
      ScopeGuard guard([&alive] { --alive; });
      for (int wait = 0; wait < 3; ++wait) co_await Delay(0);
    }));
    // Stopping the task made 20 rounds earlier hits tasks at different stages of their three
    // waits. The last 20 tasks are never stopped and run to their end.
    if (i >= 20) tasks[i - 20].Stop();
  }
  for (const Task<>& task : tasks)
    while (!task.IsFinished()) Sleep(1);
  for (int i = 0; i < 1000 && alive > 0; ++i) Sleep(1);  // a job may end a moment after its task
  EXPECT_EQ(alive, 0);
}

}  // namespace engine
