/*
 * Connects the game with the social network, and has an offline counterpart that answers logins
 * from a fixed token and writes events to the log. In the online manager, Start initializes the
 * social login on mobile devices, and the other methods check that state at each call: until it is
 * initialized, events, purchases and logouts are dropped, and Login gives an empty text. Both
 * managers hand out the result of Login through a task source, which a confirmation may complete
 * long after Login has returned.
 */
#include "battle/client/services/FacebookManager.h"

#include "core/config/ConfigVarManager.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/serial/Json.h"
#include "engine/services/SocialLogin.h"
#include "net/offline/OfflineLoginService.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("FacebookManager");

// Null until RegisterConfigVars has run. The offline Login reads it without a check, so
// registration has to come first.
core::ConfigVar* _userCancelsLogin;

// Opens the network's login and completes `done` with whatever token is there afterwards. The
// token decides about success, not the answer: a token that isn't blank counts as a login even
// beside an error text. With a blank token, a blank error means that the player cancelled.
void LoginWithReadPermissions(engine::ISocialLogin& socialLogin, engine::TaskSource<std::string> done) {
  socialLogin.Login([&socialLogin, done = std::move(done)](const engine::ISocialLogin::LoginAnswer& answer) mutable {
    std::string token = socialLogin.Token();
    if (!engine::TrimBlanks(token).empty()) {
      kLog.Info("Facebook login succeed");
    } else if (engine::TrimBlanks(answer.error).empty()) {
      kLog.Info("Facebook login cancelled by user");
    } else {
      kLog.Error("Facebook login failed (Error={Error};RawResult={RawResult})", answer.error, answer.raw);
    }
    // A confirmation can call its login function more than once, and each call shares this task.
    // TrySet lets the first answer count and ignores later ones.
    done.TrySet(std::move(token));
  });
}

}  // namespace

void FacebookManager::Start() {
  if (!engine::IsMobile()) return;
  // Captures the social login instead of the manager, so the callback doesn't depend on the
  // manager still being there when initialization ends.
  const auto onInitialized = [&socialLogin = _socialLogin] {
    // The callback gets no result, so it has to ask for the state itself to tell a failure from a
    // success.
    if (!socialLogin.IsInitialized()) return kLog.Error("Failed to initialize Facebook");
    socialLogin.ActivateApp();
    kLog.Info("Facebook is initialized");
  };
  // An initialized social login isn't initialized again, but the app is still activated.
  _socialLogin.IsInitialized() ? onInitialized() : _socialLogin.Initialize(onInitialized);
}

void FacebookManager::Logout() {
  if (_socialLogin.IsInitialized()) _socialLogin.Logout();
}

engine::Task<std::string> FacebookManager::Login(ShowLoginConfirmation showLoginConfirmation) {
  engine::TaskSource<std::string> done;
  const engine::Task<std::string> token = done.GetTask();
  // The order of the cases matters: the state of the login is asked only after initialization, and
  // an existing token is returned before any confirmation is shown. A player who is logged in with
  // a blank token goes through the login again.
  if (!_socialLogin.IsInitialized()) {
    kLog.Error("Facebook did not initialized");
    done.Set();
  } else if (_socialLogin.IsLoggedIn() && !engine::TrimBlanks(_socialLogin.Token()).empty()) {
    kLog.Info("Facebook is already logged in");
    done.Set(_socialLogin.Token());
  } else if (showLoginConfirmation) {
    // The function keeps its own copy of `done`, since the local one is gone when the player
    // answers. The task stays open as long as the confirmation holds the function.
    showLoginConfirmation([&socialLogin = _socialLogin, done] { LoginWithReadPermissions(socialLogin, done); });
  } else {
    LoginWithReadPermissions(_socialLogin, done);
  }
  return token;
}

void FacebookManager::LogAppEvent(const std::string& eventName, std::optional<float> valueToSum,
                                  const engine::OrderedMap<std::string, engine::AnyValue>& parameters) {
  if (_socialLogin.IsInitialized()) _socialLogin.Event(eventName, valueToSum, parameters);
}

void FacebookManager::LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                                  const engine::OrderedMap<std::string, std::string>& additionalParameters) {
  if (!_socialLogin.IsInitialized()) return;
  engine::OrderedMap<std::string, std::string> parameters = additionalParameters;
  // Set gives `sku` precedence over an additional parameter of the same name, so such a clash
  // doesn't stop the purchase from being logged.
  parameters.Set("fb_content_id", sku);
  _socialLogin.Purchase(price, currencyCode, parameters);
}

// --- OfflineFacebookManager

void OfflineFacebookManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_userCancelsLogin, {"offline.facebook_manager.user_cancel_login", "false",
                                             "true == use cancel login to Facebook"});
}

void OfflineFacebookManager::Start() {
  core::AccountPreferences::Shared().SetLoginType(core::ExternalLoginProvider::None);
}

// Follows the online flow without a network: the outcome is fixed before the confirmation appears,
// and a cancelled login gives an empty text, as it does online.
engine::Task<std::string> OfflineFacebookManager::Login(ShowLoginConfirmation showLoginConfirmation) {
  std::string token(net::OfflineLoginService::kSocialNetworkToken);
  if (_userCancelsLogin->BoolValue()) {
    kLog.Error("Facebook login failed, user cancel login");
    token.clear();
  }
  engine::TaskSource<std::string> done;
  const engine::Task<std::string> login = done.GetTask();
  if (showLoginConfirmation) {
    // The function owns copies of the token and the task source, because it may run after Login
    // has returned.
    showLoginConfirmation([done, token]() mutable { done.TrySet(std::move(token)); });
  } else {
    done.Set(std::move(token));
  }
  return login;
}

void OfflineFacebookManager::LogAppEvent(const std::string& eventName, std::optional<float>,
                                         const engine::OrderedMap<std::string, engine::AnyValue>& parameters) {
  // The event ends here in the log. Its value to sum isn't part of the line.
  kLog.Debug("Facebook send event (eventName={eventName};parameters={parameters})", eventName,
             engine::ToJson(parameters, engine::JsonOptions::Meta()));
}

void OfflineFacebookManager::LogPurchase(const std::string& price, const std::string& currencyCode,
                                         const std::string& sku,
                                         const engine::OrderedMap<std::string, std::string>& additionalParameters) {
  kLog.Debug(
      "Facebook send purchase "
      "(price={price};currencyCode={currencyCode};sku={sku};additionalParameters={additionalParameters})",
      price, currencyCode, sku, engine::ToJson(additionalParameters, engine::JsonOptions::Meta()));
}

}  // namespace battle
