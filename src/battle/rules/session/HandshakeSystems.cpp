/*
 * Takes a connection into the raid and handles a player's leaving it. The server sends each
 * accepted connection the name of the scene, and later answers its ready request with a new
 * character or the one the player already has, then marks the connection as in game. Clients hand
 * that answer to a callback, and drop a player's items when told that he has escaped. Remote calls
 * arrive as entities, which stay in their query until a system destroys them. Changes made through
 * Commands() are queued, so an update doesn't yet see its own.
 */
#include "battle/rules/session/HandshakeSystems.h"

#include <algorithm>
#include <vector>

#include "battle/client/loading/SceneManager.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RemoteCall.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentUtils.h"
#include "meta/session/SessionEvents.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/world/GhostRelevancy.h"

namespace battle {

using engine::Entity;
using engine::WorldKind;

namespace {

const engine::Logger kReadyLog = engine::Logger::Get("ReadyForBattleRequestServerSystem");
const engine::Logger kEscapeLog = engine::Logger::Get("EscapeFromBattleMessageHandleSystem");

// Shared by the two client systems, which run in thin clients as well as in full ones.
void OnClients(engine::SystemPlace& p) {
  p.In("ClientRpcCommandHandleSystemGroup").On(WorldKind::Client, WorldKind::ThinClient);
}

}  // namespace

void MapInfoResponseServerSystem::Describe(engine::TypeBuilder<MapInfoResponseServerSystem>& t) {
  t.Base<engine::System>();
}
void MapInfoResponseServerSystem::Place(engine::SystemPlace& p) {
  p.In("ServerRpcCommandHandleSystemGroup").On(WorldKind::Server);
}

void MapInfoResponseServerSystem::OnCreate() {
  // Leaving out HandledTag is what makes the answer go out once: OnUpdate tags each connection
  // that it serves.
  _connections =
      NewQuery().All<engine::NetworkId, engine::ConnectionStream, net::AcceptedConnection>().None<HandledTag>();
}

void MapInfoResponseServerSystem::OnUpdate() {
  const Scene* scene = _sceneManager ? _sceneManager->CurrentScene() : nullptr;
  // Without a scene no connection is tagged, so those that come early stay in the query and are
  // served in the first update that has a scene.
  if (!scene) return;
  Each(_connections, [&](Entity connection) {
    Commands().Add(connection, HandledTag());
    net::MapInfoResponse response;
    response.MapName.AssignCut(scene->Name);
    engine::Call(Commands(), response, engine::To(connection));
  });
}

void ReadyForBattleRequestServerSystem::Describe(engine::TypeBuilder<ReadyForBattleRequestServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ReadyForBattleRequestServerSystem::Place(engine::SystemPlace& p) {
  p.In("ServerRpcCommandHandleSystemGroup").On(WorldKind::Server).NeedsServices();
}

// Has to run before the first request is handled, since Handle uses both pointers without a check.
void ReadyForBattleRequestServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}

void ReadyForBattleRequestServerSystem::OnCreate() {
  _requests = NewQuery().All<net::ReadyForBattleRequest, engine::ReceivedFrom>();
}

void ReadyForBattleRequestServerSystem::OnUpdate() {
  std::vector<Entity> heard;
  Each(_requests, [&](Entity request) {
    const Entity connection = GetWorld().Get<engine::ReceivedFrom>(request)->connection;
    // The first request's changes are still queued here, so a second one would find the same
    // SpawnPointLink and still no character, and would spawn again. With requests from connections
    // 4, 4 and 6, the second is destroyed, and 4 and 6 are handled once each.
    if (std::ranges::find(heard, connection) != heard.end()) return Commands().Destroy(request);
    heard.push_back(connection);
    Handle(request, connection);
  });
}

// Answers a request, drops it or leaves it waiting. It is dropped when the connection has ended or
// belongs to no player. A known player with neither a character nor a SpawnPointLink keeps the
// request, and OnUpdate tries it again in each update until one of the two is there.
void ReadyForBattleRequestServerSystem::Handle(Entity request, Entity connection) {
  engine::World& world = GetWorld();
  if (!world.Has<engine::NetworkId>(connection)) return Commands().Destroy(request);  // the connection has ended
  Commands().AddList<net::GhostIrrelevantCollection>(connection);
  const int32_t playerId = _battleSession->FindPlayerIdByConnection(connection);
  if (playerId == -1) {
    kReadyLog.Error("Can't find player for connection {ConnectionId}", connection.index);
    return Commands().Destroy(request);
  }
  const Entity character = _battleSession->GetPlayerEntity(playerId);
  if (!character && !world.Has<SpawnPointLink>(connection))
    return kReadyLog.Info("Connection {ConnectionId} has no spawn point request", connection.index);

  // Not earlier, because the return above relies on the request staying in the world.
  Commands().Destroy(request);
  net::ReadyForBattleResponse response;
  if (character) {
    TakeOverCharacter(connection, character);
    // The player goes on looking where his character does.
    if (const auto* commands = world.Get<CharacterCommands>(character))
      response = {.SpawnYaw = commands->CurrentCommands.LookYaw, .SpawnPitch = commands->CurrentCommands.LookPitch};
  } else {
    response = SpawnCharacter(connection, playerId);
  }
  engine::Call(Commands(), response, engine::To(connection));
  Commands().Add(connection, engine::InGame());
  // A world without a game mode skips this call; the event after it is published either way, for
  // new and returning players alike.
  const auto* accessPoint = world.Single<GameModeAccessPoint>();
  if (accessPoint && accessPoint->GameMode) accessPoint->GameMode->HandlePlayerReadyForBattle(playerId);
  _eventManager->Publish(meta::ReadyForBattleEventArgs(playerId, false));
}

// Queues a request for the character, which therefore doesn't exist yet on return, and gives back
// the look angles for the answer. The connection must have a SpawnPointLink, as Handle has made
// sure.
net::ReadyForBattleResponse ReadyForBattleRequestServerSystem::SpawnCharacter(Entity connection, int32_t playerId) {
  // Copied and then taken off the connection, so that one link leads to one character.
  const SpawnPointLink link = *GetWorld().Get<SpawnPointLink>(connection);
  Commands().Remove<SpawnPointLink>(connection);
  // A linked entity counts more than the stored position and rotation, which are used only when
  // the link names no entity.
  const engine::Pose pose = link.Entity ? PoseOf(GetWorld(), link.Entity) : engine::Pose{link.Position, link.Rotation};
  Commands().Add(Commands().Create(),
                 CharacterSpawnRequest{.ConnectionEntity = connection,
                                       .TemplateId = _battleSession->GetCharacterPlatformId(playerId),
                                       .PlayerId = playerId,
                                       .Position = pose.position,
                                       .Rotation = pose.rotation});
  kReadyLog.Info("New player CharacterSpawnRequest has been requested (HUMAN;PlayerId={PlayerId};Position={Position})",
                 playerId, pose.position);
  // The angles come from the same rotation as the spawn request, so the player starts out looking
  // the way the character is turned. Yaw is the turn about y and pitch the turn about x: angles of
  // x = 10 and y = 90 give SpawnPitch 10 and SpawnYaw 90.
  const engine::Vec3 angles = EulerAngles(pose.rotation);
  return {.SpawnYaw = angles.y, .SpawnPitch = angles.x};
}

// Ties both sides together: the character's owner becomes this connection's network id, and the
// connection's commands are aimed at the character. The connection must still have its NetworkId,
// which Handle checks first.
void ReadyForBattleRequestServerSystem::TakeOverCharacter(Entity connection, Entity character) {
  SetCharacterOwner(Commands(), GetWorld(), character, GetWorld().Get<engine::NetworkId>(connection)->value);
  Commands().Add(connection, engine::CommandTarget{character});
  Commands().Add(connection, engine::ConnectionPosition());  // the position of the character from now on
}

void ReadyForBattleResponseClientSystem::Describe(engine::TypeBuilder<ReadyForBattleResponseClientSystem>& t) {
  t.Base<engine::System>();
}
void ReadyForBattleResponseClientSystem::Place(engine::SystemPlace& p) {
  OnClients(p);
}

void ReadyForBattleResponseClientSystem::OnCreate() {
  _responses = NewQuery().All<net::ReadyForBattleResponse, engine::ReceivedFrom>();
}

void ReadyForBattleResponseClientSystem::OnUpdate() {
  // Until an action is set the responses aren't touched, so an early one waits and is passed on in
  // the first update after that.
  if (!_onReadyForBattle) return;
  Each(_responses, [this](Entity response) {
    // Destroying is only queued, so the response can still be read for the call below.
    Commands().Destroy(response);
    _onReadyForBattle(*GetWorld().Get<net::ReadyForBattleResponse>(response));
  });
}

void EscapeFromBattleMessageHandleSystem::Describe(engine::TypeBuilder<EscapeFromBattleMessageHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void EscapeFromBattleMessageHandleSystem::Place(engine::SystemPlace& p) {
  OnClients(p);
  p.NeedsServices();
}

void EscapeFromBattleMessageHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void EscapeFromBattleMessageHandleSystem::OnCreate() {
  _messages = NewQuery().All<net::EscapeFromBattleMessage, engine::ReceivedFrom>();
}

// The character is tagged even if the player has no known equipment; the rest is skipped then. The
// items leave the items manager before the session forgets the equipment, because Erase needs the
// equipment to find them.
void EscapeFromBattleMessageHandleSystem::OnUpdate() {
  Each(_messages, [this](Entity message) {
    const int32_t playerId = GetWorld().Get<net::EscapeFromBattleMessage>(message)->PlayerId;
    Commands().Destroy(message);
    if (const Entity character = _battleSession->GetPlayerEntity(playerId)) Commands().Add(character, IsEscapedTag());
    const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
    if (!equipment) return;
    // Kept for the log line, which comes after the equipment has been removed.
    const core::UniqueId equipmentId = equipment->Id();
    // Operations that still wait for an answer couldn't be taken back without the equipment.
    if (playerId == _battleSession->GetLocalPlayerId()) _battleSession->ItemsOperationProcessor().Abort({});
    items::EquipmentUtils::Erase(*equipment, _battleSession->ItemsManager());
    _battleSession->RemovePlayerEquipment(playerId);
    kEscapeLog.Info("Removed equipment {EquipmentId} from items manager", equipmentId);
  });
}

}  // namespace battle
