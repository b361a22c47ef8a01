/*
 * Registers the agents manager with a scope builder, using a factory that takes the manager's
 * dependencies from the scope.
 */
#include "ai/agents/AgentServices.h"

#include "battle/raid/scripting/SessionBlackboardManager.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/scope/ScopeBuilder.h"

namespace ai {

void AddAgents(engine::ScopeBuilder& builder, AIAgentsManager::Mode mode) {
  // The mode is captured by value, because the factory can run after AddAgents has returned.
  builder
      .Make<AIAgentsManager>([mode](engine::Scope& scope) {
        return std::make_unique<AIAgentsManager>(
            scope, scope.Get<battle::BattleSession>(), scope.Get<core::EventManager>(), scope.Get<INavmeshState>(),
            scope.Get<IInfluenceMapManager>(), scope.Get<battle::SessionBlackboardManager>(),
            scope.Get<items::IGameplayConstantsDataRepository>(), scope.Get<IAiBehaviorScriptDataRepository>(), mode);
      })
      .As<battle::IAIAgentsManager>()
      .EntryPoint();
}

}  // namespace ai
