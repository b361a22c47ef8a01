/*
 * Names the fields of SessionInfo for the type system, makes session ids and writes session data
 * as one line of text.
 */
#include "net/session/ISessionServer.h"

#include "core/values/UniqueId.h"
#include "engine/base/TextFormat.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "net/NetworkConfigVars.h"

namespace net {

void SessionInfo::Describe(engine::TypeBuilder<SessionInfo>& t) {
  t.Field("MapName", &SessionInfo::MapName);
  t.Field("PlayerLevel", &SessionInfo::PlayerLevel);
  t.Field("PlayersCount", &SessionInfo::PlayersCount);
}

std::string SessionInfo::MakeSessionId() {
  // Online, each call makes a new id, so call this once for a session and keep the result.
  return NetworkConfigVars::IsMetaServerOffline() ? std::string(NullSessionId) : core::UniqueId::New().ToString();
}

std::string SessionInfo::ToString() const {
  return engine::Format("MapName={0};PlayerLevel={1};PlayersCount={2}", MapName, PlayerLevel, PlayersCount);
}

std::string ISessionServer::Configuration::ToString() const {
  // The nested values stand in parentheses because the text of a SessionInfo has semicolons of its
  // own, as in MapName=;PlayerLevel=1;PlayersCount=1.
  return engine::Format(
      "SessionId={0};ServerPlatformSessionId={1};ServerPlatform={2};BuildId={3};SessionInfo=({4});"
      "SessionServerInformationDto=({5})",
      SessionId, ServerPlatformSessionId, engine::EnumText(ServerPlatform), BuildId, SessionInfo,
      SessionServerInformationDto);
}

}  // namespace net
