/*
 * Takes the server from waiting for a session to its battle, step by step over the frames. The
 * idle state's callback only records the session or its refusal; Update then runs the login and
 * passes the session on. The map state polls until the scene is loaded, then hands over to the
 * battle state. A refused session or a failed login ends the loop with exit code 1, while
 * exceptions from hosting or loading go to Fail.
 */
#include "app/server/ServerStates.h"

#include "app/server/ServerBattleState.h"
#include "app/server/ServerGameLoop.h"
#include "battle/client/loading/SceneManager.h"
#include "engine/base/Error.h"
#include "engine/scope/Scope.h"
#include "net/session/SessionSettings.h"

namespace app {

namespace {

const engine::Logger kIdleLog = engine::Logger::Get("ServerIdleState");

}  // namespace

ServerIdleState::ServerIdleState(ServerGameLoop& owner, OnActiveCallback onActiveCallback,
                                 std::function<engine::Task<bool>()> loginAsSessionServer)
    : _owner(owner),
      _onActiveCallback(std::move(onActiveCallback)),
      _loginAsSessionServer(std::move(loginAsSessionServer)),
      _jsonSerializer(owner.CurrentScope().Get<core::TypeResolver>()) {}

void ServerIdleState::Enter() {
  // Subscribes before ReadyForPlayers, so that a session that is activated at once isn't missed.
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
  _isRefused = !_activatedSession;
  if (_activatedSession && _owner.PlayModeType() == net::PlayType::Server) {
    const net::SessionInfo& info = _activatedSession->SessionInfo;
    kIdleLog.Info(
        "Session activated (SessionId={SessionId};MapName={MapName};PlayerLevel={PlayerLevel};"
        "PlayersCount={PlayersCount})",
        _activatedSession->SessionId, info.MapName, info.PlayerLevel, info.PlayersCount);
  }
}

void ServerIdleState::Update() {
  if (_isRefused) return _owner.End(1);
  if (!_activatedSession) return;
  if (!_loginTask) {
    _loginTask = _loginAsSessionServer();
  } else if (_loginTask.IsFinished()) {
    // Both members are emptied before the callback runs, so a callback that throws leaves no
    // session to be started again on the next Update.
    const engine::Task<bool> login = std::exchange(_loginTask, {});
    auto session = std::exchange(_activatedSession, std::nullopt);
    if (login.State() == engine::TaskState::Done && login.Result()) {
      try {
        _onActiveCallback(*std::move(session));
      } catch (const std::exception&) {
        _owner.Fail(std::current_exception());
      }
    } else {
      kIdleLog.Error("Can't login as session server");
      _owner.End(1);
    }
  }
}

// _mapName refers into the state's own _configuration, not into the parameter, so _configuration
// must stay declared before it.
ServerLoadMapState::ServerLoadMapState(ServerGameLoop& owner, net::ISessionServer::Configuration configuration)
    : _owner(owner), _configuration(std::move(configuration)), _mapName(_configuration.SessionInfo.MapName) {}

void ServerLoadMapState::Update() {
  auto& sceneManager = _owner.CurrentScope().Get<battle::SceneManager>();
  if (sceneManager.IsSceneLoaded(_mapName))
    return _owner.SetState(std::make_unique<ServerBattleState>(_owner, _configuration));
  if (_loading.State() == engine::TaskState::Failed) {
    try {
      // Result rethrows the exception of the load, and the exchange empties _loading so that the
      // same failure isn't reported twice.
      std::exchange(_loading, {}).Result();
    } catch (const std::exception&) {
      _owner.Fail(std::current_exception());
    }
  } else if (_loading.IsFinished() && !sceneManager.IsSwitching()) {  // a client of this process may be loading a scene
    // An empty _loading counts as finished, so the first load starts here too, as does a new one
    // if the last ended without the scene being loaded.
    _loading = sceneManager.LoadScene(_mapName, true, false);
  }
}

}  // namespace app
