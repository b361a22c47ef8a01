/*
 * Turns a platform's text settings into a Configuration, or refuses them with an error in the log.
 * Read checks one setting after another and stops at the first failure, so the log names one
 * problem at a time. The session cookie comes last: it is decoded from Base64, parsed as JSON and
 * then changed by the override variables.
 */
#include "net/session/SessionSettings.h"

#include "core/config/ConfigVarManager.h"
#include "core/serial/Serializer.h"
#include "engine/base/Encoding.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"

namespace net::SessionSettings {

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerIdleState");

// Both pointers are filled by RegisterConfigVars, which must run before Read, because ReadCookie
// dereferences them.
core::ConfigVar* _overridePlayerLevel;
core::ConfigVar* _overridePlayersCount;

// Returns the setting, or an empty text when it is missing or blank.
std::string Get(const ISessionServer::Settings& settings, std::string_view key) {
  const std::string* value = settings.Find(key);
  // Blanks are trimmed only for the test. A value with content is returned as it came, with its
  // outer blanks.
  return value && !engine::TrimBlanks(*value).empty() ? *value : std::string();
}

void Override(int32_t& value, const core::ConfigVar& with, std::string_view name) {
  // Zero and negative values mean no override, as does the default of -1. With the variable at 5,
  // a level of 1 becomes 5; with -1 it stays 1.
  if (with.IntValue() <= 0) return;
  kLog.Info("Session {Name}: {OldValue} overwritten to: {NewValue}", name, value, with.IntValue());
  value = with.IntValue();
}

// Lets a check log its reason and leave in one statement: the returned nullopt converts to the
// optional type of either caller.
std::nullopt_t Refuse(std::string_view why) {
  kLog.Error(why);
  return std::nullopt;
}

std::optional<SessionInfo> ReadCookie(const std::string& cookie, const core::JsonSerializer& jsonSerializer) {
  const std::optional<std::vector<uint8_t>> bytes = engine::FromBase64(cookie);
  if (!bytes) return Refuse("Invalid Base64 string.");
  SessionInfo info;
  if (!jsonSerializer.Deserialize(*bytes, info)) return Refuse("Can't deserialize session info");
  // The overrides must follow Deserialize, which would otherwise replace them with the values of
  // the cookie.
  Override(info.PlayerLevel, *_overridePlayerLevel, "PlayerLevel");
  Override(info.PlayersCount, *_overridePlayersCount, "PlayersCount");
  return info;
}

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_overridePlayerLevel, {"game.session_server.override_player_level", "-1",
                                                "Override PlayerLevel reported to session server"});
  vars.RegisterConfigVar(_overridePlayersCount, {"game.session_server.override_players_count", "-1",
                                                 "Override PlayersCount reported to session server"});
}

std::optional<ISessionServer::Configuration> Read(const ISessionServer::Settings& settings,
                                                  SessionServerPlatform platform,
                                                  const core::JsonSerializer& jsonSerializer) {
  std::string configSettings;
  for (const auto& [name, value] : settings) configSettings += name + '=' + value + ';';
  kLog.Debug("Activating server (configSettings=({configSettings}))", configSettings);

  ISessionServer::Configuration configuration{.SessionId = Get(settings, SessionIdKey),
                                              .ServerPlatformSessionId = Get(settings, ServerPlatformSessionIdKey),
                                              .BuildId = Get(settings, BuildIdKey),
                                              .ServerPlatform = platform};
  // The text is kept beside the parsed number so that the error can show what was received.
  const std::string port = Get(settings, PublicUpdPortKey);
  const std::optional<int32_t> portNumber = engine::ParseInt32(port);
  if (!portNumber) {
    kLog.Error("Server activated without upd port (updPort={updPort})", port);
    return std::nullopt;
  }
  configuration.SessionServerInformationDto = {Get(settings, PublicIpV4AddressKey), *portNumber};
  if (configuration.SessionServerInformationDto.IpV4Address.empty())
    return Refuse("Server activated without public ip");
  if (configuration.SessionId.empty()) return Refuse("Server activated without session id");
  // Only GameLift is refused here. For other platforms the server goes on, so users of the
  // configuration must expect an empty ServerPlatformSessionId.
  if (configuration.ServerPlatformSessionId.empty()) {
    constexpr std::string_view kText = "Server activated without server platform session id";
    if (platform == SessionServerPlatform::GameLift) return Refuse(kText);
    kLog.Info(kText);
  }
  // The null server sends no build id, so BuildId is empty in its sessions.
  if (configuration.BuildId.empty() && platform != SessionServerPlatform::Null)
    return Refuse("Server activated without build id");
  const std::string cookie = Get(settings, SessionCookieKey);
  if (cookie.empty()) return Refuse("Server activated without session info");
  const std::optional<SessionInfo> info = ReadCookie(cookie, jsonSerializer);
  // ReadCookie has already logged the reason.
  if (!info) return std::nullopt;
  configuration.SessionInfo = *info;
  return configuration;
}

}  // namespace net::SessionSettings
