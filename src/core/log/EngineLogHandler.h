#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/log/EngineLog.h"

namespace core {

// Takes what the platform layer says into the program's log, under the name "Engine.Debug". Assertions are left out.
class EngineLogHandler : public engine::IEngineLogHandler {
 public:
  // In force from then on, for the life of the process. The handler before it gets everything, too, when asked for.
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
