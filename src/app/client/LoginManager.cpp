#include "app/client/LoginManager.h"

#include "core/prefs/AccountPreferences.h"
#include "net/api/IAuthServiceSender.h"

namespace app {

bool LoginManager::IsLoggedIn() const {
  return _authServiceSender.IsLoggedIn();
}

engine::Task<net::LoginResponse> LoginManager::TryLogin() {
  return _authServiceSender.Login(core::AccountPreferences::Shared().GetLoginId());
}

engine::Task<net::LoginResponse> LoginManager::LoginThinClient() {
  return _authServiceSender.Login(core::UniqueId::New().ToString());
}

}  // namespace app
