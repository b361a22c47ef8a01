/*
 * Plays online rounds, from login through a raid to the return home, with one fixture answering
 * the HTTP requests of client and battle server. Threads of a local web server queue each request
 * and block, and a tick handler on the main thread takes the queue and answers it, so game and
 * services are touched from one thread only. An answer comes from a fault switch, a fixed reply or
 * the offline meta server, whose login tokens are replaced by signed ones. The tests set switches,
 * call Start, and step the game until a log text or a state appears.
 */
#include <mutex>

#include "GameEntryFixture.h"
#include "app/MetaServerApi.h"
#include "app/client/ClientShelterState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "core/events/EventManager.h"
#include "core/prefs/AccountPreferences.h"
#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Encoding.h"
#include "engine/platform/Platform.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/testing/LocalHttpServer.h"
#include "meta/account/Account.h"
#include "net/api/IHttpApi.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/BattleServerConnection.h"

namespace app {

namespace {

using engine::HttpRequest;
using engine::HttpResponse;
using engine::Task;

// Also the unit for moving the clock: a jump of two lifetimes puts it past the expiry of the
// tokens made so far.
const engine::Duration kTokenLifetime = engine::Duration::FromSeconds(3600);

// Computes an HMAC with SHA-256 in Base64. The key is filled with zero bytes to the block size of
// 64 and mixed with 0x36 for the inner hash and 0x5c for the outer one. Both keys used here are
// shorter than a block; a longer one would be cut off, where the standard hashes it first.
std::string Sign(const std::string& text, std::string key) {
  constexpr size_t kBlock = 64;
  key.resize(kBlock);
  const auto hash = [&key](char pad, const std::string& rest) {
    // Works on a copy, because the second call needs the unmixed key again.
    std::string all = key;
    for (char& c : all) c = static_cast<char>(c ^ pad);
    const engine::Sha256::Digest digest = engine::Sha256::Of(engine::BytesOf(all + rest));
    return std::string(digest.begin(), digest.end());
  };
  return engine::ToBase64(engine::BytesOf(hash(0x5c, hash(0x36, text))));
}

// Runs client and battle server in online mode. A web server on this machine plays all services: it passes requests to
// an offline meta server, and signs the tokens.
class OnlinePlayTest : public GameEntryTest, public engine::TaskOwner {
 protected:
  void SetUp() override {
    if (engine::Reachability() == engine::NetworkReachability::None)
      GTEST_SKIP() << "a device without a network can't log in";
  }
  // Closes the queue and drops the unanswered requests, which ends the waits in Respond. This must
  // come before the members are destroyed, as a web server thread could otherwise still be waiting
  // for an answer that nobody gives.
  ~OnlinePlayTest() override {
    TakeWaiting(true);
    EndTasks();
  }

  void Start(const char* clients = "1", const char* firstScene = "Scenes/Logo.scene", const char* raidTime = "5") {
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    core::AccountPreferences::Shared().GenerateNewLogin();
    const std::string url = _server.Url("");
    GameEntryTest::Start({"--client_server", "--num_clients", clients}, firstScene,
                         {{"network.meta_server_api_mode", "online"},
                          {"network.login_backend_url", url.c_str()},
                          {"network.auth_service_api_base_url", url.c_str()},
                          {"network.session_server_key", "key-of-servers"},
                          {"network.token_verification_key", "key-of-tokens"},
                          {"battle.game_mode.main_time_phase_duration", raidTime},
                          {"game.enable_disconnect_on_statistics_screen", "true"},
                          // The test's clock runs faster than the web server answers.
                          {"matchmaker.qos_max_timeout", "100000"},
                          {"network.sender.request_max_timeout.auth", "1000"},
                          {"network.sender.request_max_timeout.meta", "1000;1000"},
                          {"network.sender.request_max_timeout.matchmaking", "1000"}});
    // Needs the entry and the configuration, so it follows the start of the game. Requests that
    // arrive earlier stay in the queue until the tick handler below is attached.
    StartMetaServer();
    _serving = engine::FrameHost::Current()->Attach(engine::FrameStep::Tick, "web server", [this] {
      for (Waiting& waiting : TakeWaiting(false)) Serve(std::move(waiting.Request), std::move(waiting.Answer));
    });
  }
  // Clicks the match button on every check that finds a lobby, until player 1 is let into the
  // battle. The log is searched as a whole, so this suits only the first raid of a test.
  bool StepUntilInRaid() {
    return StepUntil([this] {
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
      return HasLogged("Received GoInBattleResponse (PlayerId=1;");
    });
  }

  int64_t CountRaids() const {  // the raids that the client's account has counted
    return Client().Account().GetCounters().GetValue(items::CounterType::SessionNumber);
  }
  net::OfflineMetaServer& MetaServer() { return _metaServer->Get<net::OfflineMetaServer>(); }
  // From now on, the services refuse all earlier tokens.
  void ExpireTokens() { _expiredTokens = _tokens; }

  // Matches the verification key given in Start. Any other value yields tokens that are well
  // formed but have a wrong signature.
  std::string signingKey = "key-of-tokens";
  bool areServicesDown = false;
  // The end of the URL of a call that gets a 503; empty means that no call is singled out.
  std::string failingCall;
  bool isEveryLoginNew = false;  // otherwise all logins are by the same player
  int loginsToRefuse = 0;        // with the error for too many logins
  std::vector<engine::UtcTime> logins;
  std::string ticket;  // the last ticket request

 private:
  struct Waiting {
    HttpRequest Request;
    engine::TaskSource<HttpResponse> Answer;
  };

  void StartMetaServer() {
    core::ConfigVar& mode = *configuration->ConfigVars().Get("network.meta_server_api_mode");
    // Both the meta server and its two APIs are registered and built in offline mode. The game
    // itself plays online, so the mode has to be set back at the end.
    mode.SetValue("offline");
    engine::ScopeBuilder builder(&entry->RootScope());
    RegisterOfflineMetaServer(builder, net::PlayType::ClientAndServer);
    _metaServer = builder.Build();
    // The flag doubles as the index: 0 holds the API for clients, 1 the one for battle servers.
    // Serve picks between them in the same way.
    for (const bool isSessionServer : {false, true}) {
      engine::ScopeBuilder apiBuilder(_metaServer.get());
      apiBuilder.Instance(_events).As<core::IEventPublisher>();
      RegisterMetaServerApi(apiBuilder, isSessionServer);
      _apis[isSessionServer] = apiBuilder.Build();
    }
    mode.SetValue("online");
  }

  // Runs on the web server's threads, and waits for the main thread, which the services belong to.
  HttpResponse Respond(const HttpRequest& request) {
    // Answered at once on the web server's thread, so it succeeds even while areServicesDown is
    // set.
    if (request.method == "HEAD") return {200};
    Task<HttpResponse> answer;
    {
      // The check and the insertion share one lock, so no request can slip in after the queue has
      // been closed and then wait forever.
      const std::lock_guard lock(_mutex);
      if (_isClosed) return {};
      _waiting.push_back({request, {}});
      // Fetched under the lock, since the main thread may move the entry away as soon as the lock
      // is released.
      answer = _waiting.back().Answer.GetTask();
    }
    try {
      // Waits without the lock; the main thread needs it to take the request, and holding it here
      // would block both.
      return answer.Wait();
    } catch (const engine::TaskCancelled&) {  // the test has ended
      return {};
    }
  }
  // Empties the queue in one step, so that requests are served outside the lock. The flag is
  // overwritten on each call, hence the closing call has to be the last one.
  std::vector<Waiting> TakeWaiting(bool isLast) {
    const std::lock_guard lock(_mutex);
    _isClosed = isLast;
    return std::exchange(_waiting, {});
  }

  // Takes its arguments by value, because the coroutine can outlive the loop that started it. The
  // order of the checks matters: failures come first and hit every call, and a refresh is answered
  // before the check for expired tokens, so an expired token can still be exchanged for a new one.
  Task<> Serve(HttpRequest request, engine::TaskSource<HttpResponse> answer) {
    const std::string& url = request.url;
    if (areServicesDown || (!failingCall.empty() && url.ends_with(failingCall))) co_return answer.Set({503});
    if (url.ends_with("refresh-token")) co_return answer.Set(RefreshToken(request));
    if (!url.starts_with("/auth/login") && std::ranges::count(_expiredTokens, TokenOf(request)) > 0)
      co_return answer.Set({401});
    if (url == "/LoginWithCustomID" || url == "/GetAccountInfo") co_return answer.Set(IdentifyPlayer(url));
    // Names this web server as the only location, without the scheme in front of its address. The
    // name "here" turns up again in the ticket request.
    if (url.ends_with("get-qos-servers"))
      co_return answer.Set({200, R"({"QosPlatform": 2, "PingBeacons": [{"LocationName": "here", "Domain": ")" +
                                     _server.Url("").substr(std::string("http://").size()) + "\"}]}"});
    if (url.ends_with("create-matchmaking-ticket")) ticket = request.body;
    const bool isFromServer = url.starts_with("/internal/") || url.ends_with("login-as-session-server");
    const Task<HttpResponse> handling =
        _apis[isFromServer]->Get<net::IHttpApi>().PostJsonString(request.body, url, request.headers, {});
    HttpResponse response = co_await handling;
    // Refreshed tokens never get here, as RefreshToken signs them itself.
    if (url.starts_with("/auth/login")) ReplaceToken(response.body);
    answer.Set(std::move(response));
  }
  HttpResponse IdentifyPlayer(const std::string& url) {
    if (url == "/GetAccountInfo") return {200, "{}"};
    // Refused attempts are recorded too: with one refusal, a successful login is the second entry.
    logins.push_back(core::DateTimeUtils::UtcNow());
    if (loginsToRefuse-- > 0) return {429, R"({"ErrorCode": 1199, "ErrorReport": "Too many logins"})"};
    // Distinct entity tokens stand for distinct players, such as "entity-token1" and
    // "entity-token2" for the first two logins.
    const std::string player = isEveryLoginNew ? std::to_string(logins.size()) : "";
    return {200, R"({"EntityToken": {"EntityToken": "entity-token)" + player +
                     R"(", "TokenExpiration": "2033-05-18T03:33:20Z"}})"};
  }
  // Returns the whole header value, which is compared with the recorded tokens as it is, or an
  // empty string without such a header.
  static std::string TokenOf(const HttpRequest& request) {
    const auto header = std::ranges::find(request.headers, "Authorization", &engine::HttpHeaders::value_type::first);
    return header == request.headers.end() ? std::string() : header->second;
  }
  HttpResponse RefreshToken(const HttpRequest& request) {
    return {200, R"({"RefreshResult": {"Token": ")" + MakeToken(TokenOf(request)) + "\"}}"};
  }
  // Swaps the text from "OFFLINE_" up to the next quote. In {"T":"OFFLINE_ab"} that is 10
  // characters from position 6. The body must contain such a token, or substr throws.
  void ReplaceToken(std::string& body) {
    const size_t begin = body.find("OFFLINE_");
    const size_t size = body.find('"', begin) - begin;
    body.replace(begin, size, MakeToken(body.substr(begin, size)));
  }
  // Signs a new token for the account of a former token.
  std::string MakeToken(const std::string& former) {
    // Reads offline tokens as well as those signed here, since a refresh passes in one of the
    // latter.
    const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
    core::JwtPayload payload = core::JwtPayloadUtils::ParseToken(former, serializer).value();
    // Sends the calls to all three services back to this web server.
    payload.MetaServiceBaseUrl = payload.MatchmakingServiceBaseUrl = payload.MarketServiceBaseUrl = _server.Url("");
    std::string json = serializer.SerializeObject(payload);
    const engine::UtcTime expiry = core::DateTimeUtils::UtcNow() + kTokenLifetime;
    // Inserted before the closing brace. Each token expires one second later per token made before
    // it: the third gets 3602 seconds instead of 3600. Without this, tokens made for one account
    // at the same moment could be identical, and a new one would count as expired together with
    // the old.
    json.insert(json.size() - 1,
                R"(,"exp":)" + std::to_string(expiry.UnixSeconds() + static_cast<double>(_tokens.size())));
    const std::string text =
        engine::ToBase64(engine::BytesOf(R"({"alg":"HS256"})")) + '.' + engine::ToBase64(engine::BytesOf(json));
    return _tokens.emplace_back(text + '.' + Sign(text, signingKey));
  }

  core::EventManager _events;
  std::unique_ptr<engine::Scope> _metaServer;
  std::unique_ptr<engine::Scope> _apis[2];  // for clients and for battle servers
  engine::Subscription _serving;
  std::vector<std::string> _tokens;
  std::vector<std::string> _expiredTokens;
  // Guards _waiting and _isClosed, the members that the web server's threads share with the main
  // thread.
  std::mutex _mutex;
  std::vector<Waiting> _waiting;
  bool _isClosed = false;
  // Declared last, so it is built after everything its handler uses and destroyed before it.
  engine::LocalHttpServer _server{[this](const HttpRequest& request) { return Respond(request); }};
};

}  // namespace

TEST_F(OnlinePlayTest, PlayersLogInFindARaidAndBringItsResultHome) {
  loginsToRefuse = 1;
  Start();
  Answer("No connection");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  ASSERT_EQ(logins.size(), 2u);
  // Measured on the game's clock, which the test steps faster than real time.
  EXPECT_GE((logins[1] - logins[0]).Seconds(), 10);

  ASSERT_TRUE(StepUntilInRaid()) << log.Text();
  EXPECT_NE(ticket.find(R"("RegionToLatency":{"here":)"), std::string::npos) << ticket;
  ASSERT_TRUE(StepUntil([this] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(CountRaids(), 1);

  // None of these may appear in the log. The prefix "key-of-" covers the server key and the token
  // key at once.
  for (const std::string& secret : {core::AccountPreferences::Shared().GetLoginId(), std::string("entity-token"),
                                    Client().GetAccountToken(), std::string("key-of-")})
    EXPECT_FALSE(HasLogged(secret)) << secret;
}

TEST_F(OnlinePlayTest, PlayersWhoCantLogInOnAMapGetIntoTheLobby) {
  loginsToRefuse = 1;
  Start("1", "Scenes/Depot.scene");
  EXPECT_TRUE(StepUntil([this] { return HasLogged("Lobby: account"); })) << log.Text();
}

TEST_F(OnlinePlayTest, BattleServersRefuseForgedTokens) {
  // Set before Start, so that the very first token already carries the wrong signature.
  signingKey = "key-of-thieves";
  Start();
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  // StepUntilInRaid would wait for a response that must not come here, so this stops once the
  // client has sent its message.
  StepUntil([this] {
    if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
    return HasLogged("AccountConnectedMessage has been sent");
  });
  Answer("The battle server does not let you in");
  EXPECT_TRUE(HasLogged("Can't parse the account token of a connection")) << log.Text();
  EXPECT_FALSE(HasLogged("Received GoInBattleResponse"));
}

// In the middle of a raid the services fail, all tokens expire, and the connection is lost.
TEST_F(OnlinePlayTest, ResultsOutliveTroubleWithTheServices) {
  Start("1", "Scenes/Logo.scene", "20");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  ASSERT_TRUE(StepUntilInRaid()) << log.Text();
  areServicesDown = true;
  ExpireTokens();
  // Two lifetimes are 7200 seconds, well beyond the expiry of the existing tokens. Tokens signed
  // from now on count from the moved clock and are valid again.
  core::DateTimeUtils::SetDeltaUtc(core::DateTimeUtils::UtcNow() + kTokenLifetime + kTokenLifetime);
  net::BattleServerConnection(Client().World()).Disconnect();
  // The first response is from entering the raid, the second from coming back after the lost
  // connection, while the services are still down.
  ASSERT_TRUE(StepUntil([this] { return log.Count(engine::LogLevel::Info, "Received GoInBattleResponse") == 2; }))
      << log.Text();
  // Proves that a report has failed at least once before the services return. The raid must still
  // be counted just once.
  ASSERT_TRUE(StepUntil([this] { return HasLogged("the report is sent again"); })) << log.Text();
  areServicesDown = false;
  ASSERT_TRUE(StepUntil([this] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(CountRaids(), 1);
}

// The services learn that the player was in the raid, and of its result, only after the player has gone home.
TEST_F(OnlinePlayTest, HomeShowsResultsThatComeLate) {
  failingCall = "account-connected-to-session";
  Start("1", "Scenes/Logo.scene", "20");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  ASSERT_TRUE(StepUntilInRaid()) << log.Text();
  ASSERT_TRUE(StepUntil([this] { return HasLogged("the report is sent again"); })) << log.Text();
  // Lets the report of the connection through and holds back the result instead, so the player
  // gets home with no raid counted.
  failingCall = "account-finished-session";
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(CountRaids(), 0);
  failingCall.clear();
  EXPECT_TRUE(StepUntil([this] { return CountRaids() == 1; })) << log.Text();
}

TEST_F(OnlinePlayTest, HomeShowsResultsOfRaidsThatWereGivenUp) {
  Start("1", "Scenes/Logo.scene", "20");
  configuration->ConfigVars().Get("network.cancel_session_attempts_max")->SetValue("1");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  ASSERT_TRUE(StepUntilInRaid()) << log.Text();
  failingCall = "account-finished-session";
  // Takes the client out of the raid before its end, while the report of the result keeps failing.
  Client().SetState(std::make_unique<ClientShelterState>(Client()));
  ASSERT_TRUE(StepUntil([] { return Message().starts_with("Your last raid is still running"); })) << log.Text();
  // Another battle server would go on. This server has ended the raid when the player left.
  MetaServer().GetAccountContext(Client().AccountId())->CurrentSession->State =
      meta::SessionState::CancelationRequested;
  // Forgets earlier lines, so that the wait below can't be met by an arrival at home from before
  // the raid.
  log.Clear();
  Answer("Your last raid is still running", false);
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is at home"); })) << log.Text();
  EXPECT_EQ(CountRaids(), 0);
  failingCall.clear();
  EXPECT_TRUE(StepUntil([this] { return CountRaids() == 1; })) << log.Text();
  EXPECT_EQ(Message(), "");
}

TEST_F(OnlinePlayTest, TheRaidGoesOnWhenOneOfTwoPlayersHasDied) {
  // Gives the two clients separate accounts; otherwise both would log in as the same player.
  isEveryLoginNew = true;
  Start("2", "Scenes/Depot.scene", "600");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("Received GoInBattleResponse (PlayerId=2;"); })) << log.Text();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(Server()->World());
  ASSERT_TRUE(StepUntil([&] { return session.GetPlayerEntity(1) && session.GetPlayerEntity(2); })) << log.Text();
  // Noted while the player is in the session, to look up the account on the meta server later.
  const core::UniqueId survivor = session.GetPlayerAccount(2)->GetId();
  Server()->World().Add(session.GetPlayerEntity(1), battle::IsDeadState());
  ASSERT_TRUE(StepUntil([this] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
  // Another 15 seconds of game time (300 steps of 0.05), in which the death of player 1 must not
  // end the raid for player 2.
  for (int i = 0; i < 300; ++i) host.Step(0.05);
  ASSERT_TRUE(session.GetPlayerEntity(2)) << log.Text();

  const auto countThings = [](const items::Equipment& equipment) {
    std::vector<items::Item*> things;
    equipment.GatherItems(things, true);
    return things.size();
  };
  // Counted before the player gets out, to check at the end that as many things have reached the
  // account.
  const size_t things = countThings(*session.GetPlayerEquipment(2));
  Server()->World().Create(battle::GotOutEvent{session.GetPlayerEntity(2)});
  const auto account = MetaServer().GetAccountContext(survivor);
  const auto survived = [&] {
    return account->Account().GetCounters().GetValue(items::CounterType::SessionSurvivedCount);
  };
  EXPECT_TRUE(StepUntil([&] { return survived() == 1; })) << log.Text();
  EXPECT_EQ(countThings(*account->Account().GetEquipment()), things);
}

}  // namespace app
