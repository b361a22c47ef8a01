#pragma once

#include <string>

#include "core/events/EventManager.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/LoginApi.h"
#include "net/login/ILoginService.h"

namespace battle {
class IFacebookManager;
class IGooglePlayManager;
class IUiManager;
struct MessageBoxConfiguration;
}  // namespace battle
namespace meta {
class IAuthServiceSender;
}

namespace app {

// Logs the player of this device in: first at the login service, by the identity that the account preferences name, and
// with the token from there at the meta server. Links the account with other identities when the player asks for it.
//
// Whenever the identity changes, or the player has to know of a failure, it logs out and publishes
// RequestReloginEventArgs: the state of the client then begins a new login.
class LoginManager final : public engine::TaskOwner {
 public:
  // All of these outlive it.
  LoginManager(core::EventManager& eventManager, meta::IAuthServiceSender& authServiceSender,
               net::ILoginService& loginService, battle::IFacebookManager& facebookManager,
               battle::IGooglePlayManager& googlePlayManager);
  ~LoginManager();

  // The screen of the current state, on which it asks the player. Without one (null) it takes what needs no answer.
  void InitializeFrom(battle::IUiManager* uiManager) { _uiManager = uiManager; }

  bool IsLoggedIn() const;
  // An empty task when the device has no network. Cancelled when a new login has to follow.
  engine::Task<meta::LoginResponse> TryLogin();
  // As somebody new each time: for players that only exist to test.
  engine::Task<meta::LoginResponse> LoginThinClient();
  void ResetLogin();
  void Relogin();

 private:
  using Provider = core::ExternalLoginProvider;
  using LoginResult = net::ILoginService::LoginResult;
  struct Texts;

  engine::Task<meta::LoginResponse> Login();
  engine::Task<meta::LoginResponse> LoginWithCustomId();
  engine::Task<meta::LoginResponse> LoginWithProvider(Provider provider);
  engine::Task<meta::LoginResponse> LoginAtAuthService(LoginResult loginResult);
  engine::Task<> ChooseOldOrNewAccount(Provider provider);
  engine::Task<> Connect(Provider provider);

  // Tells the player why it didn't work; a new login follows.
  engine::Task<> HandleFailure(Provider provider, LoginResult loginResult, std::string_view userNotFound,
                               std::string_view unknownError);
  // Without that the player is told that the services can't be had.
  engine::Task<> TellAndRelogin(bool isUserNotFound);
  void ConfirmFacebookLogin(std::function<void()> login);
  // Whether the player has confirmed.
  engine::Task<bool> ShowMessageBox(const battle::MessageBoxConfiguration& configuration, bool showCancelButton);

  // What differs from provider to provider.
  static const Texts& TextsOf(Provider provider);
  engine::Task<std::string> GetToken(Provider provider);
  engine::Task<LoginResult> LoginWithToken(Provider provider, std::string token);
  engine::Task<net::ILoginService::LinkAccountCompleted> Link(Provider provider, std::string token);

  core::EventManager& _eventManager;
  meta::IAuthServiceSender& _authServiceSender;
  net::ILoginService& _loginService;
  battle::IFacebookManager& _facebookManager;
  battle::IGooglePlayManager& _googlePlayManager;
  battle::IUiManager* _uiManager = nullptr;
};

}  // namespace app
