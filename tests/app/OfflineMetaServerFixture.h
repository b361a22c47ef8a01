/*
 * Drives a whole offline program inside one test. Start boots the entry with a logo scene and then
 * builds a separate client scope below its root scope, through which Ask, AskMatchmaking and
 * AskMarket send as a player's client would. Report sends through the session server's current
 * scope instead, as a battle server would, and PlayRaid strings such reports into one raid. These
 * calls block in Finish, which steps the host until the task is done. Start has to come before
 * them, and a second Start plays a restart of the program on the files that the first run left.
 */
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "GameEntryFixture.h"
#include "app/MetaServerApi.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/serial/JwtPayload.h"
#include "engine/files/Files.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/TypeNames.h"
#include "meta/api/AccountApi.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/api/MatchmakingApi.h"
#include "net/api/IHttpApi.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/ISessionServer.h"

namespace app {

// Runs the program's offline meta server. The test plays client and battle server.
class OfflineMetaServerTest : public GameEntryTest {
 protected:
  inline static const std::string kRaid{net::SessionInfo::NullSessionId};  // the id of all offline raids

  ~OfflineMetaServerTest() override { _client.reset(); }

  void Start(const Settings& settings = {}, const char* playType = "--client_server") {
    // The old client scope hangs below the root scope of the entry that a repeated Start replaces,
    // so it has to go first.
    _client.reset();
    GameEntryTest::Start({playType, "--num_clients", "0"}, "Scenes/Logo.scene", settings);
    // Without a game loop there is no session server to step until it idles, so the repositories
    // are loaded here directly.
    if (entry->GameLoops().empty())
      Finish(entry->RootScope().Get<core::ILoadableRepositoryManager>().LoadRepositories(false));
    else
      ASSERT_TRUE(StepUntil([&] { return Server()->IsIdleState(); })) << log.Text();
    engine::ScopeBuilder builder(&entry->RootScope());
    builder.Instance(_events).As<core::IEventPublisher>();
    RegisterMetaServerApi(builder, false);
    _client = builder.Build();
    log.Clear();
  }
  template <class T>
  T Finish(const engine::Task<T>& task) {
    // A timeout is a nonfatal failure here, because the ASSERT macros can't be used in a function
    // that returns a value.
    EXPECT_TRUE(StepUntil([&] { return task.IsFinished(); })) << log.Text();
    return task.Result();
  }

  core::UniqueId LogIn(const std::string& entityToken = "device") {
    // A refused login shows as an empty account id, which tests check with IsEmpty.
    meta::LoginRequest request;
    request.EntityToken = entityToken;
    return Finish(_client->Get<meta::IAuthServiceSender>().Login(request)).AccountId;
  }
  template <class TRequest>
  auto Ask(TRequest request) {
    return Finish(_client->Get<meta::IMetaServiceSender>().Send(request));
  }
  template <class TRequest>
  auto AskMatchmaking(TRequest request) {
    return Finish(_client->Get<meta::IMatchmakingServiceSender>().Send(request));
  }
  template <class TRequest>
  auto AskMarket(TRequest request) {
    return Finish(_client->Get<meta::IMarketServiceSender>().Send(request));
  }
  template <class TRequest>
  auto Report(TRequest request) {
    return Finish(Server()->CurrentScope().Get<meta::IAuthServiceSender>().Send(request));
  }
  // Plays a raid with the account. Its items return unchanged, except for what `change` does.
  std::optional<meta::UpdateExperienceResult> PlayRaid(
      const core::UniqueId& accountId, const std::function<void(meta::AccountFinishedSessionParameter&)>& change = {}) {
    meta::AccountStartedSessionApi::Request started;
    started.AccountId = accountId;
    started.SessionInformation.emplace().SessionId = kRaid;
    const auto account = Report(started);
    meta::AccountConnectedToSessionApi::Request connected;
    connected.AccountId = accountId;
    EXPECT_TRUE(Report(connected).Success);
    meta::AccountFinishedSessionApi::Request finished;
    finished.Parameter.AccountId = accountId;
    finished.Parameter.SessionId = kRaid;
    // Before and after start out equal, so a raid without `change` neither gains nor loses items.
    finished.Parameter.EquipmentBeforeSession = finished.Parameter.EquipmentAfterSession = account.EquipmentDto;
    finished.Parameter.SessionCurrencies = account.SessionCurrencies;
    finished.Parameter.EarnedExperience.TotalEarnedExperience = 7;
    // Runs after the started and connected reports and before the finished one, so it can override
    // each value set above.
    if (change) change(finished.Parameter);
    return Report(finished).UpdateExperienceResult;
  }
  // Lets the account die in a raid, where its items are left behind. `isRaidOver` also reports the raid's end.
  void LoseEverything(const core::UniqueId& accountId, bool isRaidOver = true) {
    meta::SessionFinishedApi::Request over;
    over.SessionEquipmentDto = {accountId, kRaid, {}};
    ASSERT_TRUE(PlayRaid(accountId, [&](meta::AccountFinishedSessionParameter& parameter) {
      parameter.BattleResult = meta::BattleResultType::Died;
      over.SessionEquipmentDto.LeftInSessionItems = parameter.EquipmentBeforeSession.Items;
    }));
    if (isRaidOver) Report(over);
  }
  int64_t CountOfRaids() {
    return Ask(meta::GetAccountInfoRequest()).AccountDto.Counters.GetValue(items::CounterType::SessionNumber);
  }
  engine::HttpResponse Post(const core::UniqueId& accountId, const std::string& url, const std::string& requestId,
                            const std::string& json = "{}") {
    return Finish(StartPost(accountId, url, requestId, json));
  }
  // Returns while the request is still in flight. The token names whichever account the caller
  // passes, even one that has never logged in.
  engine::Task<engine::HttpResponse> StartPost(const core::UniqueId& accountId, const std::string& url,
                                               const std::string& requestId, const std::string& json = "{}") {
    const core::JsonAbstractionSerializer serializer(entry->RootScope().Get<core::TypeResolver>());
    const std::string token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", accountId, serializer);
    return _client->Get<net::IHttpApi>().PostJsonString(
        json, url, core::JwtPayloadUtils::CreateHeaders(token, requestId), engine::CancelToken());
  }
  // Inserts `more` into a file's text, behind the first occurrence of `place`.
  void ChangeFile(const std::string& address, std::string_view place, std::string more) {
    std::string text = engine::ReadText(engine::PackagedFolder(), address).value();
    text.insert(text.find(place) + place.size(), engine::WithTypeIds(std::move(more)));
    host.Assets().AddFile(address, text);
  }
  // The save that the program would find if it were killed now.
  std::string Saved() const { return engine::ReadText(folder.Path(), "offline.save").value_or(""); }
  void EndWith(const std::string& save) {
    // The program goes down before the file is written, so anything its shutdown saves is replaced
    // by `save`, as after a kill.
    _client.reset();
    entry.reset();
    ASSERT_TRUE(engine::ReplaceFile("offline.save", save));
  }
  // Lets seconds pass. Real threads write the saves.
  void Wait(int seconds) {
    // Each simulated second comes with five real milliseconds, so Wait(600) takes at least three
    // real seconds.
    for (int i = 0; i < seconds; ++i) {
      host.Step(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  // Lets time pass until the test succeeds: on a busy machine a save takes longer.
  template <class Test>
  void WaitUntil(Test test) {
    // Gives up silently after 1000 simulated seconds; callers check again where the outcome
    // matters.
    for (int i = 0; i < 1000 && !test(); ++i) Wait(1);
  }
  engine::Scope& ClientScope() const { return *_client; }
  net::OfflineMetaServer& MetaServer() const { return entry->RootScope().Get<net::OfflineMetaServer>(); }
  void Set(const char* name, const char* value) { configuration->ConfigVars().Get(name)->SetValue(value); }

 private:
  // Declared before `_client`, so that it is destroyed after the scope that it is registered in.
  core::EventManager _events;
  std::unique_ptr<engine::Scope> _client;
};

}  // namespace app
