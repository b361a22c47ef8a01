/*
 * Puts tasks in front of a login backend that reports through callbacks. The private
 * member-pointer types each fit one backend signature, so one Login and one Link can serve several
 * kinds of credentials. Whether a player is logged in is asked of the backend, while the last
 * result is kept here.
 */
#pragma once

#include <functional>

#include "engine/services/LoginBackend.h"
#include "engine/tasks/TaskOwner.h"
#include "net/login/ILoginService.h"
#include "net/login/LoginThrottler.h"

namespace net {

// Logs players in at the game's backend.
class PlayFabLoginService final : public ILoginService, public engine::TaskOwner {
 public:
  // The backend has to outlive the service.
  explicit PlayFabLoginService(engine::ILoginBackend& backend) : _backend(backend) {}
  // Has to happen in this destructor: when the one of the base class runs, the members that a task
  // may still use are gone.
  ~PlayFabLoginService() override { EndTasks(); }

  // Null until there is a result. The pointer leads into this object, so it must not be kept
  // beyond the service's life.
  const LoginResult* LastLoginResult() const override { return _lastLoginResult ? &*_lastLoginResult : nullptr; }
  bool IsClientLoggedIn() const override { return _backend.IsLoggedIn(); }

  engine::Task<LoginResult> LoginWithCustomId(std::string customId, bool createAccount) override;
  engine::Task<LoginResult> LoginWithFacebook(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkFacebookAccount(std::string tokenString) override;
  engine::Task<LoginResult> LoginWithGooglePlayGamesServices(std::string tokenString, bool createAccount) override;
  engine::Task<LinkAccountCompleted> LinkGooglePlayGamesServicesAccount(std::string tokenString) override;
  // Leaves _lastLoginResult alone, so LastLoginResult can still return a result while
  // IsClientLoggedIn is false.
  void Logoff() override { _backend.Forget(); }
  engine::Task<CheckLoginLinkResult> CheckLoginLink() override;

 private:
  using LoginCall = void (engine::ILoginBackend::*)(std::string_view, bool, engine::ILoginBackend::LoginDone);
  using LinkCall = void (engine::ILoginBackend::*)(std::string_view, engine::ILoginBackend::LinkDone);
  struct LinkTexts;

  engine::Task<LoginResult> Login(LoginCall call, std::string credential, bool createAccount);
  engine::Task<LinkAccountCompleted> Link(LinkCall call, std::string credential, const LinkTexts& texts);

  engine::ILoginBackend& _backend;
  LoginThrottler _loginThrottler;
  std::optional<LoginResult> _lastLoginResult;
};

}  // namespace net
