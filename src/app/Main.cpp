/*
 * Gives the process runner the hooks for types, start and quit. The game is created by a start
 * hook after logging is set up, and the quit hook destroys it.
 */
#include <memory>

#include "app/GameBootstrap.h"
#include "app/Logging.h"
#include "app/Types.h"
#include "core/serial/TypeResolver.h"
#include "engine/base/Error.h"
#include "engine/process/Process.h"

int main(int argc, char** argv) {
  std::unique_ptr<app::GameBootstrap> game;
  return engine::Process::Run(argc, argv, [&game](engine::ProcessSetup& p) {
    p.Types({[](engine::TypeRegistry& r) { core::TypeResolver(r).RegisterAssembly(app::RegisterTypes); }});
    p.OnStart("Logging", app::ConfigureLogging);
    p.OnStart("GameBootstrap", [&game] {
      // If the constructor throws, the guard asks the process to end with exit code 1; Dismiss
      // cancels that after a success.
      engine::ScopeGuard onFailure([] { engine::Process::RequestQuit(1); });
      game = std::make_unique<app::GameBootstrap>(*engine::FrameHost::Current());
      onFailure.Dismiss();
    });
    p.OnQuit([&game] { game.reset(); });
  });
}
