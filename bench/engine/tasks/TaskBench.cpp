/*
 * Measures handing small functions from several threads to one, and awaiting a task that is
 * already finished. PostFromThreads makes the load for two queues: a vector under a mutex, and
 * PostToMain, which BeginFrame drains. It returns after all its threads have ended, so the
 * draining that follows meets a complete batch.
 */
#include <atomic>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include <benchmark/benchmark.h>

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskHost.h"
#include "engine/tasks/Workers.h"
#include "engine/testing/Allocations.h"

namespace engine {

namespace {

constexpr int kThreads = 4;
constexpr int kPosts = 250'000;  // by each thread

// The threads share this one copy of post, so it must bear calls from all of them at once. Joining
// them before the return keeps it alive for long enough.
template <class Post>
void PostFromThreads(Post post) {
  std::vector<std::thread> threads;
  for (int i = 0; i < kThreads; ++i)
    threads.emplace_back([&] {
      for (int n = 0; n < kPosts; ++n) post();
    });
  for (std::thread& thread : threads) thread.join();
}

}  // namespace

// A plain queue, to compare the next benchmark with.
void MutexAndVector(benchmark::State& state) {
  int64_t sum = 0;
  std::mutex mutex;
  std::vector<std::function<void()>> posted, running;
  for (auto _ : state) {
    PostFromThreads([&] {
      std::lock_guard lock(mutex);
      posted.push_back([&sum] { ++sum; });
    });
    // No lock is needed here, as the posting threads have ended. Swapping lets both vectors keep
    // their capacity for later rounds.
    running.swap(posted);
    for (const auto& f : running) f();
    running.clear();
  }
  state.SetItemsProcessed(sum);
}
// Real time, since the posting happens on threads whose processor time the default clock would
// miss.
BENCHMARK(MutexAndVector)->UseRealTime()->Unit(benchmark::kMillisecond);

void PostAndDrain(benchmark::State& state) {
  int64_t sum = 0;
  uint64_t frame = 0;
  for (auto _ : state) {
    PostFromThreads([&] { PostToMain([&sum] { ++sum; }); });
    tasks::BeginFrame({++frame, 0, 0});
  }
  state.SetItemsProcessed(sum);
}
BENCHMARK(PostAndDrain)->UseRealTime()->Unit(benchmark::kMillisecond);

void AwaitFinishedTask(benchmark::State& state) {
  TaskSource<int> source;
  // Set before the loop starts, so that each co_await finds a result waiting.
  source.Set(1);
  auto loop = [](benchmark::State& state, Task<int> finished) -> Task<> {
    int sum = 0;
    // Read inside the body, when the coroutine's own frame already exists, so that frame is not
    // counted.
    const size_t before = AllocationCount();
    for (auto _ : state) sum += co_await finished;
    benchmark::DoNotOptimize(sum);
    state.counters["allocations"] = static_cast<double>(AllocationCount() - before);
  };
  loop(state, source.GetTask());
}
BENCHMARK(AwaitFinishedTask);

}  // namespace engine
