/*
 * Takes one registry after another through the libraries of the program, so that they add their
 * systems, replication layouts, config variables or repositories. A library appears only where it
 * has something to add: cheats, for instance, has config variables and repositories here but no
 * systems. The config variables of the app itself come last, gathered from its own states.
 */
#include "app/Register.h"

#include "ai/Register.h"
#include "app/client/ClientBattleState.h"
#include "app/client/ClientConnectToBattleServerState.h"
#include "app/client/ClientShelterState.h"
#include "app/client/ClientStates.h"
#include "app/client/ContentUpdater.h"
#include "app/server/ServerBattleState.h"
#include "battle/raid/Register.h"
#include "cheats/Register.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/RepositoryList.h"
#include "engine/bridge/Register.h"
#include "engine/entity/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/replication/ReplicationSystems.h"
#include "items/Register.h"
#include "meta/Register.h"
#include "net/Register.h"
#include "ui/Register.h"

namespace app {

void RegisterSystems(engine::SystemRegistry& r) {
  engine::RegisterPhysicsSystems(r);
  engine::RegisterReplicationSystems(r);
  engine::RegisterBridgeSystems(r);
  net::RegisterSystems(r);
  battle::RegisterSystems(r);
  ai::RegisterSystems(r);
  ui::RegisterSystems(r);
}

void RegisterReplication(engine::World& world) {
  // Layouts are kept by the world and not by the process, so what one world has learned here
  // doesn't help the next one.
  net::RegisterLayouts(world.Net().Layouts());
  battle::RegisterLayouts(world.Net().Layouts());
  battle::AddReplicaTemplates(world);
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVarsFromAssembly("core", core::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("items", items::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("meta", meta::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("net", net::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("battle", battle::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("ai", ai::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("cheats", cheats::RegisterConfigVars);
  vars.RegisterConfigVarsFromAssembly("ui", ui::RegisterConfigVars);
  // The app has no function that gathers its variables, so this lambda does it. A class with new
  // variables needs a line here: ClientBattleState, for one, reads its variables through pointers
  // that stay null until this has run.
  vars.RegisterConfigVarsFromAssembly("app", [](core::ConfigVarManager& appVars) {
    ClientLogoScreenState::RegisterConfigVars(appVars);
    ClientContentUpdaterFactory::RegisterConfigVars(appVars);
    ClientBattleState::RegisterConfigVars(appVars);
    ClientConnectToBattleServerState::RegisterConfigVars(appVars);
    ClientShelterState::RegisterConfigVars(appVars);
    ServerBattleState::RegisterConfigVars(appVars);
  });
}

void RegisterRepositories(engine::ScopeBuilder& builder) {
  // One list serves all libraries and writes to the caller's builder, so the repositories end up
  // in the scope that is built from it.
  core::RepositoryList repositories(builder);
  core::RegisterRepositories(repositories);
  items::RegisterRepositories(repositories);
  meta::RegisterRepositories(repositories);
  battle::RegisterRepositories(repositories);
  ai::RegisterRepositories(repositories);
  cheats::RegisterRepositories(repositories);
  ui::RegisterRepositories(repositories);
}

}  // namespace app
