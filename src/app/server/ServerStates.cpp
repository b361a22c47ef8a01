#include "app/server/ServerStates.h"

#include "app/server/ServerGameLoop.h"
#include "battle/scenes/SceneManager.h"
#include "battle/session/HandshakeSystems.h"
#include "engine/base/Error.h"
#include "engine/scope/Scope.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/session/SessionSettings.h"
#include "net/time/GameTime.h"

namespace app {

namespace {

const engine::Logger _idleLogger = engine::Logger::Get("ServerIdleState");
const engine::Logger _battleLogger = engine::Logger::Get("ServerBattleState");

}  // namespace

ServerIdleState::ServerIdleState(ServerGameLoop& owner, OnActiveCallback onActiveCallback,
                                 std::function<engine::Task<>()> loginAsSessionServer)
    : _owner(owner),
      _onActiveCallback(std::move(onActiveCallback)),
      _loginAsSessionServer(std::move(loginAsSessionServer)),
      _jsonSerializer(owner.CurrentScope().Get<core::TypeResolver>()) {}

void ServerIdleState::Enter() {
  _listening = _owner.SessionServer().OnActiveCallback(
      [this](const net::ISessionServer::Settings& settings, net::SessionServerPlatform platform) {
        OnSessionServerActive(settings, platform);
      });
  _owner.SessionServer().ReadyForPlayers();
}

void ServerIdleState::Leave() {
  _listening.End();
}

void ServerIdleState::OnSessionServerActive(const net::ISessionServer::Settings& configSettings,
                                            net::SessionServerPlatform serverPlatform) {
  _activatedSession = net::SessionSettings::Read(configSettings, serverPlatform, _jsonSerializer);
  if (!_activatedSession) {
    _owner.SetState(nullptr);
  } else if (_owner.PlayModeType() == net::PlayType::Server) {
    const net::SessionInfo& info = _activatedSession->SessionInfo;
    _idleLogger.Info(
        "Session activated (SessionId={SessionId};MapName={MapName};PlayerLevel={PlayerLevel};"
        "PlayersCount={PlayersCount})",
        _activatedSession->SessionId, info.MapName, info.PlayerLevel, info.PlayersCount);
  }
}

void ServerIdleState::Update() {
  if (!_activatedSession) return;
  if (!_loginTask) {
    _loginTask = _loginAsSessionServer();
  } else if (_loginTask.IsFinished()) {
    const bool isLoggedIn = std::exchange(_loginTask, {}).State() == engine::TaskState::Done;
    auto session = std::exchange(_activatedSession, std::nullopt);
    if (isLoggedIn) {
      _onActiveCallback(*std::move(session));
    } else {
      _idleLogger.Error("Can't login as session server");
      _owner.SetState(nullptr);
    }
  }
}

ServerLoadMapState::ServerLoadMapState(ServerGameLoop& owner, net::ISessionServer::Configuration configuration)
    : _owner(owner), _configuration(std::move(configuration)), _mapName(_configuration.SessionInfo.MapName) {}

void ServerLoadMapState::Enter() {
  auto& sceneManager = _owner.CurrentScope().Get<battle::SceneManager>();
  if (sceneManager.IsSceneLoaded(_mapName)) return;
  if (!sceneManager.Descriptions().Find(_mapName)) return _owner.Fail(engine::Error("There is no map " + _mapName));
  sceneManager.LoadScene(_mapName, true, false);
}

void ServerLoadMapState::Update() {
  if (_owner.CurrentScope().Get<battle::SceneManager>().IsSceneLoaded(_mapName))
    _owner.SetState(std::make_unique<ServerBattleState>(_owner, _configuration));
}

void ServerBattleState::Enter() {
  engine::World& world = _owner.World();
  world.SetSingle(net::GlobalGameTime());
  world.Find<battle::MapInfoResponseServerSystem>()->SetSceneManager(
      &_owner.CurrentScope().Get<battle::SceneManager>());
  world.Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
      [](const std::string&, engine::Entity) { return net::AccountConnectedStatus::Allowed; });
  _owner.BattleConnectionListener().Listen();
  _isListening = true;
  _battleLogger.Info("The battle has begun ({Configuration})", _configuration);
}

}  // namespace app
