#include "app/Logging.h"

#include <atomic>

#include "core/log/CrashReporterTarget.h"
#include "core/log/EngineLogHandler.h"
#include "engine/services/CrashReporter.h"

namespace app {

namespace {

// Never destroyed: the log has it to the very end.
engine::ICrashReporter& _crashReporter = *new engine::NoCrashReporter();
std::atomic<bool> _isCrashReporterReady = false;

}  // namespace

void ConfigureLogging(engine::TaskOwner& owner) {
  core::EngineLogHandler::Install();
  engine::SetLogTargets(
      {std::make_shared<engine::ConsoleTarget>(),
       std::make_shared<core::CrashReporterTarget>(_crashReporter, [] { return _isCrashReporterReady.load(); })});
  _crashReporter.Prepare().Then(owner, [](const engine::Task<bool>& prepared) {
    _isCrashReporterReady = prepared.State() == engine::TaskState::Done && prepared.Result();
    if (!_isCrashReporterReady) engine::EngineLog::Log("There is no crash reporter");
  });
}

}  // namespace app
