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

// An exception for the log, with its nested exceptions.
class LogException {
 public:
  LogException() = default;
  LogException(const std::exception& exception) : _exception(&exception) {}
  LogException(const std::exception_ptr& exception) : _pointer(&exception) {}

  // "TypeName: message", with nested exceptions after " ---> "; empty without an exception.
  std::string ToString() const;

 private:
  const std::exception* _exception = nullptr;
  const std::exception_ptr* _pointer = nullptr;
};

// Writes to the program's log under a name. A logger is a small handle: make one per class.
//
//   static const engine::Logger kLog = engine::Logger::Get("ShopManager");
//   kLog.Warn("No shops (Error={Error};Retry={Seconds:0.0})", error, seconds);
//   kLog.Error(exception, "Can't write {File}", name);
//
// Placeholders are replaced in the order of the arguments, whatever their names, or by index when all names are
// numbers. After a colon follows a format of TextFormat.h. {{ and }} are braces; a text without arguments isn't
// changed. LogArg.h describes how values are written. Arguments aren't evaluated for levels that no target wants.
//
// Usable on any thread, before main, and until the very end of the process.
class Logger {
 public:
  // Loggers with the same name are the same logger.
  static Logger Get(std::string_view name);

  // Whether any target gets messages of that level.
  bool IsOn(LogLevel level) const { return level >= _state->lowest.load(std::memory_order_relaxed); }

  // These functions take (text, arguments...) or (exception, text, arguments...).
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

// The current call stack, innermost function first, one per line: "at Function(...) in file:line".
std::string CurrentStackText();

}  // namespace engine
