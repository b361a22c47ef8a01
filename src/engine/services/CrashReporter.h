#pragma once

#include <string_view>

#include "engine/tasks/Task.h"

namespace engine {

// Sends the makers word of crashes and errors. Any thread may log and report.
class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;

  // Once, before anything else. False when there is no reporter.
  virtual Task<bool> Prepare() = 0;
  // A line that goes with the next report.
  virtual void Log(std::string_view line) = 0;
  // An error that the program survived. `inner` is what the log knows of its exception; empty without one.
  virtual void ReportNonFatal(std::string_view message, std::string_view inner) = 0;
};

class NoCrashReporter final : public ICrashReporter {
 public:
  Task<bool> Prepare() override;
  void Log(std::string_view) override {}
  void ReportNonFatal(std::string_view, std::string_view) override {}
};

}  // namespace engine
