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
  // Asks the player, and calls what it gets when that is fine.
  using ShowLoginConfirmation = std::function<void(std::function<void()> login)>;

  virtual ~IFacebookManager() = default;

  virtual void Logout() = 0;
  // The access token, empty when there is none. Who is logged in isn't asked again. Cancelled when the confirmation is
  // dropped.
  virtual engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation = {}) = 0;
  // The price is a decimal number: "4.99".
  virtual void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                           const engine::OrderedMap<std::string, std::string>& additionalParameters) = 0;
};

class FacebookManager final : public IFacebookManager {
 public:
  // The network outlives it, and what the player is asked.
  explicit FacebookManager(engine::ISocialLogin& socialLogin) : _socialLogin(socialLogin) {}

  void Logout() override;
  engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation) override;
  void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                   const engine::OrderedMap<std::string, std::string>& additionalParameters) override;

 private:
  engine::ISocialLogin& _socialLogin;
};

}  // namespace battle
