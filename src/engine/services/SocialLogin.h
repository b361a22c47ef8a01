#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/types/AnyValue.h"

namespace engine {

// The player's account at a social network. Main thread; callbacks come once, in a later frame.
class ISocialLogin {
 public:
  // The token is there after a success; a player who cancels leaves no error.
  struct LoginAnswer {
    std::string error;
    std::string raw;  // all that the service said, for the log
  };

  virtual ~ISocialLogin() = default;

  virtual bool IsInitialized() const = 0;
  virtual void Initialize(std::function<void()> done) = 0;  // ask IsInitialized then
  virtual void ActivateApp() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string Token() const = 0;  // empty without login
  virtual void Login(std::function<void(LoginAnswer)> done) = 0;
  virtual void Logout() = 0;
  virtual void Event(std::string_view name, std::optional<float> valueToSum,
                     const OrderedMap<std::string, AnyValue>& parameters) = 0;
  // The price as a decimal number: "4.99".
  virtual void Purchase(std::string_view price, std::string_view currency,
                        const OrderedMap<std::string, std::string>& parameters) = 0;
};

class NoSocialLogin final : public ISocialLogin {
 public:
  bool IsInitialized() const override { return false; }
  void Initialize(std::function<void()> done) override;
  void ActivateApp() override {}
  bool IsLoggedIn() const override { return false; }
  std::string Token() const override { return {}; }
  void Login(std::function<void(LoginAnswer)> done) override;
  void Logout() override {}
  void Event(std::string_view, std::optional<float>, const OrderedMap<std::string, AnyValue>&) override {}
  void Purchase(std::string_view, std::string_view, const OrderedMap<std::string, std::string>&) override {}
};

}  // namespace engine
