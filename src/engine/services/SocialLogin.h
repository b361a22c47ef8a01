#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/types/AnyValue.h"

namespace engine {

// The player's account at a social network. Main thread only; callbacks are called once, in a later frame.
class ISocialLogin {
 public:
  // After a success, Token() has the token. When the player cancels, `error` is empty.
  struct LoginAnswer {
    std::string error;
    std::string raw;  // the service's whole response, for the log
  };

  virtual ~ISocialLogin() = default;

  virtual bool IsInitialized() const = 0;
  virtual void Initialize(std::function<void()> done) = 0;  // call IsInitialized in `done`
  virtual void ActivateApp() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string Token() const = 0;  // empty without a login
  virtual void Login(std::function<void(LoginAnswer)> done) = 0;
  virtual void Logout() = 0;
  virtual void Event(std::string_view name, std::optional<float> valueToSum,
                     const OrderedMap<std::string, AnyValue>& parameters) = 0;
  // `price` is a decimal number: "4.99".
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
