#include "net/offline/OfflineMetaServer.h"

#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "net/NetworkConfigVars.h"

namespace net {

meta::LoginResponse OfflineMetaServer::Login(const meta::LoginRequest& request) {
  core::UniqueId& accountId = _entityTokenToAccountId[request.EntityToken];
  if (accountId.IsEmpty()) accountId = core::UniqueId::New();
  meta::LoginResponse response;
  response.LoginResult = {
      .Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", accountId, _serializer),
      .LoggedIdAtUtc = core::DateTimeUtils::UtcNow()};
  return response;
}

meta::LoginAsSessionServerResponse OfflineMetaServer::LoginAsSessionServer(
    const meta::LoginAsSessionServerRequest& request) {
  meta::LoginAsSessionServerResponse response;
  if (request.SessionServerKey == NetworkConfigVars::SessionServerKey()) {
    response.Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_SERVER", core::UniqueId::Empty, _serializer);
  } else {
    response.ErrorInfo.emplace().Message = "Not the key of a battle server";
  }
  return response;
}

}  // namespace net
