#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/log/Log.h"

namespace engine {

enum class EngineLogKind { Log, Warning, Error, Exception, Assert };

// Takes what the platform layer says through EngineLog.
class IEngineLogHandler {
 public:
  virtual ~IEngineLogHandler() = default;

  virtual void LogFormat(EngineLogKind kind, std::string_view text, std::span<const FormatArg> args) = 0;
  virtual void LogFailure(const LogException& exception) = 0;
};

// The platform layer's own stream, for what belongs to no named logger. It goes to the console until the game puts its
// handler there. Any thread.
class EngineLog {
 public:
  // Returns the handler before: the first writes plain lines to the console. Never null.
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
