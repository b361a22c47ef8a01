#include "battle/client/services/GooglePlayManager.h"

#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/services/GamesLogin.h"

namespace battle {

namespace {

const engine::Logger _logger = engine::Logger::Get("GooglePlayManager");

}

engine::Task<std::string> GooglePlayManager::Login() {
  using Status = engine::IGamesLogin::Status;
  engine::TaskSource<std::string> done;
  if (engine::Platform() != engine::PlatformKind::Android) {
    _logger.Error("GooglePlay can't be activated");
    done.Set();
    return done.GetTask();
  }
  _gamesLogin.SignIn([&gamesLogin = _gamesLogin, done](Status status) mutable {
    if (status != Status::Success) {
      if (status == Status::Cancelled) {
        _logger.Warn("GooglePlay login cancelled");
      } else {
        _logger.Error("GooglePlay login failed (status={status})", status);
      }
      done.TrySet();
      return;
    }
    _logger.Info("GooglePlay logged in, getting access token");
    gamesLogin.ServerCode([done](std::string code) mutable {
      if (code.empty()) {
        _logger.Error("Can't get access token for GooglePlay");
      } else {
        _logger.Info("Got access token for GooglePlay");
      }
      done.TrySet(std::move(code));
    });
  });
  return done.GetTask();
}

}  // namespace battle
