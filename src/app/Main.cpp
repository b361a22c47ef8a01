#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/process/Process.h"

namespace {

const engine::Logger _log = engine::Logger::Get("Duskhaul");

}  // namespace

int main(int argc, char** argv) {
  return engine::Process::Run(argc, argv, [](engine::ProcessSetup& p) {
    p.OnStart("start", [] { _log.Info("Duskhaul {Version} has started", engine::AppVersion()); });
    p.OnQuit([] { _log.Info("Duskhaul has ended"); });
  });
}
