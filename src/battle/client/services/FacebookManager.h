#pragma once

#include <functional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"

namespace engine {
class ISocialLogin;
}

namespace battle {

// The player's account at the social network.
class IFacebookManager {
 public:
  // Asks the player whether to log in, and calls `login` if the player agrees.
  using ShowLoginConfirmation = std::function<void(std::function<void()> login)>;

  virtual ~IFacebookManager() = default;

  virtual void Logout() = 0;
  // Returns the access token, or an empty text. A player who is logged in isn't asked again. The task is cancelled when
  // the confirmation drops `login` without calling it.
  virtual engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation = {}) = 0;
  // The price is a decimal number: "4.99".
  virtual void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                           const engine::OrderedMap<std::string, std::string>& additionalParameters) = 0;
};

class FacebookManager final : public IFacebookManager {
 public:
  // The social login has to outlive the manager and the confirmation.
  explicit FacebookManager(engine::ISocialLogin& socialLogin) : _socialLogin(socialLogin) {}

  void Logout() override;
  engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation) override;
  void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                   const engine::OrderedMap<std::string, std::string>& additionalParameters) override;

 private:
  engine::ISocialLogin& _socialLogin;
};

}  // namespace battle
