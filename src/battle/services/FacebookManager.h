#pragma once

#include <functional>
#include <string>

#include "engine/tasks/Task.h"

namespace engine {
class ISocialLogin;
}

namespace battle {

// The player's account at the social network.
class IFacebookManager {
 public:
  // Asks the player, and calls what it gets when that is fine.
  using ShowLoginConfirmation = std::function<void(std::function<void()> login)>;

  virtual ~IFacebookManager() = default;

  virtual void Logout() = 0;
  // The access token, empty when there is none. Who is logged in isn't asked again. Cancelled when the confirmation is
  // dropped.
  virtual engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation = {}) = 0;
};

class FacebookManager final : public IFacebookManager {
 public:
  // The network outlives it, and what the player is asked.
  explicit FacebookManager(engine::ISocialLogin& socialLogin) : _socialLogin(socialLogin) {}

  void Logout() override;
  engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation) override;

 private:
  engine::ISocialLogin& _socialLogin;
};

}  // namespace battle
