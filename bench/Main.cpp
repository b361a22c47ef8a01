#include <memory>
#include <set>
#include <string>

#include <benchmark/benchmark.h>

#include "engine/log/LogTarget.h"

namespace {

// Logs each kind of error only once, so that the results can be found: fixtures lack what a benchmark doesn't need, and
// the program reports that again and again.
class ErrorKinds final : public engine::ConsoleTarget {
 public:
  ErrorKinds() : ConsoleTarget({}, {.lowest = engine::LogLevel::Error}) {}

 private:
  void Write(const engine::LogEvent& event) override {
    if (_known.insert(event.logger + event.messageTemplate).second) ConsoleTarget::Write(event);
  }

  std::set<std::string> _known;
};

}  // namespace

// Runs the program's benchmarks.
int main(int argumentCount, char** arguments) {
  engine::SetLogTargets({std::make_shared<ErrorKinds>()});
  benchmark::Initialize(&argumentCount, arguments);
  if (benchmark::ReportUnrecognizedArguments(argumentCount, arguments)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
