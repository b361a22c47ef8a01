#pragma once

#include <string_view>

#include "core/prefs/AccountPreferences.h"
#include "engine/tasks/TaskOwner.h"
#include "net/login/ILoginService.h"
#include "net/login/LoginThrottler.h"

namespace core {
class ConfigVarManager;
}

namespace net {

// Logs players in without any service: the device id is the entity token. Each other login provider has a single
// identity, whose token the client's offline logins return. Config variables make logins fail.
class OfflineLoginService final : public ILoginService, public engine::TaskOwner {
 public:
  static constexpr std::string_view kSocialNetworkToken = "LOCAL_SOCIAL_PASS_XYZQ";
  static constexpr std::string_view kGamesServiceToken = "LOCAL_STORE_SIGNIN_PASSQZ";
  // The provider that has this token; None for any other text.
  static core::ExternalLoginProvider FindProvider(std::string_view token);

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  ~OfflineLoginService() override { EndTasks(); }

  const LoginResult* LastLoginResult() const override { return _lastLoginResult ? &*_lastLoginResult : nullptr; }
  bool IsClientLoggedIn() const override { return _isLoggedIn; }

  engine::Task<LoginResult> LoginWithCustomId(std::string customId, bool createAccount) override;
  engine::Task<LoginResult> LoginWithFacebook(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkFacebookAccount(std::string tokenString) override;
  engine::Task<LoginResult> LoginWithGooglePlayGamesServices(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkGooglePlayGamesServicesAccount(std::string tokenString) override;
  void Logoff() override;
  engine::Task<CheckLoginLinkResult> CheckLoginLink() override;

 private:
  engine::Task<LoginResult> LoginWithToken(std::string token, std::string_view acceptedToken);
  engine::Task<LinkAccountCompleted> Link(std::string token, std::string_view acceptedToken);
  LoginResult Succeed(std::string entityToken);
  LoginResult Fail(std::string error, LoginErrorCodes errorCode);

  LoginThrottler _loginThrottler;
  bool _isLoggedIn = false;
  std::optional<std::string> _firstLoginId;  // the id of the first login in this process
  bool _loginFailedProcessed = false;        // the configured failure was already returned
  std::optional<LoginResult> _lastLoginResult;
};

}  // namespace net
