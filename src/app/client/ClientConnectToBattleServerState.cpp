/*
 * Takes a client from a server address into a raid as one coroutine: an optional scene load, the
 * connection, the account token and its confirmation, then the map name. The order matters,
 * because each step needs what the one before it established. The first obstacle ends the run and
 * returns the player to the lobby with a matching message. On success the connection passes to
 * ClientBattleState, while a failure or a map mismatch sets a flag that makes Leave close it.
 */
#include "app/client/ClientConnectToBattleServerState.h"

#include "app/OfflineGameLoopManager.h"
#include "app/client/ClientBattleState.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/process/FrameClock.h"
#include "engine/replication/RemoteCall.h"
#include "engine/tasks/FrameWaits.h"
#include "net/account/AccountManager.h"
#include "net/session/HandshakeMessages.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientConnectToBattleServerState");

core::ConfigVar* _confirmationTimeout;
core::ConfigVar* _maxConnectAttempts;
core::ConfigVar* _connectingTimeout;

// Returns the newest received message of this type, and removes all of them.
template <class Message>
std::optional<Message> Take(engine::World& world) {
  // Holds a copy, since the entities that carry the messages are destroyed before the return. Each
  // visited message overwrites the previous one; with none received the result stays empty.
  std::optional<Message> newest;
  const engine::EntityQuery received = world.NewQuery().All<Message, engine::ReceivedFrom>();
  Each(received, [&](engine::Entity entity) { newest = *world.Get<Message>(entity); });
  world.DestroyAll(received);
  return newest;
}

}  // namespace

void ClientConnectToBattleServerState::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_confirmationTimeout,
                         {"network.account_connected_confirmation_timeout", "10",
                          "AccountConnectedConfirmationMessage receiving from battle server timeout"});
  vars.RegisterConfigVar(_maxConnectAttempts, {"network.client_to_battle_max_connect_attempts", "5",
                                               "Max attempts to connect to battle server"});
  vars.RegisterConfigVar(_connectingTimeout, {"network.client_to_battle_connecting_timeout", "5",
                                              "How long we should wait in connecting state"});
}

engine::Task<> ClientConnectToBattleServerState::Run() {
  // A map known beforehand is loaded before connecting, so a slow load uses up none of the
  // timeouts below.
  if (!_mapToLoad.empty()) co_await GoToMap(_mapToLoad);
  // The server runs in this process too and must be ready first, or the connection attempts would
  // be spent on its startup.
  if (_owner.PlayModeType() == net::PlayType::ClientAndServer) {
    auto& gameLoops = _owner.CurrentScope().Get<OfflineGameLoopManager>();
    if (!_mapToLoad.empty()) gameLoops.EnterServerBattleState();
    co_await gameLoops.WaitServerReadyForConnection();
  }
  Obstacle obstacle = co_await Connect();
  if (obstacle == Obstacle::None) obstacle = co_await SendAccountConnected();
  if (obstacle != Obstacle::None) co_return Fail(obstacle);
  const std::string map = co_await ReceiveMapName();
  // An empty name stands for both a timeout and a lost connection.
  if (map.empty()) co_return Fail(Obstacle::NoAnswer);
  if (HasOtherMap(map)) co_return ConnectAnew(map);
  if (!_owner.ThinClient()) co_await GoToMap(map);
  _owner.SetState(std::make_unique<ClientBattleState>(_owner, _connection, _sessionId));
}

auto ClientConnectToBattleServerState::Connect() -> engine::Task<Obstacle> {
  _connection.Connect(_serverAddress);
  float connecting = 0;
  // Counts reconnections, not tries: with a limit of 5, attempts passes the check at 0 to 4 and
  // fails at 5, so there are six tries including the first. With 0 the first failed try is final.
  for (int32_t attempts = 0;;) {
    // Every pass yields here, also after the continue below, so waiting never blocks the frame.
    co_await engine::NextFrame();
    if (_connection.IsConnected()) co_return Obstacle::None;
    const auto* lost = _owner.World().Get<engine::Disconnected>(_connection.GetConnection());
    // Another try would meet the same protocol, so this skips the remaining attempts.
    if (lost && lost->reason == engine::DisconnectReason::Protocol) co_return Obstacle::OtherVersion;
    // Also limits the time of each attempt: a server can accept a connection and then never identify itself.
    connecting += engine::FrameClock::Get().Delta();
    if (!_connection.IsDisconnected() && connecting <= _connectingTimeout->FloatValue()) continue;
    if (attempts++ == _maxConnectAttempts->IntValue()) co_return Obstacle::NoAnswer;
    connecting = 0;
    _connection.Reconnect();
  }
}

auto ClientConnectToBattleServerState::SendAccountConnected() -> engine::Task<Obstacle> {
  engine::World& world = _owner.World();
  engine::Call(world, net::AccountConnectedMessage::Create(_owner.GetAccountToken(), _sessionId), engine::ToServer());
  kLog.Info("AccountConnectedMessage has been sent");
  _owner.CurrentScope().Get<net::AccountManager>().OnAccountConnectedMessageSent();
  // Looks before it waits, and subtracts the frame just waited. With 10 and frames of 0.5 it looks
  // 20 times.
  for (float left = _confirmationTimeout->FloatValue(); left > 0; left -= engine::FrameClock::Get().Delta()) {
    const auto confirmation = Take<net::AccountConnectedConfirmationMessage>(world);
    if (confirmation && !confirmation->IsSessionAllowed) kLog.Info("Session wasn't allowed by server");
    if (confirmation) co_return confirmation->IsSessionAllowed ? Obstacle::None : Obstacle::Refusal;
    co_await engine::NextFrame();
  }
  kLog.Error("Waited account connected confirmation too long");
  co_return Obstacle::NoAnswer;
}

engine::Task<std::string> ClientConnectToBattleServerState::ReceiveMapName() {
  // Gives up early when the connection drops, unlike the wait for the confirmation.
  for (float left = _confirmationTimeout->FloatValue(); left > 0 && _connection.IsConnected();
       left -= engine::FrameClock::Get().Delta()) {
    const auto mapInfo = Take<net::MapInfoResponse>(_owner.World());
    if (mapInfo) co_return mapInfo->MapName.ToString();
    co_await engine::NextFrame();
  }
  co_return std::string();
}

// True only if a scene of type Map with a different name is loaded. With no scene, or one of
// another type, Run can go to the server's map over the present connection.
bool ClientConnectToBattleServerState::HasOtherMap(const std::string& map) const {
  const auto& scenes = _owner.CurrentScope().Get<battle::SceneManager>();
  const battle::Scene* scene = _owner.ThinClient() ? nullptr : scenes.CurrentScene();
  return scene && scene->Name != map && scenes.GetSceneType(*scene) == battle::SceneType::Map;
}

// Passes on the server's map, so the next state loads it before connecting and HasOtherMap is then
// false unless the server has changed maps again.
void ClientConnectToBattleServerState::ConnectAnew(const std::string& map) {
  kLog.Info("The battle server plays another map: {MapName}", map);
  // Must precede the state change, because Leave reads it.
  _dropConnectionOnLeave = true;
  _owner.SetState(nullptr);  // first, since the next state needs the new world
  _owner.SetState(std::make_unique<ClientConnectToBattleServerState>(_owner, _serverAddress, map, _sessionId));
}

// Every obstacle without a message of its own is reported as a missing answer.
void ClientConnectToBattleServerState::Fail(Obstacle obstacle) {
  const auto& constants = *battle::LocalizationConstantsAsset::Instance();
  HandleFailure(obstacle == Obstacle::Refusal        ? constants.RaidEntryRefused
                : obstacle == Obstacle::OtherVersion ? constants.RaidServerHasOtherVersion
                                                     : constants.RaidServerDoesNotAnswer);
}

void ClientConnectToBattleServerState::HandleFailure(const battle::MessageBoxConfiguration& message) {
  _dropConnectionOnLeave = true;
  ReturnToLobby(message);
}

void ClientConnectToBattleServerState::Leave() {
  ClientState::Leave();
  // Not on success, where the battle state goes on using the connection.
  if (_dropConnectionOnLeave) _connection.Disconnect();
}

}  // namespace app
