/*
 * Hands a scope to each enabled system of a world and logs how long the whole pass took.
 */
#include "net/world/InjectionExtensions.h"

#include "engine/base/Clock.h"
#include "engine/entity/System.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/EntryPoints.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("InjectionExtensions");

}

void InjectInWorld(engine::Scope& scope, engine::World& world) {
  const engine::Stopwatch stopwatch;
  world.EachSystem([&](engine::System& system) {
    if (system.IsEnabled()) {
      system.Inject(scope);
    } else if (dynamic_cast<engine::IInjectable*>(&system)) {
      // Only a disabled system that implements IInjectable gets here, so a disabled system with
      // nothing to inject leaves no log line.
      kLog.Debug("Skip DI for {System}", system.GetType().Name());
    }
  });
  kLog.Info("World DI finished in {Time} ms", stopwatch.WholeMilliseconds());
}

}  // namespace net
