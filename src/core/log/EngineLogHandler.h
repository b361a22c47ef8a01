#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/log/EngineLog.h"

namespace core {

// Writes the messages of the platform layer to the program's log, as "Engine.Debug". Ignores assertions.
class EngineLogHandler : public engine::IEngineLogHandler {
 public:
  // Installs the handler for good. With `forwardToEngineConsole`, the previous handler also gets all messages.
  static std::shared_ptr<EngineLogHandler> Install(bool forwardToEngineConsole = false);

  void LogFormat(engine::EngineLogKind kind, std::string_view text, std::span<const engine::FormatArg> args) override;
  void LogFailure(const engine::LogException& exception) override;

  const std::shared_ptr<engine::IEngineLogHandler>& DefaultLogHandler() const { return _defaultLogHandler; }

 private:
  explicit EngineLogHandler(bool forwardToEngineConsole) : _forwardToEngineConsole(forwardToEngineConsole) {}

  std::shared_ptr<engine::IEngineLogHandler> _defaultLogHandler;
  const bool _forwardToEngineConsole;
};

}  // namespace core
