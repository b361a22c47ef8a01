#pragma once

#include <optional>
#include <string_view>

#include "net/session/ISessionServer.h"

namespace core {
class ConfigVarManager;
class JsonSerializer;
}  // namespace core

// What a platform says about a session: ISessionServer::Settings.
namespace net::SessionSettings {

inline constexpr std::string_view SessionIdKey = "sessionId";
inline constexpr std::string_view ServerPlatformSessionIdKey = "serverPlatformSessionId";  // GameLift has to give it
inline constexpr std::string_view BuildIdKey = "buildId";              // every platform has to, but the null one
inline constexpr std::string_view SessionCookieKey = "sessionCookie";  // a SessionInfo as JSON as Base64
inline constexpr std::string_view PublicIpV4AddressKey = "publicIpV4Address";
inline constexpr std::string_view PublicUpdPortKey = "public-udp-port";

void RegisterConfigVars(core::ConfigVarManager& vars);

// Nothing, and an error in the log, when something is missing or can't be read.
std::optional<ISessionServer::Configuration> Read(const ISessionServer::Settings& settings,
                                                  SessionServerPlatform platform,
                                                  const core::JsonSerializer& jsonSerializer);

}  // namespace net::SessionSettings
