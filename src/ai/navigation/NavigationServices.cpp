/*
 * Registers the navigation services in a scope and, once it is built, hands them to scripts and to
 * the context of the bots. Both receivers are optional, and areas reach the scripts even where no
 * bots are managed.
 */
#include "ai/navigation/NavigationServices.h"

#include "ai/agents/AIAgentsManager.h"
#include "ai/navigation/AreaManager.h"
#include "ai/navigation/InfluenceMapManager.h"
#include "ai/navigation/NavmeshManager.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "engine/entity/World.h"
#include "engine/scope/ScopeBuilder.h"

namespace ai {

void AddNavigation(engine::ScopeBuilder& builder) {
  builder.Single<AreaManager, engine::World>().EntryPoint();
  builder.Single<NavmeshManager, engine::World>().As<INavmeshState>().EntryPoint();
  builder.OnBuilt([](engine::Scope& scope) {
    if (auto* scripts = scope.TryGet<battle::SessionServerScriptingContext>())
      scripts->RegisterInstance(&scope.Get<AreaManager>());
    auto* agents = scope.TryGet<AIAgentsManager>();
    if (!agents) return;
    agents->Context().RegisterInstance(&scope.Get<AreaManager>());
    agents->Context().RegisterInstance(&scope.Get<NavmeshManager>());
  });
}

void AddInfluenceMaps(engine::ScopeBuilder& builder) {
  // Both interfaces lead to the same manager, so battle code and bots share its requests.
  builder.Single<InfluenceMapManager>().As<IInfluenceMapManager>().As<battle::IInfluenceMapManager>().EntryPoint();
}

}  // namespace ai
