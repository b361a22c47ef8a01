#pragma once

#include <string>

#include "engine/base/Time.h"
#include "meta/api/LoginApi.h"
#include "meta/api/ServiceSenders.h"

namespace meta {

// Talks to the service that knows who somebody is. It alone can be asked without a login; battle servers send all their
// reports this way.
class IAuthServiceSender : public IServiceSender {
 public:
  virtual bool IsLoggedIn() const = 0;
  // Logs out.
  virtual void ResetLogin() = 0;
  // The only credential: it goes with every request, and never into a log. Empty without a login.
  virtual const std::string& GetLastToken() const = 0;
  // By the clock of the meta game; a logout counts, too.
  virtual engine::UtcTime GetLastTokenUpdatedAtUtc() const = 0;

  // The answer tells the account, unless it is a refusal.
  virtual engine::Task<LoginResponse> Login(LoginRequest loginRequest) = 0;
  // Also done when the login is refused.
  virtual engine::Task<> LoginAsSessionServer(std::string sessionServerKey) = 0;

 protected:
  IAuthServiceSender() : IServiceSender(UrlType::Auth) {}
};

}  // namespace meta
