#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log/LogTarget.h"

namespace engine {

class IEngineLogHandler;

// Stores the program's log while the object exists: messages of loggers, and those of EngineLog under the name
// "Engine". Other threads may log meanwhile.
class LogCapture {
 public:
  explicit LogCapture(LogLevel lowest = LogLevel::Trace);
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;
  ~LogCapture();

  std::vector<LogEvent> Events() const;
  // The number of messages with that level that contain the text.
  int Count(LogLevel level, std::string_view text = {}) const;
  // All messages, one per line, for the output of a failed test.
  std::string Text() const;
  void Clear();

 private:
  class Target;

  std::shared_ptr<Target> _target;
  Subscription _listening;
  std::shared_ptr<IEngineLogHandler> _engineHandler;  // the previous handler
};

}  // namespace engine
