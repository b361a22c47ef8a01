#include "net/offline/OfflineAuthServiceSender.h"

#include "engine/log/Log.h"
#include "net/offline/OfflineMetaServer.h"

namespace net {

namespace {

const engine::Logger _logger = engine::Logger::Get("OfflineAuthServiceSender");

}

engine::Task<LoginResponse> OfflineAuthServiceSender::Login(std::string entityToken) {
  LoginResponse response = _metaServer.Login(entityToken);
  if (response.LoginResult && response.LoginResult->IsLoggedIn()) _lastToken = response.LoginResult->Token;
  co_return response;
}

engine::Task<> OfflineAuthServiceSender::LoginAsSessionServer(std::string sessionServerKey) {
  const std::string token = _metaServer.LoginAsSessionServer(sessionServerKey);
  if (token.empty()) {
    _logger.Error("The meta server refuses this battle server");
    co_return;
  }
  _lastToken = token;
  _logger.Info("Logged in as session server");
}

}  // namespace net
