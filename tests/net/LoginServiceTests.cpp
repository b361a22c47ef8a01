/*
 * Checks how PlayFabLoginService turns a backend's answers into login, link and token results. The
 * scripted backend holds the next answer in its fields and records the calls, so a test sets a
 * field, calls the service and lets Get run frames until the task is done.
 */
#include <gtest/gtest.h>

#include "engine/testing/ScriptedServices.h"
#include "engine/testing/TestFrames.h"
#include "net/login/PlayFabLoginService.h"

namespace net {

namespace {

using engine::BackendError;
using Result = ILoginService::LoginResult;

class LoginServiceTest : public testing::Test {
 protected:
  // Five frames are enough for answers without a waiting time. Longer waits have to be stepped
  // through before calling this.
  template <class T>
  T Get(const engine::Task<T>& task) {
    for (int i = 0; i < 5 && !task.IsFinished(); ++i) frames.Step();
    return task.Result();
  }

  engine::TestFrames frames;
  engine::ScriptedLoginBackend backend;
  PlayFabLoginService service{backend};
};

}  // namespace

TEST_F(LoginServiceTest, AFailedLoginTellsWhetherThePlayerIsUnknown) {
  backend.login.entityToken = "entity";
  EXPECT_TRUE(Get(service.LoginWithCustomId("me", true)).IsSuccess());
  ASSERT_TRUE(service.LastLoginResult());
  EXPECT_EQ(service.LastLoginResult()->EntityToken, "entity");

  backend.login.error = BackendError{BackendError::kAccountNotFound, "nobody"};
  const Result unknown = Get(service.LoginWithFacebook("token", false));
  EXPECT_EQ(unknown.ErrorCode, ILoginService::LoginErrorCodes::UserNotFound);
  EXPECT_EQ(unknown.Error, "nobody");
  // A failed login also clears the result of the earlier successful one.
  EXPECT_FALSE(service.LastLoginResult());
  backend.login.error = BackendError{1, "broken"};
  EXPECT_EQ(Get(service.LoginWithGooglePlayGamesServices("code", false)).ErrorCode,
            ILoginService::LoginErrorCodes::UnknownError);
  EXPECT_EQ(backend.calls,
            (std::vector<std::string>{"LoginWithCustomId(me, create)", "LoginWithSocialToken(token, existing)",
                                      "LoginWithGamesCode(code, existing)"}));
}

TEST_F(LoginServiceTest, TooManyLoginsHaveToWaitTenSeconds) {
  backend.login.error = BackendError{BackendError::kTooManyRequests, "slower"};
  Get(service.LoginWithCustomId("me", true));
  // The backend would accept logins again from here on, so the delay that follows is the service's
  // own.
  backend.login.error.reset();

  const engine::Task<Result> throttled = service.LoginWithCustomId("me", true);
  // After 9 seconds the second login still hasn't reached the backend. Two more make 11, which is
  // past the ten-second wait.
  for (int i = 0; i < 9; ++i) frames.Step(1);
  EXPECT_EQ(backend.calls.size(), 1u);
  frames.Step(2);
  EXPECT_TRUE(Get(throttled).IsSuccess());
  service.LoginWithCustomId("me", true);
  EXPECT_EQ(backend.calls.size(), 3u) << "after ten seconds logins are sent again";
}

TEST_F(LoginServiceTest, TokensAboutToEndAreNotUpToDate) {
  Result result;
  EXPECT_FALSE(result.IsUpToDate());
  // Exactly the minimum duration left is still too little, and one tick more is enough. A result
  // without an expiration is never up to date.
  result.EntityTokenExpiration = frames.Clock().UtcNow() + Result::MinTokenDuration;
  EXPECT_FALSE(result.IsUpToDate());
  *result.EntityTokenExpiration += engine::Duration::FromTicks(1);
  EXPECT_TRUE(result.IsUpToDate());
}

TEST_F(LoginServiceTest, LinkedIdentitiesAreNoFailure) {
  struct Case {
    std::optional<BackendError> error;
    bool success, firstLink;
  };
  // Both "already linked" errors count as success, and FirstLink alone tells them from a new link.
  for (const Case& c : {Case{{}, true, true},
                        {BackendError{BackendError::kAccountAlreadyLinked, ""}, true, false},
                        {BackendError{BackendError::kLinkedAccountAlreadyClaimed, ""}, true, false},
                        {BackendError{1, ""}, false, false}}) {
    backend.linkError = c.error;
    for (const auto& completed :
         {Get(service.LinkFacebookAccount("token")), Get(service.LinkGooglePlayGamesServicesAccount("code"))}) {
      EXPECT_EQ(completed.Success, c.success);
      EXPECT_EQ(completed.FirstLink, c.firstLink);
    }
  }
  using Link = ILoginService::CheckLoginLinkResult;
  EXPECT_EQ(Get(service.CheckLoginLink()), Link::NoLink);
  backend.account.gamesId = "g";
  EXPECT_EQ(Get(service.CheckLoginLink()), Link::LinkedWithGooglePlayGamesServices);
  // Both ids are set now, and the social one wins over the games one.
  backend.account.socialId = "s";
  EXPECT_EQ(Get(service.CheckLoginLink()), Link::LinkedWithFacebook);
  backend.account.error = BackendError{1, ""};
  EXPECT_EQ(Get(service.CheckLoginLink()), Link::UnknownError);
}

}  // namespace net
