#include "core/log/EngineLogHandler.h"

#include <optional>

#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("Engine.Debug");

// Returns the level of the log entry, or nothing for assertions.
std::optional<engine::LogLevel> LevelOf(engine::EngineLogKind kind) {
  switch (kind) {
    case engine::EngineLogKind::Error:
    case engine::EngineLogKind::Exception:
      return engine::LogLevel::Error;
    case engine::EngineLogKind::Warning:
      return engine::LogLevel::Warn;
    case engine::EngineLogKind::Log:
      return engine::LogLevel::Debug;
    case engine::EngineLogKind::Assert:
      return std::nullopt;
  }
  throw engine::OutOfRange("logType");
}

}  // namespace

std::shared_ptr<EngineLogHandler> EngineLogHandler::Install(bool forwardToEngineConsole) {
  std::shared_ptr<EngineLogHandler> handler(new EngineLogHandler(forwardToEngineConsole));
  handler->_defaultLogHandler = engine::EngineLog::SetHandler(handler);
  return handler;
}

void EngineLogHandler::LogFormat(engine::EngineLogKind kind, std::string_view text,
                                 std::span<const engine::FormatArg> args) {
  const std::optional<engine::LogLevel> level = LevelOf(kind);
  if (level && kLog.IsOn(*level)) kLog.WriteList(*level, {}, text, args);
  if (_forwardToEngineConsole) _defaultLogHandler->LogFormat(kind, text, args);
}

void EngineLogHandler::LogFailure(const engine::LogException& exception) {
  kLog.Error(exception.ToString());
  if (_forwardToEngineConsole) _defaultLogHandler->LogFailure(exception);
}

}  // namespace core
