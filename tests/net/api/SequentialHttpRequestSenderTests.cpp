/*
 * Drives the sequential sender against the fixture's web server and checks retries, time limits,
 * token renewal, queue order and the reporting of failures. A typical test logs in, prepares
 * answers, sends, and compares the recorded posts with the attempts it expects. Because the last
 * answer of an address is repeated, a single {500} makes all attempts fail. After such a failure
 * the sender asks "/everywhere", and that answer helps to decide which problem is published and
 * whether the login is kept.
 */
#include "SenderFixture.h"
#include "engine/base/Error.h"
#include "engine/tasks/Workers.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "meta/api/AccountApi.h"
#include "meta/api/MatchmakingApi.h"
#include "meta/api/ShelterApi.h"
#include "meta/api/ShopApi.h"

namespace net {

using engine::Await;
using engine::Duration;
using meta::CheckShopsStateApi;
using meta::ErrorInfo;
using Strings = std::vector<std::string>;

namespace {

const std::string kShops = "/meta-service/shopping/check-shops-state";
const std::string kRefresh = "/auth-service/auth/refresh-token";
const std::string kLogin = "/auth-service/auth/login";

// Throws while the request's body is being written, which makes a request fail before it can be
// sent.
struct Unwritable {
  ENGINE_RECORD(Unwritable)
  std::string ToText() const { throw engine::Error("unwritable"); }
  static std::optional<Unwritable> Parse(std::string_view) { return {}; }
};
void Unwritable::Describe(engine::TypeBuilder<Unwritable>& t) {
  t.AsText<&Unwritable::ToText, &Unwritable::Parse>();
}

// Values{1} means one default element, since an int can't become an Unwritable; with an empty list
// ToText would not run. The response is declared inside the base's arguments because the two types
// name each other.
struct UnwritableRequest : meta::AbstractHttpRequest<struct UnwritableResponse, meta::Routes::Meta::kGetUpdates> {
  ENGINE_TYPE(UnwritableRequest)
  std::vector<Unwritable> Values{1};
};
void UnwritableRequest::Describe(engine::TypeBuilder<UnwritableRequest>& t) {
  t.Field("Values", &UnwritableRequest::Values);
}
struct UnwritableResponse : meta::AbstractHttpResponse<UnwritableRequest> {};

class SequentialHttpRequestSenderTest : public SenderFixture {
 protected:
  // Returns whether the shops have changed, or the error.
  std::string AskForShops() {
    // The error is looked at first, because a failed response has no meaningful ShopChanged.
    const auto response = Await(metaService->Send(CheckShopsStateApi::Request()));
    if (response.ErrorInfo) return response.ErrorInfo->ToString();
    return response.ShopChanged ? "yes" : "no";
  }
};

}  // namespace

TEST_F(SequentialHttpRequestSenderTest, RetriesUnderTheSameRequestId) {
  LogIn();
  // The body of the 500 is well-formed and says false, so the final answer also shows that a
  // failed attempt's body isn't taken as the result.
  Answer(kShops, {{500, R"({"ShopChanged":false})"}, {200, R"({"ShopChanged":true})"}});
  std::optional<bool> answer;
  metaService->Send(CheckShopsStateApi::Request(), [&](const CheckShopsStateApi::Response& response) {
    EXPECT_TRUE(engine::IsMainThread());
    answer = response.ShopChanged;
  });
  // This request waits in the queue behind the first, so its answer comes later.
  EXPECT_EQ(AskForShops(), "yes");
  EXPECT_EQ(answer, true);
  const std::vector<Post> posts = Posts();
  // Two attempts of the first request and one of AskForShops, which gets the repeated 200.
  // Attempts of one request share an id, while another request has its own.
  ASSERT_EQ(posts.size(), 3u);
  EXPECT_EQ(posts[0].Url, kShops);
  EXPECT_EQ(posts[0].Body, "{}");
  EXPECT_EQ(posts[0].RequestId.size(), 36u);
  EXPECT_EQ(posts[0].RequestId, posts[1].RequestId);
  EXPECT_NE(posts[1].RequestId, posts[2].RequestId);
  EXPECT_EQ(posts[1].Token, Token("first"));
}

TEST_F(SequentialHttpRequestSenderTest, GoesOnWhenAnAnswerIsLateOrBroken) {
  LogIn();
  // Three attempts: the first gets no answer, the second gets broken JSON, and the third succeeds.
  Answer(kShops, {{0}, {200, R"({"ShopChanged":)"}, {200, R"({"ShopChanged":true})"}});
  const auto task = metaService->Send(CheckShopsStateApi::Request());
  while (Posts().empty()) frames.Step(0);
  // The first attempt must have reached the server before the clock moves, or its time limit would
  // not yet be running. After 12.9 s it is still waiting; the last 0.1 s makes it 13 s and starts
  // the next attempt.
  frames.Clock().Advance(Duration::FromSeconds(12.9));
  frames.Step(0);
  EXPECT_EQ(Posts().size(), 1u);
  frames.Clock().Advance(Duration::FromSeconds(0.1));
  EXPECT_TRUE(Await(task).ShopChanged);
  EXPECT_EQ(Posts().size(), 3u);
}

TEST_F(SequentialHttpRequestSenderTest, RenewsItsTokenOnceForARequest) {
  LogIn();
  // The first 401 leads to a refresh. The second one, already with the new token, leads to a plain
  // retry and not to another refresh, so four posts are expected.
  Answer(kShops, {{401}, {401}, {200, R"({"ShopChanged":true})"}});
  Answer(kRefresh, {{200, R"({"RefreshResult":{"Token":")" + Token("second") + "\"}}"}});
  EXPECT_EQ(AskForShops(), "yes");
  Strings tokens;
  // Cuts the token from its last dot on, so an entry is the address followed by ".first" or
  // ".second".
  for (const Post& post : Posts()) tokens.push_back(post.Url + post.Token.substr(post.Token.rfind('.')));
  EXPECT_EQ(tokens, (Strings{kShops + ".first", kRefresh + ".first", kShops + ".second", kShops + ".second"}));
}

TEST_F(SequentialHttpRequestSenderTest, BattleServersStayLoggedIn) {
  const std::string login = "/auth-service/auth/login-as-session-server";
  const auto answerWith = [this](const std::string& token) {
    return engine::HttpResponse{200, R"({"Token":")" + Token(token) + "\"}"};
  };
  MakeSender(true);
  // The three answers are used by the explicit login, by the renewal that fails during the first
  // question, and by the renewal during the second.
  Answer(login, {answerWith("first"), {503}, answerWith("second")});
  Await(auth->LoginAsSessionServer("secret"));
  // Each question meets one 401 and then logs in again. The first ends there with a network error;
  // the second goes on to the 200. No problem is published, so the failed renewal doesn't cost the
  // server its ability to log in later.
  Answer(kShops, {{401}, {401}, {200, "{}"}});
  EXPECT_TRUE(AskForShops().ends_with("ErrorCode=NetworkError")) << "the second login has failed";
  EXPECT_EQ(AskForShops(), "no");
  EXPECT_EQ(problems, Strings());
  std::vector<Post> posts = Posts();
  // Leaves the logins, so the loop below can check that the key of the first login is sent again
  // with the later ones.
  std::erase_if(posts, [&](const Post& post) { return post.Url != login; });
  ASSERT_EQ(posts.size(), 3u);
  for (const Post& post : posts) EXPECT_EQ(post.Body, R"({"SessionServerKey":"secret"})");
  EXPECT_TRUE(Posts().back().Token.ends_with(".second"));
}

TEST_F(SequentialHttpRequestSenderTest, RefusesAtOnceWithoutALogin) {
  std::string message;
  // Nothing steps the frames before the check, so the callback has to run inside Send.
  metaService->Send(CheckShopsStateApi::Request(),
                    [&](const CheckShopsStateApi::Response& response) { message = response.ErrorInfo->ToString(); });
  EXPECT_EQ(message, "Message=Return error response, wait for relogin;ErrorCode=ErrorAlreadyProcessed");
  EXPECT_EQ(AskForShops(), message);

  LogIn();
  const auto queued = metaService->Send(CheckShopsStateApi::Request());
  // No frame has run since the request was queued, so it is refused before it reaches the server
  // and Urls() stays empty.
  auth->ResetLogin();
  EXPECT_EQ(Await(queued).ErrorInfo->ToString(), message) << "a request that waits in the queue is refused, too";
  EXPECT_EQ(Urls(), Strings());
}

TEST_F(SequentialHttpRequestSenderTest, FailuresAreReportedByTheirCause) {
  struct Case {
    bool isMatchmaking;
    int everywhere;
    ErrorInfo::Code code;
    bool staysLoggedIn;
    Strings problems;
  };
  // With "/everywhere" reachable, the fault lies with the services; otherwise a new login is
  // needed. Matchmaking is milder: if "/everywhere" answers, here with 204, the request ends as a
  // network error, the login stays and no problem is published.
  for (const Case& c : {Case{false, 200, ErrorInfo::Code::ErrorAlreadyProcessed, false, {"ServicesUnavailable"}},
                        {false, 503, ErrorInfo::Code::ErrorAlreadyProcessed, false, {"NeedRelogin"}},
                        {true, 204, ErrorInfo::Code::NetworkError, true, {}},
                        {true, 503, ErrorInfo::Code::ErrorAlreadyProcessed, false, {"NeedRelogin"}}}) {
    SCOPED_TRACE(engine::EnumText(c.code) + std::to_string(c.everywhere) + (c.isMatchmaking ? "m" : ""));
    // Needed in each round, since three of the four cases lose the login. The counters below
    // belong to the fixture and would otherwise add up over the cases.
    LogIn();
    problems.clear();
    failedRequests = 0;
    engine::LogCapture log;
    Answer(kShops, {{500, "{no}"}});
    Answer("/matchmaking-service/matchmaking/get-qos-servers", {{500, "{no}"}});
    Answer("/everywhere", {{c.everywhere}});
    const std::optional<ErrorInfo> error = c.isMatchmaking
                                               ? Await(matchmaking->Send(meta::GetQosServersRequest())).ErrorInfo
                                               : Await(metaService->Send(CheckShopsStateApi::Request())).ErrorInfo;
    ASSERT_TRUE(error);
    EXPECT_EQ(error->ErrorCode, c.code);
    EXPECT_TRUE(error->Message.ends_with(";StatusCode=InternalServerError)")) << error->Message;
    EXPECT_EQ(sender->IsLoggedIn(), c.staysLoggedIn);
    EXPECT_EQ(problems, c.problems);
    EXPECT_EQ(failedRequests, 1);
    // Three attempts at the service and one request to "/everywhere".
    EXPECT_EQ(Posts().size(), 4u);
    // The body "{no}" is expected in the log with its braces turned into parentheses.
    EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Failed response string=(no)"), 1) << log.Text();
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "Failed to process request ("), 1) << log.Text();
    // The token must not show up in the log, not even at the most detailed level.
    EXPECT_EQ(log.Count(engine::LogLevel::Trace, Token("first")), 0);
  }
}

TEST_F(SequentialHttpRequestSenderTest, UnwritableRequestGetsAnError) {
  LogIn();
  const UnwritableResponse response = Await(metaService->Send(UnwritableRequest()));
  EXPECT_EQ(response.ErrorInfo->ToString(), "Message=unwritable;ErrorCode=ErrorAlreadyProcessed");
  // The body can't be written, so the service never sees the request. It still counts as a failure
  // that asks "/everywhere" and loses the login.
  EXPECT_EQ(Urls(), (Strings{"/everywhere"}));
  EXPECT_EQ(problems, (Strings{"ServicesUnavailable"}));
  EXPECT_EQ(failedRequests, 1);
}

TEST_F(SequentialHttpRequestSenderTest, ANewLoginSurvivesTheOneThatIsLost) {
  LogIn();
  Answer(kShops, {{500}});
  bool isForgottenCalled = false;
  const auto failing = metaService->Send(CheckShopsStateApi::Request());
  // Still in the queue when the login is lost. Its callback is dropped without a call, while the
  // awaited request behind it gets an error, so that its task can end.
  metaService->Send(CheckShopsStateApi::Request(), [&](const auto&) { isForgottenCalled = true; });
  const auto awaited = metaService->Send(CheckShopsStateApi::Request());
  // Sent before the first request has failed. It must wait its turn and be answered after the old
  // login is lost, or that loss would wipe out the new one. The expected addresses show this
  // order.
  const auto login = auth->Login(meta::LoginRequest());
  EXPECT_TRUE(Await(login).IsLoggedIn());
  EXPECT_TRUE(sender->IsLoggedIn());
  EXPECT_EQ(Await(awaited).ErrorInfo->Message, "Return error response, wait for relogin");
  EXPECT_FALSE(isForgottenCalled);
  EXPECT_EQ(Urls(), (Strings{kShops, kShops, kShops, "/everywhere", kLogin}));
}

TEST_F(SequentialHttpRequestSenderTest, HasAsManyAttemptsAsTimeLimits) {
  struct Case {
    const char* timeouts;
    size_t attempts;
  };
  // Parts that are empty or no number are skipped: "2;;3" gives two limits and "1;x" one. An empty
  // text leaves no attempt at all, and the request fails at once.
  for (const Case& c : {Case{"2;;3", 2}, {"", 0}, {"1;x", 1}}) {
    vars.Get("network.sender.request_max_timeout.meta")->SetValue(c.timeouts);
    // The test makes a new sender after changing the variable, so that the new limits apply.
    MakeSender();
    LogIn();
    Answer(kShops, {{500}});
    AskForShops();
    // The added 1 is the request to "/everywhere".
    EXPECT_EQ(Posts().size(), c.attempts + 1) << c.timeouts;
  }
  vars.Get("network.sender.request_max_timeout.meta")->SetValue("1");
  MakeSender();
  LogIn();
  // The 401 uses up the only attempt. The token is renewed, but no attempt is left to use it, so
  // the request ends with the general error.
  Answer(kShops, {{401}});
  Answer(kRefresh, {{200, R"({"RefreshResult":{"Token":")" + Token("second") + "\"}}"}});
  EXPECT_EQ(AskForShops(), "Message=Fail to execute send internal, unknown error;ErrorCode=ErrorAlreadyProcessed");
}

TEST_F(SequentialHttpRequestSenderTest, LogsInWithATokenThatCanBeRead) {
  struct Case {
    std::string login;
    bool isLoggedIn;
    bool hasError;
  };
  const std::string update = R"({"Status":4,"Token":")" + Token("a") + "\"}";
  // Status 4 still logs in, while Status 3 keeps the player out without an error, although a token
  // is present. The last two tokens have a middle part that can't be read, which is an error.
  for (const Case& c : {Case{update, true, false},
                        {R"({"Status":3,"Token":")" + Token("b") + "\"}", false, false},
                        {R"({"Token":"a.###.b"})", false, true},
                        {R"({"Token":"a.bm9KU09O.b"})", false, true}}) {
    MakeSender();
    Answer(kLogin, {{200, R"({"AccountId":"00000000-0000-0000-0000-00000000000b","LoginResult":)" + c.login + "}"}});
    const meta::LoginResponse response = Await(auth->Login(meta::LoginRequest()));
    EXPECT_EQ(sender->IsLoggedIn(), c.isLoggedIn) << c.login;
    // The server sends an account id in all cases; it may reach the caller only with a working
    // login.
    EXPECT_EQ(response.AccountId.IsEmpty(), !c.isLoggedIn) << response.AccountId.ToString();
    EXPECT_EQ(response.ErrorInfo.has_value(), c.hasError) << c.login;
  }
  // A token without a payload has no addresses.
  Answer(kLogin, {{200, R"({"LoginResult":{"Token":"single"}})"}});
  EXPECT_TRUE(Await(auth->Login(meta::LoginRequest())).IsLoggedIn());
  engine::LogCapture log;
  AskForShops();
  EXPECT_GT(log.Count(engine::LogLevel::Error, "No base url (requestRelativeUrl=shopping/check-shops-state)"), 0);
  // The refused login carries a token in its body, which must not be copied into the log along
  // with the failure.
  Answer(kLogin, {{500, Token("secret")}});
  EXPECT_TRUE(Await(auth->Login(meta::LoginRequest())).ErrorInfo);
  EXPECT_EQ(log.Text().find(Token("secret")), std::string::npos);
}

TEST_F(SequentialHttpRequestSenderTest, NamesTheObjectsThatAnAnswerLacks) {
  struct Case {
    std::string answer;
    Strings missing;
  };
  MakeSender();
  LogIn();
  // Four of the objects are present, so the other two must be named. Without a Result, or with an
  // error beside it, nothing is reported, since there the lack is expected.
  for (const Case& c : {Case{R"({"Result":{"AccountDto":{},"ShelterDto":{},"AccountQuests":{},"Notifications":{}}})",
                             {"EquipmentDto", "InventoryDto"}},
                        {"{}", {}},
                        {R"({"ErrorInfo":{"Message":"refused"},"Result":{}})", {}}}) {
    Answer("/meta-service/shelter/get-all-data-for-shelter", {{200, c.answer}});
    engine::LogCapture log;
    Await(metaService->Send(meta::GetAllDataForShelterApi::Request()));
    // The total is checked before the names, so a warning about an object that isn't expected
    // fails the test, too.
    EXPECT_EQ(log.Count(engine::LogLevel::Warn, "The answer has no "), std::ssize(c.missing)) << log.Text();
    for (const std::string& member : c.missing)
      EXPECT_EQ(log.Count(engine::LogLevel::Warn, "The answer has no " + member + " (url="), 1) << log.Text();
  }
}

TEST_F(SequentialHttpRequestSenderTest, TokenRefreshReportsItsOutcome) {
  struct Case {
    std::string answer;
    std::string error;  // the error's beginning; empty for a new token
    Strings problems;
    size_t refreshes = 1;
  };
  const std::string token = R"("Token":")" + Token("second") + "\"";
  // Begins with a comma because it is put behind the token inside the same object.
  const std::string soon = R"(,"MaintenanceWillBeStartedAtUtc":"2026-12-24T00:00:00Z")";
  // A new token can come with a notice, and the request still succeeds. A missing token loses the
  // login, and the problem depends on the status. An empty answer is final after one try, but
  // broken JSON is tried three times; RetryNumber=2 is the third, counted from 0.
  for (const Case& c :
       {Case{"{\"RefreshResult\":{" + token + "}}", "", {}},
        {"{\"RefreshResult\":{" + token + soon + "}}", "", {"NoProblem"}},
        {"{\"RefreshResult\":{\"Status\":4," + token + "}}", "", {"UpdateAvailable"}},
        {R"({"RefreshResult":{"Status":3}})", "Fail to refresh token, no login success status", {"Maintenance"}},
        {"{}", "Fail to refresh token, empty response", {"ServicesUnavailable"}},
        {"{", "Fail to refresh token, got exception (RetryNumber=2;", {"ServicesUnavailable"}, 3}}) {
    SCOPED_TRACE(c.answer);
    // Failed cases leave a sender without a login, so each case starts with a fresh one.
    MakeSender();
    LogIn();
    problems.clear();
    // The 401 starts the refresh; the 200 behind it is reached only with a new token and makes
    // AskForShops return "no".
    Answer(kShops, {{401}, {200, "{}"}});
    Answer(kRefresh, {{200, c.answer}});
    const std::string answer = AskForShops();
    EXPECT_TRUE(c.error.empty() ? answer == "no" : answer.starts_with("Message=" + c.error)) << answer;
    EXPECT_EQ(problems, c.problems);
    const Strings urls = Urls();
    EXPECT_EQ(std::ranges::count(urls, kRefresh), static_cast<ptrdiff_t>(c.refreshes));
  }
}

}  // namespace net
