#include "app/client/LoginManager.h"

#include "core/prefs/AccountPreferences.h"
#include "meta/api/IAuthServiceSender.h"

namespace app {

namespace {

meta::LoginRequest CreateRequest(std::string entityToken) {
  meta::LoginRequest request;
  request.EntityToken = std::move(entityToken);
  return request;
}

}  // namespace

bool LoginManager::IsLoggedIn() const {
  return _authServiceSender.IsLoggedIn();
}

engine::Task<meta::LoginResponse> LoginManager::TryLogin() {
  return _authServiceSender.Login(CreateRequest(core::AccountPreferences::Shared().GetLoginId()));
}

engine::Task<meta::LoginResponse> LoginManager::LoginThinClient() {
  return _authServiceSender.Login(CreateRequest(core::UniqueId::New().ToString()));
}

}  // namespace app
