/*
 * Logs the player in at the games service and returns a code for the server, with an offline
 * counterpart that returns a fixed token. Online, two callbacks follow each other: the sign-in,
 * and after its success the request for the code. Each path ends the task with a text, and an
 * empty one stands for cancelling as well as for failure, so callers can tell these apart only in
 * the log.
 */
#include "battle/client/services/GooglePlayManager.h"

#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/services/GamesLogin.h"
#include "net/offline/OfflineLoginService.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("GooglePlayManager");

// Filled by RegisterConfigVars, which has to run before the offline Login reads it.
core::ConfigVar* _userCancelsLogin;

}  // namespace

engine::Task<std::string> GooglePlayManager::Login() {
  using Status = engine::IGamesLogin::Status;
  engine::TaskSource<std::string> done;
  if (engine::Platform() != engine::PlatformKind::Android) {
    kLog.Error("GooglePlay can't be activated");
    done.Set();
    return done.GetTask();
  }
  // Both callbacks hold copies of `done` and none of them uses the manager, so they can finish the
  // task after Login has returned.
  _gamesLogin.SignIn([&gamesLogin = _gamesLogin, done](Status status) mutable {
    if (status != Status::Success) {
      if (status == Status::Cancelled) {
        kLog.Warn("GooglePlay login cancelled");
      } else {
        kLog.Error("GooglePlay login failed (status={status})", status);
      }
      done.TrySet();
      return;
    }
    kLog.Info("GooglePlay logged in, getting access token");
    gamesLogin.ServerCode([done](std::string code) mutable {
      if (code.empty()) {
        kLog.Error("Can't get access token for GooglePlay");
      } else {
        kLog.Info("Got access token for GooglePlay");
      }
      // An empty code is passed on as it is, since it already means failure to the caller.
      done.TrySet(std::move(code));
    });
  });
  return done.GetTask();
}

void OfflineGooglePlayManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_userCancelsLogin, {"offline.google_play_manager.user_cancel_login", "false",
                                             "true == use cancel login to GooglePlay"});
}

engine::Task<std::string> OfflineGooglePlayManager::Login() {
  if (!_userCancelsLogin->BoolValue()) co_return std::string(net::OfflineLoginService::kGamesServiceToken);
  kLog.Error("GooglePlay login failed, user cancel login");
  co_return std::string();
}

}  // namespace battle
