#pragma once

#include <functional>
#include <string>

#include "engine/log/LogTarget.h"

namespace engine {
class ICrashReporter;
}

namespace core {

// Passes the log on to the crash reporter: what is below Error goes with the next report, errors are reports of their
// own. Two kinds of error that come in many variants end with a marker and are reported under one name each.
class CrashReporterTarget : public engine::LogTarget {
 public:
  // Events are dropped while `enabled` says no. It is asked on any thread; both must outlive the target.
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
