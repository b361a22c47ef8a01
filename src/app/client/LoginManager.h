#pragma once

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/LoginApi.h"

namespace meta {
class IAuthServiceSender;
}

namespace app {

// Logs the player of this device in.
class LoginManager : public engine::TaskOwner {
 public:
  explicit LoginManager(meta::IAuthServiceSender& authServiceSender) : _authServiceSender(authServiceSender) {}

  bool IsLoggedIn() const;
  engine::Task<meta::LoginResponse> TryLogin();
  // As somebody new each time: for players that only exist to test.
  engine::Task<meta::LoginResponse> LoginThinClient();

 private:
  meta::IAuthServiceSender& _authServiceSender;
};

}  // namespace app
