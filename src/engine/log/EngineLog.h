#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/log/Log.h"

namespace engine {

enum class EngineLogKind { Log, Warning, Error, Exception, Assert };

// Handles the messages that the platform layer logs through EngineLog.
class IEngineLogHandler {
 public:
  virtual ~IEngineLogHandler() = default;

  virtual void LogFormat(EngineLogKind kind, std::string_view text, std::span<const FormatArg> args) = 0;
  virtual void LogFailure(const LogException& exception) = 0;
};

// The log of the platform layer, for messages without a named logger. Writes to the console until the game sets its
// handler. Usable on any thread.
class EngineLog {
 public:
  // Returns the previous handler, never null. The initial handler writes plain lines to the console.
  static std::shared_ptr<IEngineLogHandler> SetHandler(std::shared_ptr<IEngineLogHandler> handler);

  template <class... Args>
  static void Log(std::string_view text, const Args&... args) {
    Write(EngineLogKind::Log, text, LogArgs<Args...>(args...));
  }
  template <class... Args>
  static void Warning(std::string_view text, const Args&... args) {
    Write(EngineLogKind::Warning, text, LogArgs<Args...>(args...));
  }
  template <class... Args>
  static void Error(std::string_view text, const Args&... args) {
    Write(EngineLogKind::Error, text, LogArgs<Args...>(args...));
  }
  static void Exception(const LogException& exception);
  static void Write(EngineLogKind kind, std::string_view text, std::span<const FormatArg> args);
};

}  // namespace engine
