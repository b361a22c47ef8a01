#pragma once

#include "net/login/ILoginService.h"

namespace net {

// Logs players in without any service: their id is their entity token. So far it knows no other identities.
class OfflineLoginService final : public ILoginService {
 public:
  const LoginResult* LastLoginResult() const override { return _lastLoginResult ? &*_lastLoginResult : nullptr; }
  bool IsClientLoggedIn() const override { return _lastLoginResult.has_value(); }

  engine::Task<LoginResult> LoginWithCustomId(std::string customId, bool createAccount) override;
  engine::Task<LoginResult> LoginWithFacebook(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkFacebookAccount(std::string tokenString) override;
  engine::Task<LoginResult> LoginWithGooglePlayGamesServices(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkGooglePlayGamesServicesAccount(std::string tokenString) override;
  void Logoff() override { _lastLoginResult.reset(); }
  engine::Task<CheckLoginLinkResult> CheckLoginLink() override;

 private:
  engine::Task<LoginResult> Refuse();

  std::optional<LoginResult> _lastLoginResult;
};

}  // namespace net
