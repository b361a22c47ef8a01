#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Time.h"
#include "engine/log/Log.h"

namespace engine {

struct LogEvent {
  UtcTime time;
  LogLevel level = LogLevel::Info;
  std::string logger;
  std::string messageTemplate;  // with its holes
  std::string message;
  std::string exception;  // LogException::ToString; empty without one
};

// How a target writes an event: plain text with these holes, any other stays as written.
//   ${longdate:universalTime=true}   2026-12-22 17:40:37.1234
//   ${level:uppercase=true}          WARN
//   ${logger}  ${message}  ${exception:format=tostring}
class LogLayout {
 public:
  static constexpr std::string_view kDefault =
      "${longdate:universalTime=true} | ${level:uppercase=true} | ${logger} | ${message} ${exception:format=tostring}";

  LogLayout(std::string_view text = kDefault);

  std::string Render(const LogEvent& event) const;

 private:
  enum class Hole { None, Date, Level, Logger, Message, Exception };
  struct Piece {
    std::string text;  // before the hole
    Hole hole;
  };

  std::vector<Piece> _pieces;
};

// Which events a target gets.
struct LogFilter {
  LogLevel lowest = LogLevel::Debug;
  LogLevel highest = LogLevel::Fatal;
  std::string loggers = "*";  // a name in which "*" stands for any characters

  bool Matches(std::string_view logger) const;
};

// Somebody who gets the program's log.
class LogTarget {
 public:
  explicit LogTarget(LogFilter filter = {}) : _filter(std::move(filter)) {}
  virtual ~LogTarget() = default;

  const LogFilter& Filter() const { return _filter; }

 protected:
  // One event at a time, on the thread that logged it. What the target logs itself goes to the console only.
  virtual void Write(const LogEvent& event) = 0;
  virtual void Flush() {}

 private:
  friend class LogHub;

  const LogFilter _filter;
  std::mutex _mutex;
};

// Writes lines to standard output.
class ConsoleTarget : public LogTarget {
 public:
  explicit ConsoleTarget(LogLayout layout = {}, LogFilter filter = {})
      : LogTarget(std::move(filter)), _layout(std::move(layout)) {}

 protected:
  void Write(const LogEvent& event) override;

 private:
  LogLayout _layout;
};

// Appends lines to a file, which it makes where needed. Throws when it can't be written.
class FileTarget : public LogTarget {
 public:
  explicit FileTarget(const std::string& path, LogLayout layout = {}, LogFilter filter = {});
  ~FileTarget() override;

 protected:
  void Write(const LogEvent& event) override;
  void Flush() override;

 private:
  struct File;

  LogLayout _layout;
  std::unique_ptr<File> _file;
};

// The program's targets; at first a console target alone. Replaces those set before.
void SetLogTargets(std::vector<std::shared_ptr<LogTarget>> targets);
// One more for as long as the subscription is held, whatever is set meanwhile.
[[nodiscard]] Subscription AddLogTarget(std::shared_ptr<LogTarget> target);
// Has every target write what it still holds. The last act of the process.
void FlushLog();

// A line on standard output, past all targets.
void WriteConsoleLine(std::string_view line);

}  // namespace engine
