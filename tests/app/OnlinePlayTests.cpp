#include <mutex>

#include "GameEntryFixture.h"
#include "app/MetaServerApi.h"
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
#include "net/offline/OfflineMetaServer.h"

namespace app {

namespace {

using engine::HttpRequest;
using engine::HttpResponse;
using engine::Task;

std::string Sign(const std::string& text, std::string key) {
  constexpr size_t kBlock = 64;
  key.resize(kBlock);
  const auto hash = [&key](char pad, const std::string& rest) {
    std::string all = key;
    for (char& c : all) c = static_cast<char>(c ^ pad);
    const engine::Sha256::Digest digest = engine::Sha256::Of(engine::BytesOf(all + rest));
    return std::string(digest.begin(), digest.end());
  };
  return engine::ToBase64(engine::BytesOf(hash(0x5c, hash(0x36, text))));
}

// Client and battle server in online mode. A web server on this machine plays all services: the offline meta server
// answers behind it, with signed tokens.
class OnlinePlayTest : public GameEntryTest, public engine::TaskOwner {
 protected:
  void SetUp() override {
    if (engine::Reachability() == engine::NetworkReachability::None)
      GTEST_SKIP() << "Nobody logs in on a device without a network";
  }
  ~OnlinePlayTest() override {
    TakeWaiting(true);
    EndTasks();
  }

  void Start() {
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    core::AccountPreferences::Shared().GenerateNewLogin();
    const std::string url = _server.Url("");
    GameEntryTest::Start({"--client_server"}, "Scenes/Logo.scene",
                         {{"network.meta_server_api_mode", "online"},
                          {"network.login_backend_url", url.c_str()},
                          {"network.auth_service_api_base_url", url.c_str()},
                          {"network.session_server_key", "key-of-servers"},
                          {"network.token_verification_key", "key-of-tokens"},
                          {"battle.game_mode.main_time_phase_duration", "5"},
                          {"game.enable_disconnect_on_statistics_screen", "true"},
                          // The test's time runs faster than that of the web server.
                          {"matchmaker.qos_max_timeout", "100000"},
                          {"network.sender.request_max_timeout.auth", "1000"},
                          {"network.sender.request_max_timeout.meta", "1000"},
                          {"network.sender.request_max_timeout.matchmaking", "1000"}});
    StartMetaServer();
    _serving = engine::FrameHost::Current()->Attach(engine::FrameStep::Tick, "web server", [this] {
      for (Waiting& waiting : TakeWaiting(false)) Serve(std::move(waiting.Request), std::move(waiting.Answer));
    });
  }
  bool StepUntilInRaid() {
    return StepUntil([this] {
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
      return HasLogged("Received GoInBattleResponse (PlayerId=1;");
    });
  }

  std::string signingKey = "key-of-tokens";
  int loginsToRefuse = 0;  // because there were too many
  std::vector<engine::UtcTime> logins;
  std::string ticket;  // what the matchmaking was told

 private:
  struct Waiting {
    HttpRequest Request;
    engine::TaskSource<HttpResponse> Answer;
  };

  void StartMetaServer() {
    core::ConfigVar& mode = *configuration->ConfigVars().Get("network.meta_server_api_mode");
    mode.SetValue("offline");
    engine::ScopeBuilder builder(&entry->RootScope());
    RegisterOfflineMetaServer(builder, net::PlayType::ClientAndServer);
    _metaServer = builder.Build();
    for (const bool isSessionServer : {false, true}) {
      engine::ScopeBuilder apiBuilder(_metaServer.get());
      apiBuilder.Instance(_events).As<core::IEventPublisher>();
      RegisterMetaServerApi(apiBuilder, isSessionServer);
      _apis[isSessionServer] = apiBuilder.Build();
    }
    mode.SetValue("online");
  }

  // On the threads of the web server; the services belong to the main thread.
  HttpResponse Respond(const HttpRequest& request) {
    if (request.method == "HEAD") return {200};
    Task<HttpResponse> answer;
    {
      const std::lock_guard lock(_mutex);
      if (_isClosed) return {};
      _waiting.push_back({request, {}});
      answer = _waiting.back().Answer.GetTask();
    }
    try {
      return answer.Wait();
    } catch (const engine::TaskCancelled&) {  // the test is over
      return {};
    }
  }
  std::vector<Waiting> TakeWaiting(bool isLast) {
    const std::lock_guard lock(_mutex);
    _isClosed = isLast;
    return std::exchange(_waiting, {});
  }

  Task<> Serve(HttpRequest request, engine::TaskSource<HttpResponse> answer) {
    const std::string& url = request.url;
    if (url == "/LoginWithCustomID" || url == "/GetAccountInfo") co_return answer.Set(IdentifyPlayer(url));
    if (url.ends_with("get-qos-servers"))
      co_return answer.Set({200, R"({"QosPlatform": 2, "PingBeacons": [{"LocationName": "here", "Domain": ")" +
                                     _server.Url("").substr(std::string("http://").size()) + "\"}]}"});
    if (url.ends_with("create-matchmaking-ticket")) ticket = request.body;
    const bool isFromServer = url.starts_with("/internal/") || url.ends_with("login-as-session-server");
    const Task<HttpResponse> handling =
        _apis[isFromServer]->Get<net::IHttpApi>().PostJsonString(request.body, url, request.headers, {});
    HttpResponse response = co_await handling;
    if (url.starts_with("/auth/login")) ReplaceToken(response.body);
    answer.Set(std::move(response));
  }
  HttpResponse IdentifyPlayer(const std::string& url) {
    if (url == "/GetAccountInfo") return {200, "{}"};
    logins.push_back(core::DateTimeUtils::UtcNow());
    if (loginsToRefuse-- > 0) return {429, R"({"ErrorCode": 1199, "ErrorReport": "Too many logins"})"};
    return {200, R"({"EntityToken": {"EntityToken": "entity-token", "TokenExpiration": "2033-05-18T03:33:20Z"}})"};
  }
  void ReplaceToken(std::string& body) const {
    const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
    const size_t begin = body.find("OFFLINE_");
    const size_t size = body.find('"', begin) - begin;
    core::JwtPayload payload = core::JwtPayloadUtils::ParseToken(body.substr(begin, size), serializer).value();
    payload.MetaServiceBaseUrl = payload.MatchmakingServiceBaseUrl = payload.MarketServiceBaseUrl = _server.Url("");
    std::string json = serializer.SerializeObject(payload);
    json.insert(json.size() - 1, R"(,"exp":4000000000)");
    const std::string token =
        engine::ToBase64(engine::BytesOf(R"({"alg":"HS256"})")) + '.' + engine::ToBase64(engine::BytesOf(json));
    body.replace(begin, size, token + '.' + Sign(token, signingKey));
  }

  core::EventManager _events;
  std::unique_ptr<engine::Scope> _metaServer;
  std::unique_ptr<engine::Scope> _apis[2];  // for clients and for battle servers
  engine::Subscription _serving;
  std::mutex _mutex;
  std::vector<Waiting> _waiting;
  bool _isClosed = false;
  engine::LocalHttpServer _server{[this](const HttpRequest& request) { return Respond(request); }};
};

}  // namespace

TEST_F(OnlinePlayTest, PlayersLogInFindARaidAndBringItsResultHome) {
  loginsToRefuse = 1;
  Start();
  Answer("No connection");
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  ASSERT_EQ(logins.size(), 2u);
  EXPECT_GE((logins[1] - logins[0]).Seconds(), 10);

  ASSERT_TRUE(StepUntilInRaid()) << log.Text();
  EXPECT_NE(ticket.find(R"("RegionToLatency":{"here":)"), std::string::npos) << ticket;
  ASSERT_TRUE(StepUntil([this] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(Client().Account().GetCounters().GetValue(items::CounterType::SessionNumber), 1);

  for (const std::string& secret : {core::AccountPreferences::Shared().GetLoginId(), std::string("entity-token"),
                                    Client().GetAccountToken(), std::string("key-of-")})
    EXPECT_FALSE(HasLogged(secret)) << secret;
}

TEST_F(OnlinePlayTest, BattleServersRefuseForgedTokens) {
  signingKey = "key-of-thieves";
  Start();
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  StepUntil([this] {
    if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
    return HasLogged("AccountConnectedMessage has been sent");
  });
  Answer("The battle server does not let you in");
  EXPECT_TRUE(HasLogged("Can't parse the account token of a connection")) << log.Text();
  EXPECT_FALSE(HasLogged("Received GoInBattleResponse"));
}

}  // namespace app
