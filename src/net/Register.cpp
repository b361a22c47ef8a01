/*
 * Adds what this module offers to registries that the caller owns: types, config variables,
 * systems and message layouts. The functions keep no state and don't call each other.
 * RegisterConfigVars has to run before the classes it lists are used, since NetworkConfigurator
 * and AccountManager, for example, read their variables through pointers that are null until then.
 */
#include "net/Register.h"

#include "engine/entity/SystemRegistry.h"
#include "engine/types/TypeRegistry.h"
#include "net/NetworkConfigVars.h"
#include "net/NetworkConfigurator.h"
#include "net/account/AccountManager.h"
#include "net/api/SequentialHttpRequestSender.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/offline/OfflineLoginService.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/offline/OfflineMetaServerHttpApi.h"
#include "net/offline/handlers/OfflineAuthServiceHandler.h"
#include "net/rpc/RpcPacket.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/session/HandshakeMessages.h"
#include "net/session/SessionSettings.h"
#include "net/world/DestroyEntityAfter.h"
#include "net/world/EntitiesConfigurator.h"
#include "net/world/GhostCollectionHelper.h"
#include "net/world/GhostRelevancy.h"
#include "net/world/PhysicsConfigurator.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace net {

// Systems aren't listed here, as they go to a different registry in RegisterSystems.
void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("net");
  r.Add<GhostSpawnerBuffer, NetworkPrototype, DestroyEntityAfter>();
  r.Add<PlayerId, PlayerConnection, UnderPlayerControlTag, GhostIrrelevantCollection>();
}

// Each class registers its own variables, so a new variable needs a change here only when its
// class isn't listed yet. The offline classes register without any condition, whether or not the
// process plays offline.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  NetworkConfigVars::RegisterConfigVars(vars);
  NetworkConfigurator::RegisterConfigVars(vars);
  SequentialHttpRequestSender::RegisterConfigVars(vars);
  AccountManager::RegisterConfigVars(vars);
  MatchmakerManager::RegisterConfigVars(vars);
  SessionSettings::RegisterConfigVars(vars);
  EntitiesConfigurator::RegisterConfigVars(vars);
  PhysicsConfigurator::RegisterConfigVars(vars);
  OfflineMetaServer::RegisterConfigVars(vars);
  OfflineMetaServerHttpApi::RegisterConfigVars(vars);
  OfflineAuthServiceHandler::RegisterConfigVars(vars);
  OfflineLoginService::RegisterConfigVars(vars);
}

void RegisterSystems(engine::SystemRegistry& r) {
  r.Add<RpcCommandHandleSystemGroup, ClientRpcCommandHandleSystemGroup, ServerRpcCommandHandleSystemGroup>();
  r.Add<InputSystemGroup, ContextPreparationGroup, AfterGhostSpawnGroup, BeforePredictionSystemGroup>();
  r.Add<PredictionSystemGroup, BeforeFixedStepSimulationEntityCommandBufferSystem>();
  r.Add<BroadphaseBusySystemGroup, AfterPredictionSystemGroup>();
  r.Add<DestroyEntityAfterSystem>();
  r.Add<AcceptConnectionSystem, AccountConnectedMessageServerSystem>();
  r.Add<GhostRelevancyUpdateSystem, GhostConnectionPositionUpdateServerSystem>();
}

// Forwards to the owners of the messages, so a changed message is edited there and this list grows
// only with a new owner.
void RegisterLayouts(engine::LayoutRegistry& layouts) {
  RpcPacket::RegisterLayout(layouts);
  RegisterHandshakeLayouts(layouts);
}

}  // namespace net
