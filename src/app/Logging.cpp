#include "app/Logging.h"

#include <atomic>

#include "core/log/CrashReporterTarget.h"
#include "core/log/EngineLogHandler.h"
#include "engine/platform/Platform.h"
#include "engine/services/CrashReporter.h"

namespace app {

namespace {

const engine::Logger _logger = engine::Logger::Get("GameEntry");

// Never destroyed: the log has it to the very end.
engine::ICrashReporter& _crashReporter = *new engine::NoCrashReporter();
std::atomic<bool> _isCrashReporterReady = false;

engine::Task<> PrepareCrashReporter() {
  _isCrashReporterReady = co_await _crashReporter.Prepare();
  if (!_isCrashReporterReady) engine::EngineLog::Log("There is no crash reporter");
}

}  // namespace

void ConfigureLogging() {
  core::EngineLogHandler::Install();
  engine::SetLogTargets(
      {std::make_shared<engine::ConsoleTarget>(),
       std::make_shared<core::CrashReporterTarget>(_crashReporter, [] { return _isCrashReporterReady.load(); })});
  PrepareCrashReporter();
  _logger.Info("Initialize");
  _logger.Info("Build Version: {Version}", engine::AppVersion());
  _logger.Info("OS: {OS}", engine::OsDescription());
}

}  // namespace app
