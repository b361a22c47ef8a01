#pragma once

#include <functional>
#include <string>

#include "engine/log/LogTarget.h"

namespace engine {
class ICrashReporter;
}

namespace core {

// Sends log events to the crash reporter. Errors become reports of their own; other events are added to the next
// report. Two kinds of errors with many variants are recognised by their ending, and have one name each.
class CrashReporterTarget : public engine::LogTarget {
 public:
  // Ignores events while `enabled` returns false, on any thread. `crashReporter` has to outlive the target.
  CrashReporterTarget(engine::ICrashReporter& crashReporter, std::function<bool()> enabled,
                      engine::LogLayout layout = {});

 protected:
  void Write(const engine::LogEvent& event) override;

 private:
  std::string Render(const engine::LogEvent& event) const;

  engine::ICrashReporter& _crashReporter;
  const std::function<bool()> _enabled;
  const engine::LogLayout _layout;
};

}  // namespace core
