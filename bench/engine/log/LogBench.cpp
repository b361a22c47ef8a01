/*
 * Times a Trace and an Info line with the same message and values, sent to a target that discards
 * them. Two yardsticks stand beside them: a relaxed load with a branch, and snprintf writing the
 * same line.
 */
#include <atomic>
#include <cstdio>
#include <memory>

#include <benchmark/benchmark.h>

#include "engine/log/LogTarget.h"

namespace engine {
namespace {

class EmptyTarget final : public LogTarget {
 protected:
  void Write(const LogEvent& event) override { benchmark::DoNotOptimize(event.message.data()); }
};

const Logger _log = Logger::Get("Bench");

// For comparison: a relaxed load and a branch that isn't taken.
void LoadAndBranch(benchmark::State& state) {
  std::atomic<int> lowest{1};
  // Handing out the address keeps the compiler from assuming that the value is still 1 and
  // dropping the branch.
  benchmark::DoNotOptimize(&lowest);
  for (auto _ : state) {
    if (lowest.load(std::memory_order_relaxed) < 1) std::abort();
    benchmark::ClobberMemory();
  }
}
BENCHMARK(LoadAndBranch);

void UnwantedLine(benchmark::State& state) {
  // Set in each benchmark that logs, so that either can run alone under a filter.
  SetLogTargets({std::make_shared<EmptyTarget>()});
  for (auto _ : state) {
    _log.Trace("Tick {Tick} of {World} took {Time}", 123456, "Shelter", 1.5f);
    benchmark::ClobberMemory();
  }
}
BENCHMARK(UnwantedLine);

void Snprintf(benchmark::State& state) {
  char text[128];
  for (auto _ : state) {
    std::snprintf(text, sizeof(text), "Tick %d of %s took %g", 123456, "Shelter", 1.5);
    benchmark::DoNotOptimize(text);
  }
}
BENCHMARK(Snprintf);

void WrittenLine(benchmark::State& state) {
  SetLogTargets({std::make_shared<EmptyTarget>()});
  for (auto _ : state) _log.Info("Tick {Tick} of {World} took {Time}", 123456, "Shelter", 1.5f);
}
BENCHMARK(WrittenLine);

}  // namespace
}  // namespace engine
