#pragma once

#include <string_view>

#include "engine/tasks/Task.h"

namespace engine {

// Reports crashes and errors to the developers. Log and ReportNonFatal are usable on any thread.
class ICrashReporter {
 public:
  virtual ~ICrashReporter() = default;

  // Call it once, before all other functions. False when there is no reporter.
  virtual Task<bool> Prepare() = 0;
  // Adds a line to the next report.
  virtual void Log(std::string_view line) = 0;
  // Reports an error after which the program continues. `inner` is the exception's text from the log; may be empty.
  virtual void ReportNonFatal(std::string_view message, std::string_view inner) = 0;
};

class NoCrashReporter final : public ICrashReporter {
 public:
  Task<bool> Prepare() override;
  void Log(std::string_view) override {}
  void ReportNonFatal(std::string_view, std::string_view) override {}
};

}  // namespace engine
