/*
 * Routes the log to its targets and starts to prepare the crash reporter. The crash reporter's
 * target gets a function that reads a shared flag, which PrepareCrashReporter sets later from the
 * reporter's answer.
 */
#include "app/Logging.h"

#include <atomic>

#include "core/log/CrashReporterTarget.h"
#include "core/log/EngineLogHandler.h"
#include "engine/platform/Platform.h"
#include "engine/services/CrashReporter.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("GameEntry");

// Never destroyed: the log uses the crash reporter until the process ends.
engine::ICrashReporter& _crashReporter = *new engine::NoCrashReporter();
// Atomic, so that one thread can log and read the flag while the coroutine sets it on another.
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
  // The result isn't awaited, so the start doesn't wait for the crash reporter to be ready.
  PrepareCrashReporter();
  kLog.Info("Initialize");
  kLog.Info("Build Version: {Version}", engine::AppVersion());
  kLog.Info("OS: {OS}", engine::OsDescription());
}

}  // namespace app
