#pragma once

#include <optional>
#include <string_view>

#include "net/session/ISessionServer.h"

namespace core {
class ConfigVarManager;
class JsonSerializer;
}  // namespace core

// Reads the settings that a platform gives for a session (ISessionServer::Settings).
namespace net::SessionSettings {

inline constexpr std::string_view SessionIdKey = "sessionId";
inline constexpr std::string_view ServerPlatformSessionIdKey = "serverPlatformSessionId";  // required from GameLift
inline constexpr std::string_view BuildIdKey = "buildId";  // required from every platform except the null one
inline constexpr std::string_view SessionCookieKey = "sessionCookie";  // a SessionInfo as JSON in Base64
inline constexpr std::string_view PublicIpV4AddressKey = "publicIpV4Address";
inline constexpr std::string_view PublicUpdPortKey = "public-udp-port";

void RegisterConfigVars(core::ConfigVarManager& vars);

// Nothing, with an error in the log, when a setting is missing or can't be read.
std::optional<ISessionServer::Configuration> Read(const ISessionServer::Settings& settings,
                                                  SessionServerPlatform platform,
                                                  const core::JsonSerializer& jsonSerializer);

}  // namespace net::SessionSettings
