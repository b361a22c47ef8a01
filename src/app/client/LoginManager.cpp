/*
 * Runs the login as coroutines in two steps: the login service turns an identity or a provider's
 * token into a LoginResult, whose entity token then goes to the auth service. The stored login
 * type picks the way into the first step. Paths that need a new login call Relogin, which clears
 * both logins and publishes an event, and then end the current one with TaskCancelled instead of a
 * response. Linking runs apart from this, started by a click event, and passes its outcome on
 * through the preferences and events.
 */
#include "app/client/LoginManager.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/FacebookManager.h"
#include "battle/client/services/GooglePlayManager.h"
#include "battle/client/services/IUiManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/NetworkConfigVars.h"

namespace app {

using battle::LocalizationConstantsAsset;
using engine::Task;
using meta::LoginResponse;
using net::ILoginService;

namespace {

const engine::Logger kLog = engine::Logger::Get("LoginManager");

// Fills in ErrorInfo only, so a failure found on the client reads like a server response that
// carries no LoginResult.
LoginResponse Failure(std::string message) {
  LoginResponse response;
  response.ErrorInfo.emplace().Message = std::move(message);
  return response;
}

}  // namespace

struct LoginManager::Texts {
  std::string_view Login, NoToken, UseToken, UserNotFound, UnknownError;
  // For players whose login is already linked to an older account.
  std::string_view NewAccount, NoOldToken, OldAccount, OldUserNotFound, OldUnknownError;
  std::string_view NoTokenToLink, LinkFailed, LoginAfterLinkFailed;
};

// Everything but Facebook gets the Google Play texts, and GetToken, LoginWithToken and Link choose
// the same way. Callers therefore narrow the provider first: Connect rejects other values, and
// Login sends them to LoginWithCustomId.
const LoginManager::Texts& LoginManager::TextsOf(Provider provider) {
  static constexpr Texts kFacebook{
      .Login = "Trying to Login with Facebook",
      .NoToken = "Failed to login with Facebook, details earlier",
      .UseToken = "Use Facebook token to continue login process",
      .UserNotFound = "Mismatch Facebook user while login",
      .UnknownError = "Unknown error while login with Facebook (error={error})",
      .NewAccount = "Account already linked with Facebook, but user requested a new account",
      .NoOldToken = "Failed to login with old Facebook, details earlier",
      .OldAccount = "Account already linked with Facebook, relogin to old account",
      .OldUserNotFound = "Mismatch Facebook user while restore old account",
      .OldUnknownError = "Unknown error while restore old account with Facebook (error={error})",
      .NoTokenToLink = "Failed to login on Facebook",
      .LinkFailed = "Link Facebook account failed",
      .LoginAfterLinkFailed = "Login into Facebook after first link failed (Error={Error})"};
  static constexpr Texts kGooglePlay{
      .Login = "Trying to Login with GooglePlay",
      .NoToken = "Failed to login with GooglePlay, details earlier",
      .UseToken = "Use GooglePlay token to continue login process",
      .UserNotFound = "Mismatch GPGS user while login",
      .UnknownError = "Unknown error while login with GPGS (error={error})",
      .NewAccount = "Account already linked with GooglePLay, but user requested a new account",
      .NoOldToken = "Failed to login with old GooglePLay, details earlier",
      .OldAccount = "Account already linked with GooglePLay, relogin to old account",
      .OldUserNotFound = "Mismatch GPGS user while restore old account",
      .OldUnknownError = "Unknown error while restore old account with GPGS (error={error})",
      .NoTokenToLink = "Failed to login on GooglePlay",
      .LinkFailed = "Link GooglePlay account failed",
      .LoginAfterLinkFailed = "Login into GooglePlay after first link failed (Error={Error})"};
  return provider == Provider::Facebook ? kFacebook : kGooglePlay;
}

// Asks for no confirmation, unlike LoginWithProvider for Facebook, because here the player has
// just clicked or answered a question. Callers treat an empty or blank token as a failure.
Task<std::string> LoginManager::GetToken(Provider provider) {
  return provider == Provider::Facebook ? _facebookManager.Login() : _googlePlayManager.Login();
}

Task<ILoginService::LoginResult> LoginManager::LoginWithToken(Provider provider, std::string token) {
  return provider == Provider::Facebook ? _loginService.LoginWithFacebook(std::move(token), false)
                                        : _loginService.LoginWithGooglePlayGamesServices(std::move(token), false);
}

Task<ILoginService::LinkAccountCompleted> LoginManager::Link(Provider provider, std::string token) {
  return provider == Provider::Facebook ? _loginService.LinkFacebookAccount(std::move(token))
                                        : _loginService.LinkGooglePlayGamesServicesAccount(std::move(token));
}

LoginManager::LoginManager(core::EventManager& eventManager, meta::IAuthServiceSender& authServiceSender,
                           ILoginService& loginService, battle::IFacebookManager& facebookManager,
                           battle::IGooglePlayManager& googlePlayManager)
    : _eventManager(eventManager),
      _authServiceSender(authServiceSender),
      _loginService(loginService),
      _facebookManager(facebookManager),
      _googlePlayManager(googlePlayManager) {
  // The task of Connect is dropped here, so Connect has to report its failures itself.
  _eventManager.Subscribe<meta::ConnectExternalLoginProviderClickedEventArgs>(
      [this](const auto& eventArgs) { Connect(eventArgs.ExternalLoginProvider); }, this);
}

LoginManager::~LoginManager() {
  // Unfinished coroutines use the members, so they are ended before anything else is torn down.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

bool LoginManager::IsLoggedIn() const {
  return _loginService.IsClientLoggedIn() && _authServiceSender.IsLoggedIn();
}

// Leaves the login at the login service alone, so the next login can skip the first step if the
// last result is still up to date.
void LoginManager::ResetLogin() {
  _authServiceSender.ResetLogin();
}

// Both logins are cleared before the event goes out, because a handler may start a new login at
// once, and Login refuses while IsLoggedIn is true.
void LoginManager::Relogin() {
  ResetLogin();
  _loginService.Logoff();
  _eventManager.Publish(meta::RequestReloginEventArgs());
}

// --- The login

Task<LoginResponse> LoginManager::TryLogin() {
  const bool needsNetwork = !net::NetworkConfigVars::IsMetaServerOffline();
  if (needsNetwork && engine::Reachability() == engine::NetworkReachability::None) return {};
  return Login();
}

Task<LoginResponse> LoginManager::Login() {
  if (IsLoggedIn()) {
    kLog.Warn("Client has already logged in");
    co_return Failure("Error: Client already logged in");
  }
  Task<LoginResponse> login;
  const LoginResult* last = _loginService.LastLoginResult();
  const Provider provider = core::AccountPreferences::Shared().GetLoginType();
  // Takes up a first step that succeeded earlier, for example when the auth service then refused
  // the login. There may be no last result, hence the null check.
  if (_loginService.IsClientLoggedIn() && last && last->IsUpToDate()) {
    kLog.Info("Client is already logged in at login service");
    login = LoginAtAuthService(*last);
  } else if (provider == Provider::Facebook || provider == Provider::GooglePlayGamesServices) {
    login = LoginWithProvider(provider);
  } else {  // also for providers that this version doesn't know
    login = LoginWithCustomId();
  }
  co_return co_await login;
}

Task<LoginResponse> LoginManager::LoginThinClient() {
  // Skips the stored login type and the link check: an id made just now has no older account to
  // ask about.
  LoginResult loginResult = co_await _loginService.LoginWithCustomId(core::UniqueId::New().ToString(), true);
  const Task<LoginResponse> login = LoginAtAuthService(std::move(loginResult));
  co_return co_await login;
}

Task<LoginResponse> LoginManager::LoginWithCustomId() {
  kLog.Info("Trying to login with CustomId");
  const std::string loginId = core::AccountPreferences::Shared().GetLoginId();
  const LoginResult loginResult = co_await _loginService.LoginWithCustomId(loginId, true);
  // A missing, empty or blank error counts as success. An error of "timeout", say, ends the login
  // here with that text in the response.
  if (!engine::TrimBlanks(loginResult.Error.value_or("")).empty()) {
    kLog.Error("Failed to login with CustomId at PlayFab (Report={Report})", *loginResult.Error);
    co_return Failure(*loginResult.Error);
  }

  using Link = ILoginService::CheckLoginLinkResult;
  const Link link = co_await _loginService.CheckLoginLink();
  if (link == Link::NoLink) {
    const Task<LoginResponse> login = LoginAtAuthService(loginResult);
    co_return co_await login;
  }
  // This login won't be carried on to the auth service. If it stayed open, the next Login could
  // take it up as an up-to-date result.
  _loginService.Logoff();
  if (link != Link::LinkedWithFacebook && link != Link::LinkedWithGooglePlayGamesServices) {
    kLog.Error("Failed to check login link (checkResult={checkResult})", link);
    co_return Failure("Failed to check login link");
  }
  const Task<> choice =
      ChooseOldOrNewAccount(link == Link::LinkedWithFacebook ? Provider::Facebook : Provider::GooglePlayGamesServices);
  co_await choice;
  // Every path through ChooseOldOrNewAccount has called Relogin by now. Cancelling keeps the
  // caller from taking this login for finished or failed while a new one follows.
  throw engine::TaskCancelled();
}

Task<LoginResponse> LoginManager::LoginWithProvider(Provider provider) {
  const Texts& texts = TextsOf(provider);
  kLog.Info(texts.Login);
  // Only the Facebook manager gets a callback, through which the player can be asked before the
  // login runs.
  Task<std::string> tokenLogin = provider == Provider::Facebook
                                     ? _facebookManager.Login([this](auto login) { ConfirmFacebookLogin(login); })
                                     : _googlePlayManager.Login();
  const std::string token = co_await tokenLogin;
  if (engine::TrimBlanks(token).empty()) {
    kLog.Warn(texts.NoToken);
    co_await TellAndRelogin(false);
    throw engine::TaskCancelled();
  }
  kLog.Info(texts.UseToken);
  const LoginResult loginResult = co_await LoginWithToken(provider, token);
  if (!loginResult.IsSuccess()) {
    co_await HandleFailure(provider, loginResult, texts.UserNotFound, texts.UnknownError);
    throw engine::TaskCancelled();
  }
  const Task<LoginResponse> login = LoginAtAuthService(loginResult);
  co_return co_await login;
}

// Takes the result by value: Login passes one that belongs to the login service, and the copy in
// the coroutine stays usable across the await.
Task<LoginResponse> LoginManager::LoginAtAuthService(LoginResult loginResult) {
  if (!engine::TrimBlanks(loginResult.Error.value_or("")).empty()) {
    kLog.Error("Failed to login at PlayFab (Report={Report})", *loginResult.Error);
    co_return Failure(*loginResult.Error);
  }
  kLog.Info("Received login token");
  core::AccountPreferences& preferences = core::AccountPreferences::Shared();
  meta::LoginRequest request;
  request.EntityToken = loginResult.EntityToken;
  request.ClientPlatform = core::GetClientPlatform();
  request.ClientVersion = engine::AppVersion();
  request.LoginId = preferences.GetLoginId();
  request.ContentVersionId = preferences.GetContentVersionId();
  request.LocalDateTime = engine::LocalNow();
  const LoginResponse response = co_await _authServiceSender.Login(request);
  if (response.LoginResult) {
    kLog.Info("Received account id");
  } else {
    kLog.Error("Failed to login at AuthService (PlayFabId={PlayFabId};Report={Report})", loginResult.PlayFabId,
               response.ErrorInfo ? response.ErrorInfo->Message.c_str() : nullptr);
  }
  co_return response;
}

// --- Players with an older account

Task<> LoginManager::ChooseOldOrNewAccount(Provider provider) {
  const Texts& texts = TextsOf(provider);
  if (!_uiManager) {
    kLog.Error("No UI manager");
    Relogin();
    co_return;
  }
  const auto& constants = *LocalizationConstantsAsset::Instance();
  // Confirming stands for the old account, cancelling for a new one.
  const Task<bool> choice =
      ShowMessageBox(provider == Provider::Facebook ? constants.Facebook.LoginWithOldFacebookOrCreateNewAccount
                                                    : constants.GooglePlay.LoginWithOldGooglePlayOrCreateNewAccount,
                     true);
  const bool isOldAccount = co_await choice;
  core::AccountPreferences& preferences = core::AccountPreferences::Shared();
  if (!isOldAccount) {
    // The next login reads its id from the preferences, so the new one has to be there before
    // Relogin.
    preferences.GenerateNewLogin();
    kLog.Info(texts.NewAccount);
    Relogin();
    co_return;
  }
  const std::string token = co_await GetToken(provider);
  if (engine::TrimBlanks(token).empty()) {
    // The login type is still unchanged, so the next login goes by custom id again and can repeat
    // the question.
    kLog.Warn(texts.NoOldToken);
    Relogin();
    co_return;
  }
  const LoginResult loginResult = co_await LoginWithToken(provider, token);
  // This login only proves that the token leads to an account. Relogin logs off again, and the
  // stored type sends the next login through LoginWithProvider.
  if (loginResult.IsSuccess()) {
    preferences.SetLoginType(provider);
    kLog.Info(texts.OldAccount);
    Relogin();
    co_return;
  }
  co_await HandleFailure(provider, loginResult, texts.OldUserNotFound, texts.OldUnknownError);
}

// The caller passes the log texts, as the same failures occur in a normal login and in the return
// to an old account. With the code UserNotFound the player sees ExternalLoginUserNotFound; with
// any other code, ServicesUnavailable.
Task<> LoginManager::HandleFailure(Provider provider, LoginResult loginResult, std::string_view userNotFound,
                                   std::string_view unknownError) {
  if (provider == Provider::Facebook) _facebookManager.Logout();
  const bool isUserNotFound = loginResult.ErrorCode == ILoginService::LoginErrorCodes::UserNotFound;
  if (isUserNotFound) {
    kLog.Error(userNotFound);
  } else {
    kLog.Error(unknownError, loginResult.Error);
  }
  co_await TellAndRelogin(isUserNotFound);
}

// The new login waits until the box is closed, so the player can read the message first. The
// answer itself doesn't matter.
Task<> LoginManager::TellAndRelogin(bool isUserNotFound) {
  if (_uiManager) {
    const auto& constants = *LocalizationConstantsAsset::Instance();
    const Task<bool> isSeen =
        ShowMessageBox(isUserNotFound ? constants.ExternalLoginUserNotFound : constants.ServicesUnavailable, false);
    co_await isSeen;
  }
  Relogin();
}

// Without screens there is nobody to ask, so the login runs at once. If the player cancels, it is
// never called and Relogin starts over instead.
void LoginManager::ConfirmFacebookLogin(std::function<void()> login) {
  if (!_uiManager) {
    login();
    return;
  }
  _uiManager->ShowMessageBox(LocalizationConstantsAsset::Instance()->Facebook.ReloginConfirmMessage, std::move(login),
                             true, [this] {
                               kLog.Warn("User cancel Facebook login");
                               Relogin();
                             });
}

// Turns the two callbacks of the message box into one answer to await. The UI manager must not be
// null; both callers check it just before.
Task<bool> LoginManager::ShowMessageBox(const battle::MessageBoxConfiguration& configuration, bool showCancelButton) {
  engine::TaskSource<bool> isConfirmed;
  // The outer lambda is used only during this call and may capture by reference. The inner ones
  // can run later, so each keeps its own copy of the source.
  const auto answer = [&](bool value) { return [isConfirmed, value]() mutable { isConfirmed.TrySet(value); }; };
  _uiManager->ShowMessageBox(configuration, answer(true), showCancelButton, answer(false));
  return isConfirmed.GetTask();
}

// --- Linking the account

Task<> LoginManager::Connect(Provider provider) {
  if (provider != Provider::Facebook && provider != Provider::GooglePlayGamesServices) {
    kLog.Error("Tried to connect to unknown external login provider (ExternalLoginProvider={ExternalLoginProvider}",
               provider);
    co_return;
  }
  const Texts& texts = TextsOf(provider);
  std::string token = co_await GetToken(provider);
  if (engine::TrimBlanks(token).empty()) {
    kLog.Error(texts.NoTokenToLink);
    co_return;
  }
  // Link gets a copy of the token, because Facebook's is used again for the login below.
  const ILoginService::LinkAccountCompleted link = co_await Link(provider, token);
  if (!link.Success) {
    kLog.Error(texts.LinkFailed);
    if (_uiManager) _uiManager->ShowMessageBox(LocalizationConstantsAsset::Instance()->CheckNetworkAndTryAgain, {});
    co_return;
  }
  // Stored before each Relogin below, so that the new login goes through the provider that is now
  // linked.
  core::AccountPreferences::Shared().SetLoginType(provider);
  if (!link.FirstLink) {
    Relogin();
    co_return;
  }
  // A code of the games service is good for one login only.
  if (provider == Provider::GooglePlayGamesServices) token = co_await GetToken(provider);
  // Only a renewed Google Play token can fail here; Facebook's has already passed this check.
  if (engine::TrimBlanks(token).empty()) {
    kLog.Error(texts.NoTokenToLink);
    Relogin();
    co_return;
  }
  const LoginResult loginResult = co_await LoginWithToken(provider, token);
  if (!loginResult.IsSuccess()) {
    kLog.Error(texts.LoginAfterLinkFailed, loginResult.Error);
    Relogin();
    co_return;
  }
  // A first link needs no Relogin: the client stays logged in, and listeners receive the entity
  // token of the provider login.
  meta::FirstLinkToExternalLoginProviderOnClientEventArgs linked;
  linked.EntityToken = loginResult.EntityToken;
  _eventManager.Publish(std::move(linked));
}

}  // namespace app
