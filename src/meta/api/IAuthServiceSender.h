#pragma once

#include <string>

#include "engine/base/Time.h"
#include "meta/api/LoginApi.h"
#include "meta/api/ServiceSenders.h"

namespace meta {

// Sends requests to the service that authenticates players. This service can be used without a login. Battle servers
// send all their reports to it.
class IAuthServiceSender : public IServiceSender {
 public:
  virtual bool IsLoggedIn() const = 0;
  // Logs out.
  virtual void ResetLogin() = 0;
  // The session token of the login, empty without one. It is sent with every request, and must never be logged.
  virtual const std::string& GetLastToken() const = 0;
  // The time of the last login or logout, by the clock of the meta game.
  virtual engine::UtcTime GetLastTokenUpdatedAtUtc() const = 0;

  // The response has the account's id, unless the login was refused.
  virtual engine::Task<LoginResponse> Login(LoginRequest loginRequest) = 0;
  // The task ends without an error also when the login is refused.
  virtual engine::Task<> LoginAsSessionServer(std::string sessionServerKey) = 0;

 protected:
  IAuthServiceSender() : IServiceSender(UrlType::Auth) {}
};

}  // namespace meta
