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

// Logs the player of this device in: at the login service with the identity from the account preferences, then at the
// meta server with the token of that service. Links the account with other identities when the player asks for it.
//
// When the identity changes, or the player has to know of a failure, the manager logs out and publishes
// RequestReloginEventArgs: the state of the client then begins a new login.
class LoginManager final : public engine::TaskOwner {
 public:
  // All services have to outlive the manager.
  LoginManager(core::EventManager& eventManager, meta::IAuthServiceSender& authServiceSender,
               net::ILoginService& loginService, battle::IFacebookManager& facebookManager,
               battle::IGooglePlayManager& googlePlayManager);
  ~LoginManager();

  // Sets the screens of the current state, which ask the player. With null, the manager skips all questions.
  void InitializeFrom(battle::IUiManager* uiManager) { _uiManager = uiManager; }

  bool IsLoggedIn() const;
  // Returns an empty task if the device has no network. The task is cancelled if a new login has to follow.
  engine::Task<meta::LoginResponse> TryLogin();
  // Logs in with a new identity each time: for players that only exist for tests.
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

  // Tells the player why the login failed; a new login follows.
  engine::Task<> HandleFailure(Provider provider, LoginResult loginResult, std::string_view userNotFound,
                               std::string_view unknownError);
  // Tells the player that the user wasn't found or, with false, that the services can't be reached. Then logs in anew.
  engine::Task<> TellAndRelogin(bool isUserNotFound);
  void ConfirmFacebookLogin(std::function<void()> login);
  // Returns whether the player has confirmed the message.
  engine::Task<bool> ShowMessageBox(const battle::MessageBoxConfiguration& configuration, bool showCancelButton);

  // The texts that differ between providers.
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
