#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "net/api/LoginResponse.h"

namespace net {

// Talks to the service that knows who somebody is.
class IAuthServiceSender {
 public:
  virtual ~IAuthServiceSender() = default;

  bool IsLoggedIn() const { return !GetLastToken().empty(); }
  // Of the last login that succeeded; empty without one. Goes with every request.
  virtual const std::string& GetLastToken() const = 0;

  // The entity token tells who logs in.
  virtual engine::Task<LoginResponse> Login(std::string entityToken) = 0;
  // Also done when the login is refused.
  virtual engine::Task<> LoginAsSessionServer(std::string sessionServerKey) = 0;
};

}  // namespace net
