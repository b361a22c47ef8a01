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
  std::string messageTemplate;  // the text with its placeholders
  std::string message;
  std::string exception;  // LogException::ToString; empty without an exception
};

// The format in which a target writes an event: a text with these placeholders; others stay unchanged.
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
    std::string text;  // before the placeholder
    Hole hole;
  };

  std::vector<Piece> _pieces;
};

// Selects the events for a target.
struct LogFilter {
  LogLevel lowest = LogLevel::Debug;
  LogLevel highest = LogLevel::Fatal;
  std::string loggers = "*";  // a logger's name, in which "*" matches any characters

  bool Matches(std::string_view logger) const;
};

// Receives events of the program's log.
class LogTarget {
 public:
  explicit LogTarget(LogFilter filter = {}) : _filter(std::move(filter)) {}
  virtual ~LogTarget() = default;

  const LogFilter& Filter() const { return _filter; }

 protected:
  // Called for one event at a time, on the thread that logged it. Messages that the target logs only go to the console.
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

// Appends lines to a file, which is made if necessary. Throws when the file can't be written.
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

// Replaces the program's targets; initially there is only a console target.
void SetLogTargets(std::vector<std::shared_ptr<LogTarget>> targets);
// Adds a target for as long as the subscription exists. SetLogTargets doesn't affect it.
[[nodiscard]] Subscription AddLogTarget(std::shared_ptr<LogTarget> target);
// Makes every target write its buffered events. Call it at the end of the process.
void FlushLog();

// Writes a line to standard output, without using the targets.
void WriteConsoleLine(std::string_view line);

}  // namespace engine
