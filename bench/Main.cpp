#include <benchmark/benchmark.h>

#include "engine/log/LogTarget.h"

// Runs the program's benchmarks. Only errors are logged, so that the results can be found.
int main(int argumentCount, char** arguments) {
  engine::SetLogTargets({std::make_shared<engine::ConsoleTarget>(
      engine::LogLayout(), engine::LogFilter{.lowest = engine::LogLevel::Error})});
  benchmark::Initialize(&argumentCount, arguments);
  if (benchmark::ReportUnrecognizedArguments(argumentCount, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
