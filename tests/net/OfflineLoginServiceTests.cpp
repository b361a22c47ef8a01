/*
 * Checks which logins an OfflineLoginService fails, and how long it delays them, for the error
 * codes set in its config variable.
 */
#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "engine/testing/TestFrames.h"
#include "net/offline/OfflineLoginService.h"

namespace net {

TEST(OfflineLoginService, FailsAsConfigured) {
  engine::TestFrames frames;
  core::ConfigVarManager vars;
  OfflineLoginService::RegisterConfigVars(vars);
  // Returns the login's errors and how many seconds it took.
  const auto finish = [&](const engine::Task<ILoginService::LoginResult>& login, int seconds = 0) {
    int steps = 0;
    // A step is a tenth of a second, and the division drops the rest, so 100 to 109 steps count as
    // 10 seconds.
    for (; !login.IsFinished(); ++steps) frames.Step(0.1);
    EXPECT_EQ(steps / 10, seconds);
    return login.Result().Error.value_or("");
  };
  struct Case {
    const char* errorCode;
    std::string first;
    int secondsToSecond;
    std::string social;
  };
  // Codes 1 and 2 fail just the first device login, and after 2 the next one takes ten seconds.
  // Code 3 affects social logins alone.
  for (const Case& c : {Case{"0", "", 0, ""},
                        {"1", "Login failed", 0, "Unknown error"},
                        {"2", "Login failed", 10, "Unknown error"},
                        {"3", "", 0, "User not found"}}) {
    vars.Get("offline.login_service.login_failed_error_code")->SetValue(c.errorCode);
    OfflineLoginService service;
    EXPECT_EQ(finish(service.LoginWithCustomId("device", true)), c.first);
    EXPECT_EQ(service.IsClientLoggedIn(), c.first.empty());
    EXPECT_EQ(finish(service.LoginWithCustomId("device", true), c.secondsToSecond), "");
    EXPECT_EQ(service.LastLoginResult()->EntityToken, "device");
    EXPECT_EQ(finish(service.LoginWithFacebook(std::string(OfflineLoginService::kSocialNetworkToken), true)), c.social);
    // A foreign token is refused even with code 0.
    EXPECT_NE(finish(service.LoginWithFacebook("a stranger's", true)), "");
  }
}

}  // namespace net
