#include "net/offline/OfflineMetaServer.h"

#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "net/NetworkConfigVars.h"

namespace net {

LoginResponse OfflineMetaServer::Login(const std::string& entityToken) {
  core::UniqueId& accountId = _entityTokenToAccountId[entityToken];
  if (accountId.IsEmpty()) accountId = core::UniqueId::New();
  LoginResult result{.Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", accountId, _serializer),
                     .LoggedIdAtUtc = core::DateTimeUtils::UtcNow()};
  return {std::move(result), accountId};
}

std::string OfflineMetaServer::LoginAsSessionServer(const std::string& sessionServerKey) const {
  if (sessionServerKey != NetworkConfigVars::SessionServerKey()) return {};
  return core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_SERVER", core::UniqueId::Empty, _serializer);
}

}  // namespace net
