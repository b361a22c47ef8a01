#include "battle/client/services/FacebookManager.h"

#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/services/SocialLogin.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("FacebookManager");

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
    done.TrySet(std::move(token));
  });
}

}  // namespace

void FacebookManager::Logout() {
  if (_socialLogin.IsInitialized()) _socialLogin.Logout();
}

engine::Task<std::string> FacebookManager::Login(ShowLoginConfirmation showLoginConfirmation) {
  engine::TaskSource<std::string> done;
  const engine::Task<std::string> token = done.GetTask();
  if (!_socialLogin.IsInitialized()) {
    kLog.Error("Facebook did not initialized");
    done.Set();
  } else if (_socialLogin.IsLoggedIn() && !engine::TrimBlanks(_socialLogin.Token()).empty()) {
    kLog.Info("Facebook is already logged in");
    done.Set(_socialLogin.Token());
  } else if (showLoginConfirmation) {
    showLoginConfirmation([&socialLogin = _socialLogin, done] { LoginWithReadPermissions(socialLogin, done); });
  } else {
    LoginWithReadPermissions(_socialLogin, done);
  }
  return token;
}

void FacebookManager::LogPurchase(const std::string& price, const std::string& currencyCode, const std::string& sku,
                                  const engine::OrderedMap<std::string, std::string>& additionalParameters) {
  if (!_socialLogin.IsInitialized()) return;
  engine::OrderedMap<std::string, std::string> parameters = additionalParameters;
  parameters.Set("fb_content_id", sku);
  _socialLogin.Purchase(price, currencyCode, parameters);
}

}  // namespace battle
