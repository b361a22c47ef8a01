/*
 * Acts as the hosting platform inside the process. ReadyForPlayers starts a task that logs in,
 * waits until the login has finished and then raises the active event. The event carries text
 * settings in the form that SessionSettings::Read parses, so a subscriber can treat them like
 * those of a real platform. Callbacks must be subscribed before that moment to receive it.
 */
#include "net/session/NullSessionServer.h"

#include <algorithm>

#include "engine/base/Encoding.h"
#include "engine/log/Log.h"
#include "engine/tasks/FrameWaits.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/NetworkConfigVars.h"
#include "net/session/SessionSettings.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("NullSessionServer");

}

void NullSessionServer::Start(bool) {
  kLog.Info("Server started");
  _playersCount = 0;
}

void NullSessionServer::ReadyForPlayers() {
  kLog.Info("Ready for players");
  // Doesn't wait for the activation, which can go on over several frames.
  Activate();
}

engine::Task<> NullSessionServer::Activate() {
  kLog.Info("Server is active");
  // The result of this login doesn't matter: the server logs in again for its session, and checks that login.
  const engine::Task<> login = _authServiceSender.LoginAsSessionServer(NetworkConfigVars::SessionServerKey());
  while (!login.IsFinished()) co_await engine::NextFrame();

  // MapName stays empty. The two numbers reach the configuration as they are, unless the override
  // variables in SessionSettings replace them.
  const SessionInfo info{.PlayerLevel = 1, .PlayersCount = 1};
  Settings settings;
  // No build id and no platform session id are set: SessionSettings::Read lets both be absent for
  // the Null platform.
  settings.Set(std::string(SessionSettings::SessionIdKey), SessionInfo::MakeSessionId());
  settings.Set(std::string(SessionSettings::SessionCookieKey), engine::ToBase64(_jsonSerializer.Serialize(info)));
  settings.Set(std::string(SessionSettings::PublicIpV4AddressKey), NetworkConfigVars::NullSessionServerAddress());
  settings.Set(std::string(SessionSettings::PublicUpdPortKey), NetworkConfigVars::NullSessionServerPort());
  _onActive.Raise(settings, SessionServerPlatform::Null);
}

void NullSessionServer::Shutdown() {
  kLog.Info("Shutting down Null session server process");
}

void NullSessionServer::OnPlayerAdded(std::string_view sessionServerAccountId) {
  kLog.Info("Player added {sessionServerAccountId}", sessionServerAccountId);
  ++_playersCount;
}

void NullSessionServer::OnPlayerRemoved(std::string_view sessionServerAccountId) {
  kLog.Info("Player removed {sessionServerAccountId}", sessionServerAccountId);
  // Stops at 0: a removal without an earlier addition leaves 0 instead of -1, so the next addition
  // counts as 1.
  _playersCount = std::max(_playersCount - 1, 0);
}

void NullSessionServer::OnPlayerCompletedSession(std::string_view sessionServerAccountId) {
  kLog.Info("Player completed session (sessionServerAccountId={sessionServerAccountId})", sessionServerAccountId);
}

}  // namespace net
