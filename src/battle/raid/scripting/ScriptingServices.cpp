/*
 * Registers the scripting services of a session in two variants behind IScriptingManager, so that
 * code can ask for the interface without knowing which one it gets. Both include the blackboard
 * manager; only the server variant adds a scripting context and the manager that depends on it.
 */
#include "battle/raid/scripting/ScriptingServices.h"

#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/raid/scripting/SessionServerScriptingManager.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/scope/ScopeBuilder.h"

namespace battle {

static void AddBlackboards(engine::ScopeBuilder& builder) {
  // An entry point, because the manager is an ITickable whose Tick renews the time variable.
  builder.Single<SessionBlackboardManager, core::IBlackboardDataRepository, items::IGameplayConstantsDataRepository>()
      .EntryPoint();
}

void AddServerScripting(engine::ScopeBuilder& builder) {
  AddBlackboards(builder);
  // The context takes the scope itself besides two services from it, so a lambda builds it.
  builder.Make<SessionServerScriptingContext>([](engine::Scope& scope) {
    return std::make_unique<SessionServerScriptingContext>(scope, scope.Get<BattleSession>(),
                                                           scope.Get<core::EventManager>());
  });
  builder
      .Single<SessionServerScriptingManager, BattleSession, core::EventManager, SessionBlackboardManager,
              SessionServerScriptingContext, core::IGameBehaviorScriptDataRepository,
              items::IGameplayConstantsDataRepository>()
      .As<IScriptingManager>()
      .EntryPoint();
}

void AddClientScripting(engine::ScopeBuilder& builder) {
  AddBlackboards(builder);
  builder.Single<NullScriptingManger, items::IGameplayConstantsDataRepository>().As<IScriptingManager>();
}

}  // namespace battle
