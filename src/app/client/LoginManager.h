#pragma once

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "net/api/LoginResponse.h"

namespace net {
class IAuthServiceSender;
}

namespace app {

// Logs the player of this device in.
class LoginManager : public engine::TaskOwner {
 public:
  explicit LoginManager(net::IAuthServiceSender& authServiceSender) : _authServiceSender(authServiceSender) {}

  bool IsLoggedIn() const;
  engine::Task<net::LoginResponse> TryLogin();
  // As somebody new each time: for players that only exist to test.
  engine::Task<net::LoginResponse> LoginThinClient();

 private:
  net::IAuthServiceSender& _authServiceSender;
};

}  // namespace app
