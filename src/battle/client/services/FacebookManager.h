#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/types/AnyValue.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class ISocialLogin;
}

namespace battle {

// The player's account at the social network.
class IFacebookManager : public engine::IStartable {
 public:
  // Asks the player whether to log in, and calls `login` if the player agrees.
  using ShowLoginConfirmation = std::function<void(std::function<void()> login)>;

  virtual void Logout() = 0;
  // Returns the access token, or an empty text. A player who is logged in isn't asked again. The task is cancelled when
  // the confirmation drops `login` without calling it.
  virtual engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation = {}) = 0;
  virtual void LogAppEvent(const std::string& eventName, std::optional<float> valueToSum,
                           const engine::OrderedMap<std::string, engine::AnyValue>& parameters) = 0;
  // The price is a decimal number: "4.99".
  virtual void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                           const engine::OrderedMap<std::string, std::string>& additionalParameters) = 0;
};

class FacebookManager final : public IFacebookManager {
 public:
  // The social login has to outlive the manager and the confirmation.
  explicit FacebookManager(engine::ISocialLogin& socialLogin) : _socialLogin(socialLogin) {}

  void Start() override;
  void Logout() override;
  engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation) override;
  void LogAppEvent(const std::string& eventName, std::optional<float> valueToSum,
                   const engine::OrderedMap<std::string, engine::AnyValue>& parameters) override;
  void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                   const engine::OrderedMap<std::string, std::string>& additionalParameters) override;

 private:
  engine::ISocialLogin& _socialLogin;
};

// Takes the place of the social network in offline play. A config variable makes players cancel their login.
class OfflineFacebookManager final : public IFacebookManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Each start of the game begins with the device's own login.
  void Start() override;
  void Logout() override {}
  engine::Task<std::string> Login(ShowLoginConfirmation showLoginConfirmation) override;
  void LogAppEvent(const std::string& eventName, std::optional<float> valueToSum,
                   const engine::OrderedMap<std::string, engine::AnyValue>& parameters) override;
  void LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                   const engine::OrderedMap<std::string, std::string>& additionalParameters) override;
};

}  // namespace battle
