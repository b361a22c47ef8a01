#include "net/Register.h"

#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"
#include "net/NetworkConfigVars.h"
#include "net/session/SessionSettings.h"
#include "net/world/DestroyEntityAfter.h"
#include "net/world/EntitiesConfigurator.h"
#include "net/world/GhostCollectionHelper.h"
#include "net/world/SystemGroups.h"

namespace net {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("net");
  r.Add<GhostSpawnerBuffer, NetworkPrototype, DestroyEntityAfter>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  NetworkConfigVars::RegisterConfigVars(vars);
  SessionSettings::RegisterConfigVars(vars);
  EntitiesConfigurator::RegisterConfigVars(vars);
}

void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<RpcCommandHandleSystemGroup, ClientRpcCommandHandleSystemGroup, ServerRpcCommandHandleSystemGroup>();
  r.Add<InputSystemGroup, ContextPreparationGroup, AfterGhostSpawnGroup, BeforePredictionSystemGroup>();
  r.Add<PredictionSystemGroup, BeforeFixedStepSimulationEntityCommandBufferSystem>();
  r.Add<BroadphaseBusySystemGroup, AfterPredictionSystemGroup>();
  r.Add<DestroyEntityAfterSystem>();
}

}  // namespace net
