#pragma once

#include <functional>
#include <string>

namespace engine {

// The player's account at the platform's games service. Main thread; callbacks come once, in a later frame.
class IGamesLogin {
 public:
  // Any other value is a failure, too.
  enum class Status { Success = 0, Failed = 1, Cancelled = 2 };

  virtual ~IGamesLogin() = default;

  virtual void SignIn(std::function<void(Status)> done) = 0;
  // A code with which our server can ask who the player is; empty when there is none.
  virtual void ServerCode(std::function<void(std::string)> done) = 0;
};

class NoGamesLogin final : public IGamesLogin {
 public:
  void SignIn(std::function<void(Status)> done) override;
  void ServerCode(std::function<void(std::string)> done) override;
};

}  // namespace engine
