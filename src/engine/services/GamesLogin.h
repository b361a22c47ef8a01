#pragma once

#include <functional>
#include <string>

namespace engine {

// The player's account at the platform's games service. Main thread only; callbacks are called once, in a later frame.
class IGamesLogin {
 public:
  // All other values mean a failure, too.
  enum class Status { Success = 0, Failed = 1, Cancelled = 2 };

  virtual ~IGamesLogin() = default;

  virtual void SignIn(std::function<void(Status)> done) = 0;
  // Passes on a code by which the game's server can identify the player; empty when there is none.
  virtual void ServerCode(std::function<void(std::string)> done) = 0;
};

class NoGamesLogin final : public IGamesLogin {
 public:
  void SignIn(std::function<void(Status)> done) override;
  void ServerCode(std::function<void(std::string)> done) override;
};

}  // namespace engine
