/*
 * Tests the login and the latency measurement over HTTP against servers on this machine. In the
 * login tests the fixture looks up a prepared answer by the name of the call and records each
 * request with its token and body, so a test prepares answers, calls the service and then compares
 * the record. The server works on its own threads, so the answers and the record are shared under
 * one mutex. The latency test uses a server of its own that delays or withholds answers.
 */
#include <map>
#include <mutex>

#include <gtest/gtest.h>

#include "engine/testing/Await.h"
#include "engine/testing/LocalHttpServer.h"
#include "engine/testing/LogCapture.h"
#include "net/login/PlayFabLoginService.h"
#include "net/login/WebLoginBackend.h"
#include "net/matchmaking/WebLatency.h"

namespace net {

namespace {

using Result = ILoginService::LoginResult;

// A login service that answers each call as the test wants.
class WebLoginTest : public testing::Test {
 protected:
  // An answer stays in place for repeated calls until another one replaces it.
  void Answer(const std::string& call, int status, std::string body) {
    const std::lock_guard lock(_mutex);
    _answers[call] = {status, std::move(body)};
  }
  // Returns and forgets the calls so far, each as "LoginWithCustomID [token] {...}".
  std::vector<std::string> Posts() {
    const std::lock_guard lock(_mutex);
    return std::exchange(_posts, {});
  }

 private:
  engine::HttpResponse Respond(const engine::HttpRequest& request) {
    const std::lock_guard lock(_mutex);
    // The name of the call is what follows the prefix: `/login/GetAccountInfo` becomes
    // `GetAccountInfo`.
    const std::string call = request.url.substr(std::string("/login/").size());
    std::string token;
    for (const auto& [name, value] : request.headers)
      if (name == "Authorization") token = '[' + value + "] ";
    _posts.push_back(call + ' ' + token + request.body);
    // A call without a prepared answer gets a default response, which `[]` adds to the map.
    return _answers[call];
  }

  std::mutex _mutex;  // the server answers on its own threads
  std::map<std::string, engine::HttpResponse> _answers;
  std::vector<std::string> _posts;
  // Declared after the mutex and the two containers, so it is destroyed before them and its
  // threads never use members that are gone. `backend` needs its address and therefore comes later
  // still.
  engine::LocalHttpServer _server{[this](const engine::HttpRequest& request) { return Respond(request); }};

 protected:
  engine::LogCapture log;
  WebLoginBackend backend{_server.Url("/login/")};
  PlayFabLoginService service{backend};
};

}  // namespace

TEST_F(WebLoginTest, CallsAfterALoginCarryItsToken) {
  backend.SetTitle("42");
  Answer("LoginWithCustomID", 200,
         R"({"EntityToken": {"EntityToken": "first", "TokenExpiration": "2033-05-18T03:33:20Z"}, "PlayFabId": "me"})");
  // A login without an expiration date is still a login: its token replaces the first one.
  Answer("LoginWithFacebook", 200, R"({"EntityToken": {"EntityToken": "second", "TokenExpiration": null}})");
  // A success status alone isn't enough. This login fails for want of a token, and the earlier
  // login stays in force.
  Answer("LoginWithGooglePlayGamesServices", 200, "{}");
  Answer("LinkFacebookAccount", 200, "");
  // This failure means that the account is linked already, so the service reports success, but not
  // a first link.
  Answer("LinkGooglePlayGamesServicesAccount", 400, R"({"ErrorCode": 1012, "ErrorReport": "Somebody else's"})");
  Answer("GetAccountInfo", 200,
         R"({"AccountInfo": {"FacebookInfo": null, "GooglePlayGamesInfo": {"GooglePlayGamesPlayerId": "g"}}})");

  const Result login = engine::Await(service.LoginWithCustomId("device", true));
  EXPECT_EQ(login.EntityToken, "first");
  EXPECT_EQ(login.PlayFabId, "me");
  // 2033-05-18T03:33:20Z is 2,000,000,000 seconds after the start of 1970.
  EXPECT_EQ(login.EntityTokenExpiration, engine::UtcTime::FromUnixSeconds(2'000'000'000));
  EXPECT_EQ(engine::Await(service.CheckLoginLink()),
            ILoginService::CheckLoginLinkResult::LinkedWithGooglePlayGamesServices);
  EXPECT_TRUE(engine::Await(service.LinkFacebookAccount("social")).FirstLink);
  EXPECT_EQ(engine::Await(service.LoginWithFacebook("social", false)).EntityToken, "second");
  const auto link = engine::Await(service.LinkGooglePlayGamesServicesAccount("code"));
  EXPECT_TRUE(link.Success && !link.FirstLink);
  EXPECT_FALSE(engine::Await(service.LoginWithGooglePlayGamesServices("code", false)).IsSuccess())
      << "the login has no token";
  EXPECT_TRUE(service.IsClientLoggedIn());
  service.Logoff();
  EXPECT_FALSE(service.IsClientLoggedIn());
  // Only the request matters here: after the logoff it must go out without a token.
  engine::Await(service.CheckLoginLink());

  // Logins go out without a token, even while another login is in force. The other calls carry the
  // token of the latest successful login, so `[first]` turns into `[second]` after the login with
  // Facebook. The two logins that pass `false` have no `CreateAccount` in their body.
  EXPECT_EQ(Posts(), (std::vector<std::string>{
                         R"(LoginWithCustomID {"TitleId":"42","CustomId":"device","CreateAccount":true})",
                         R"(GetAccountInfo [first] {"TitleId":"42"})",
                         R"(LinkFacebookAccount [first] {"TitleId":"42","AccessToken":"social"})",
                         R"(LoginWithFacebook {"TitleId":"42","AccessToken":"social"})",
                         R"(LinkGooglePlayGamesServicesAccount [second] {"TitleId":"42","ServerAuthCode":"code"})",
                         R"(LoginWithGooglePlayGamesServices {"TitleId":"42","ServerAuthCode":"code"})",
                         R"(GetAccountInfo {"TitleId":"42"})"}));
}

TEST_F(WebLoginTest, FailuresTellWhyButNoSecrets) {
  struct Case {
    int status;
    const char* body;
    const char* error;
  };
  // The service's own report is passed on, as with `Nobody`, unless it repeats the custom id.
  // Then, and when the body can't be read, the error names only the call and the kind of failure.
  for (const Case& c :
       {Case{400, R"({"ErrorCode": 1001, "ErrorReport": "Nobody"})", "Nobody"},
        {400, R"({"ErrorCode": 1001, "ErrorReport": "There is no device-id"})", "LoginWithCustomID: BadRequest"},
        {502, "<html>device-id</html>", "LoginWithCustomID: BadGateway"},
        {200, R"({"EntityToken": "device-id"})", "LoginWithCustomID: The answer can't be read"}}) {
    Answer("LoginWithCustomID", c.status, c.body);
    const Result result = engine::Await(service.LoginWithCustomId("device-id", false));
    EXPECT_EQ(result.Error, c.error) << c.body;
    // The code 1001 has to give `UserNotFound` even where the report itself is withheld.
    EXPECT_EQ(result.ErrorCode == ILoginService::LoginErrorCodes::UserNotFound,
              std::string_view(c.body).find("1001") != std::string_view::npos);
  }
  EXPECT_EQ(log.Text().find("device-id"), std::string::npos) << log.Text();

  // Without a server that answers, the login still ends with a text that says why.
  WebLoginBackend nowhere("http://127.0.0.1:1");
  EXPECT_FALSE(engine::Await(PlayFabLoginService(nowhere).LoginWithCustomId("device-id", true)).Error->empty());
}

TEST(WebLoginBackend, SecretsGoOverHttpsOrStayOnThisMachine) {
  // HTTPS is accepted for a remote host, plain HTTP only for this machine, with or without a port
  // and path.
  for (const char* safe : {"https://example.com/login", "http://localhost", "http://localhost:5001/", "http://[::1]:80",
                           "http://127.0.0.1/login"})
    EXPECT_TRUE(WebLoginBackend::IsSafeAddress(safe)) << safe;
  for (const char* unsafe :
       {"", "example.com", "http://example.com", "http://localhost.example.com", "http://127.0.0.1@example.com",
        "http://localhost:80@example.com", "http://127.0.0.1.1", "http://localhost:80.example.com", "ftp://localhost"})
    EXPECT_FALSE(WebLoginBackend::IsSafeAddress(unsafe)) << unsafe;
}

TEST(WebLatency, IsTheMedianOfTheAnswersInTime) {
  std::atomic<int> requests = 0;
  const engine::LocalHttpServer near([&](const engine::HttpRequest& request) {
    const int number = ++requests;
    if (request.method != "HEAD" || number == 2) return engine::HttpResponse();  // this request is never answered
    // Request 1 waits 20 ms and request 3 waits 60 ms, so the median of the two is at least 40.
    // The 404 counts as an answer, since only the time matters.
    std::this_thread::sleep_for(std::chrono::milliseconds(20 * number));
    return engine::HttpResponse{404};
  });
  // `Measure` takes a host and port without a scheme.
  const std::string host = near.Url("").substr(std::string("http://").size());
  WebLatency latency;
  const engine::LatencyResult result =
      engine::Await(latency.Measure({{"near", host}, {"nowhere", "127.0.0.1:1"}}, 500, 3, 4));
  ASSERT_EQ(result.regions.size(), 2u);
  for (const engine::RegionLatency& region : result.regions) {
    const bool isNear = region.region == "near";
    // `near` loses only its second request. Nothing answers for `nowhere`, so all three of its
    // requests count as timeouts and there are no measurements.
    EXPECT_EQ(region.timeouts, isNear ? 1 : 3);
    EXPECT_EQ(region.error, isNear ? engine::LatencyError::Success : engine::LatencyError::NoResult);
    EXPECT_EQ(region.measurementsMs.size(), isNear ? 2u : 0u);
    EXPECT_GE(region.latencyMs, isNear ? 40 : -1);
  }
}

}  // namespace net
