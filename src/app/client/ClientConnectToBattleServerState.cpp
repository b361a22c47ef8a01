#include "app/client/ClientConnectToBattleServerState.h"

#include "app/OfflineGameLoopManager.h"
#include "app/client/ClientBattleState.h"
#include "app/client/ClientLobbyState.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/process/FrameClock.h"
#include "engine/replication/RemoteCall.h"
#include "engine/tasks/FrameWaits.h"
#include "net/account/AccountManager.h"
#include "net/session/HandshakeMessages.h"

namespace app {

namespace {

const engine::Logger _logger = engine::Logger::Get("ClientConnectToBattleServerState");

core::ConfigVar* _confirmationTimeout;
core::ConfigVar* _maxConnectAttempts;
core::ConfigVar* _connectingTimeout;

// The newest that has come, and none stays.
template <class Message>
std::optional<Message> Take(engine::World& world) {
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
  if (!_mapToLoad.empty()) co_await GoToScene(_mapToLoad);
  if (_owner.PlayModeType() == net::PlayType::ClientAndServer) {
    auto& gameLoops = _owner.CurrentScope().Get<OfflineGameLoopManager>();
    if (!_mapToLoad.empty()) gameLoops.EnterServerBattleState();
    co_await gameLoops.WaitServerReadyForConnection();
  }
  const bool isConnected = co_await Connect();
  if (!isConnected) co_return Fail();
  const bool isAllowed = co_await SendAccountConnected();
  if (!isAllowed) co_return Fail();
  const bool hasMap = co_await LoadMap();
  if (!hasMap) co_return Fail();
  _owner.SetState(std::make_unique<ClientBattleState>(_owner, _connection, _sessionId));
}

engine::Task<bool> ClientConnectToBattleServerState::Connect() {
  _connection.Connect(_serverAddress);
  float connecting = 0;
  for (int32_t attempts = 0;;) {
    co_await engine::NextFrame();
    if (_connection.IsConnected()) co_return true;
    connecting += engine::FrameClock::Get().Delta();
    const bool isTooSlow = connecting > _connectingTimeout->FloatValue() && _connection.IsConnecting();
    if (!_connection.IsDisconnected() && !isTooSlow) continue;
    if (attempts++ == _maxConnectAttempts->IntValue()) co_return false;
    connecting = 0;
    _connection.Reconnect();
  }
}

engine::Task<bool> ClientConnectToBattleServerState::SendAccountConnected() {
  engine::World& world = _owner.World();
  engine::Call(world, net::AccountConnectedMessage::Create(_owner.GetAccountToken(), _sessionId), engine::ToServer());
  _logger.Info("AccountConnectedMessage has been sent");
  _owner.CurrentScope().Get<net::AccountManager>().OnAccountConnectedMessageSent();
  for (float left = _confirmationTimeout->FloatValue(); left > 0; left -= engine::FrameClock::Get().Delta()) {
    const auto confirmation = Take<net::AccountConnectedConfirmationMessage>(world);
    if (confirmation && !confirmation->IsSessionAllowed) _logger.Info("Session wasn't allowed by server");
    if (confirmation) co_return confirmation->IsSessionAllowed;
    co_await engine::NextFrame();
  }
  _logger.Error("Waited account connected confirmation too long");
  co_return false;
}

engine::Task<bool> ClientConnectToBattleServerState::LoadMap() {
  for (; _connection.IsConnected();) {
    const auto mapInfo = Take<net::MapInfoResponse>(_owner.World());
    if (mapInfo) {
      if (_owner.ThinClient()) co_return true;
      co_await GoToScene(mapInfo->MapName.ToString());
      ShowScene();
      co_return true;
    }
    co_await engine::NextFrame();
  }
  co_return false;
}

void ClientConnectToBattleServerState::Fail() {
  _dropConnectionOnLeave = true;
  _owner.SetState(_owner.ThinClient() ? nullptr : std::make_unique<ClientLobbyState>(_owner));
}

void ClientConnectToBattleServerState::Leave() {
  ClientState::Leave();
  if (_dropConnectionOnLeave) _connection.Disconnect();
}

}  // namespace app
