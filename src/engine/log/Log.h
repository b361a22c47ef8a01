#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <exception>
#include <span>
#include <string>
#include <string_view>

#include "engine/log/LogArg.h"

namespace engine {

enum class LogLevel : uint8_t { Trace, Debug, Info, Warn, Error, Fatal };

// An exception on its way into the log, with those inside it.
class LogException {
 public:
  LogException() = default;
  LogException(const std::exception& exception) : _exception(&exception) {}
  LogException(const std::exception_ptr& exception) : _pointer(&exception) {}

  // "TypeName: what it says", an inner one after " ---> "; empty without exception.
  std::string ToString() const;

 private:
  const std::exception* _exception = nullptr;
  const std::exception_ptr* _pointer = nullptr;
};

// Writes to the program's log under a name. A small handle: make one per class.
//
//   static const engine::Logger _log = engine::Logger::Get("ShopManager");
//   _log.Warn("No shops (Error={Error};Retry={Seconds:0.0})", error, seconds);
//   _log.Error(exception, "Can't write {File}", name);
//
// Holes are filled in the order of the arguments, whatever they are called, or by index when all names are numbers.
// What follows a colon is a format of TextFormat.h. {{ and }} are braces; a text without arguments is written as it is.
// LogArg.h tells how values are written. Arguments cost nothing below the lowest level that a target wants.
//
// Any thread, before main and until the very end.
class Logger {
 public:
  // The name is free text; equal names are one logger.
  static Logger Get(std::string_view name);

  // Whether anybody listens to that level.
  bool IsOn(LogLevel level) const { return level >= _state->lowest.load(std::memory_order_relaxed); }

  // Each takes (text, arguments...) or (exception, text, arguments...).
  template <class... Args>
  void Trace(const Args&... args) const {
    Write(LogLevel::Trace, args...);
  }
  template <class... Args>
  void Debug(const Args&... args) const {
    Write(LogLevel::Debug, args...);
  }
  template <class... Args>
  void Info(const Args&... args) const {
    Write(LogLevel::Info, args...);
  }
  template <class... Args>
  void Warn(const Args&... args) const {
    Write(LogLevel::Warn, args...);
  }
  template <class... Args>
  void Error(const Args&... args) const {
    Write(LogLevel::Error, args...);
  }
  template <class... Args>
  void Fatal(const Args&... args) const {
    Write(LogLevel::Fatal, args...);
  }

  template <class... Args>
  void Write(LogLevel level, std::string_view text, const Args&... args) const {
    if (IsOn(level)) WriteList(level, {}, text, LogArgs<Args...>(args...));
  }
  template <class... Args>
  void Write(LogLevel level, const LogException& exception, std::string_view text, const Args&... args) const {
    if (IsOn(level)) WriteList(level, exception, text, LogArgs<Args...>(args...));
  }
  void WriteList(LogLevel level, const LogException& exception, std::string_view text,
                 std::span<const FormatArg> args) const;

 private:
  friend class LogHub;
  struct State {
    std::string name;
    std::atomic<LogLevel> lowest;
  };

  explicit Logger(const State* state) : _state(state) {}

  const State* _state;  // never destroyed
};

// The calls that led here, innermost first, one a line: "at Function(...) in file:line".
std::string CurrentStackText();

}  // namespace engine
