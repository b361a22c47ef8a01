#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log/LogTarget.h"

namespace engine {

class IEngineLogHandler;

// Keeps what the program logs while this object lives: by the loggers, and through EngineLog under the name "Engine".
// Any thread may log meanwhile.
class LogCapture {
 public:
  explicit LogCapture(LogLevel lowest = LogLevel::Trace);
  LogCapture(const LogCapture&) = delete;
  LogCapture& operator=(const LogCapture&) = delete;
  ~LogCapture();

  std::vector<LogEvent> Events() const;
  // How many messages of that level contain the text.
  int Count(LogLevel level, std::string_view text = {}) const;
  // One a line, for the message of a failed test.
  std::string Text() const;
  void Clear();

 private:
  class Target;

  std::shared_ptr<Target> _target;
  Subscription _listening;
  std::shared_ptr<IEngineLogHandler> _engineHandler;  // the one before
};

}  // namespace engine
