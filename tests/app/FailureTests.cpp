/*
 * Plays the game through failures such as missing files, a taken port, a damaged save and a lost
 * server, and checks what the player is told and whether play can go on. A test starts the
 * program, steps frames until a message or a log text appears, presses a button through Answer,
 * and then expects the lobby, the shelter or a raid. Servers without a player are judged by their
 * exit code and log instead. The fixture's log collects text until it is cleared, so a text that
 * an earlier step may have written counts only after log.Clear.
 */
#include <algorithm>
#include <filesystem>

#include "GameEntryFixture.h"
#include "app/client/ClientShelterState.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/files/Files.h"
#include "engine/replication/Net.h"
#include "engine/testing/LocalHttpServer.h"
#include "meta/account/AccountContext.h"
#include "net/NetworkConfigVars.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/BattleServerConnection.h"

namespace app {

namespace {

class FailureTest : public GameEntryTest {
 protected:
  // The constructor runs before the body of a test, so the terms are accepted before the first
  // Start.
  FailureTest() { core::AccountPreferences::Shared().AcceptTermsAndPolicy(); }

  // Looks for a raid until a message appears or the player has entered. The asset `missing` can't be loaded meanwhile.
  void LookForARaid(const std::string& missing = "") {
    // IsInRaid searches the whole log, so a line from an earlier raid would end the wait at once
    // if the log weren't cleared here.
    log.Clear();
    // The button is clicked in every round that finds a lobby, so the wait needs no knowledge of
    // when the lobby appears. A failed ASSERT leaves only this helper; the calling test goes on
    // with its next line.
    ASSERT_TRUE(StepWithout(missing, [this] {
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
      return !Message().empty() || IsInRaid();
    })) << log.Text();
  }
  template <class Test>
  bool StepWithout(const std::string& missing, Test test) {
    // The failure is repeated in each round, before the condition is tested, so that a request for
    // the asset that comes in a later frame fails as well.
    const bool isReached = StepUntil([&] {
      host.FailLoad(missing);
      host.Assets().Hold(missing);
      return test();
    });
    // Runs whether or not the condition was reached, so that the next attempt, such as a second
    // LookForARaid, can load the asset.
    host.FinishLoad(missing);
    return isReached;
  }
  bool IsInRaid() const { return HasLogged("with player id 1"); }
};

}  // namespace

TEST_F(FailureTest, ARaidThatCanNotBeLoadedLeadsToTheLobbyAndTheNextOneWorks) {
  for (const char* missing : {"Scenes/Depot.scene", "UI/Screens/InGameView"}) {
    Start({"--client_server"});
    LookForARaid(missing);
    EXPECT_TRUE(Message().starts_with("Something went wrong")) << missing << Message();
    // Exactly one error is expected: the failure has to be reported, but not again by each part of
    // the client that it passes through.
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "A state of the client has failed"), 1) << missing << log.Text();
    Answer("Something went wrong");
    LookForARaid();
    EXPECT_TRUE(IsInRaid()) << missing << log.Text();
  }
}

TEST_F(FailureTest, ATakenPortIsNamedAndTheNextRaidBeginsOnceItIsFree) {
  Start({"--client_server"});
  const uint16_t port = net::NetworkConfigVars::SessionServerPort();
  engine::World& otherProgram = engine::Worlds::Create("Other program", engine::WorldKind::Server);
  // The second world takes the port before the first search, so the game's own server finds it in
  // use.
  ASSERT_TRUE(otherProgram.Net().Listen(port));
  // Two rounds show that the first refusal leaves nothing behind that changes the answer to the
  // second.
  for (int i = 0; i < 2; ++i) {
    LookForARaid();
    Answer("Another program uses port " + std::to_string(port));
  }
  // Disposing of the world gives the port back, and the next search must succeed without a restart
  // of the program.
  otherProgram.Dispose();
  LookForARaid();
  EXPECT_TRUE(IsInRaid()) << log.Text();
}

TEST_F(FailureTest, TheGameTriesAgainWhenItCanNotBegin) {
  const std::pair<std::string, const char*> cases[] = {
      {"Repositories/quests.json", "A file of the game is missing or damaged: Repositories/quests.json"},
      {"UI/Screens/LobbyView", "Something went wrong"}};
  // A missing data file is named in the message, while a missing view gives only the general text.
  // Answer confirms the message, and by then StepWithout has released the asset, so the next
  // attempt can reach the shelter.
  for (const auto& [missing, message] : cases) {
    log.Clear();
    Start({"--client"});
    ASSERT_TRUE(StepWithout(missing, [] { return !Message().empty(); })) << missing << log.Text();
    Answer(message);
    EXPECT_TRUE(StepUntilHome()) << missing << log.Text();
  }
}

TEST_F(FailureTest, PlayerWithADamagedSaveCanBeginAnew) {
  // A lone closing brace is no valid JSON. It is written before Start, so the program finds it
  // when it first reads the save.
  ASSERT_TRUE(engine::ReplaceFile("offline.save", "}"));
  Start({"--client"}, "Scenes/Logo.scene", {{"offline.full_offline", "true"}});
  // The first answer declines. Answer returns only when the message has gone, so the next call
  // proves that the question is asked again rather than finding the same box.
  Answer("Your saved game is damaged", false);
  Answer("Your saved game is damaged");
  EXPECT_TRUE(StepUntilHome()) << log.Text();
  const auto isKeptAside = [this] {
    // The rest of the copy's name isn't known here, so the search goes by the beginning of the
    // name and by the content, which must still be the damaged text.
    return std::ranges::any_of(std::filesystem::directory_iterator(folder.Path()), [this](const auto& file) {
      const std::string name = file.path().filename().string();
      return name.starts_with("offline.save.2") && engine::ReadText(folder.Path(), name) == "}";
    });
  };
  EXPECT_TRUE(StepUntil(isKeptAside)) << log.Text();
}

TEST_F(FailureTest, PlayersLearnWhyTheyAreNotInTheRaid) {
  // With --client alone no server runs in the process, so nothing answers on the session port.
  Start({"--client"}, "Scenes/Yard.scene");
  Answer("The battle server does not answer");

  Start({"--client"}, "Scenes/Yard.scene");
  engine::World& otherVersion = engine::Worlds::Create("Other version", engine::WorldKind::Server);
  // Set before Listen, so that the first connection already meets a server whose protocol differs
  // from the client's.
  otherVersion.Net().IgnoreCallsInProtocol();
  ASSERT_TRUE(otherVersion.Net().Listen(net::NetworkConfigVars::SessionServerPort()));
  Answer("The battle server runs another version");
  otherVersion.Dispose();

  // The server for the tutorial can't begin.
  Start({"--client_server"}, "Scenes/Logo.scene", {{"game.skip_tutorial", "false"}});
  // Both conditions matter: the failure has to strike a server that is already busy with the
  // tutorial, not an idle one.
  ASSERT_TRUE(StepUntil([this] { return entry->IsTutorial() && !Server()->IsIdleState(); })) << log.Text();
  // The error is handed over as an exception pointer, and its text must reach the player after
  // "Reason: ".
  Server()->Fail(std::make_exception_ptr(engine::Error("No memory is left")));
  Answer("Something went wrong, and the game had to stop there. Reason: No memory is left");
  EXPECT_FALSE(entry->IsTutorial());
  LookForARaid();
  EXPECT_TRUE(IsInRaid()) << log.Text();
}

TEST_F(FailureTest, HomeOffersTheWayBackToARaidThatGoesOn) {
  Start({"--client_server"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  ClientGameLoop& client = Client();
  const auto account = entry->RootScope().Get<net::OfflineMetaServer>().GetAccountContext(client.AccountId());
  // Puts a running session into the account as the server keeps it. It is called again before each
  // question, because declining leaves the session cancelled.
  const auto keepRaidGoing = [&account] {
    account->CurrentSession = net::OfflineMetaServer::CreateSession("127.0.0.1", "", "raid");
    account->CurrentSession->State = meta::SessionState::ConnectedAfterStarted;
  };
  // Declining comes first and must lead to a completed cancellation. The second pass accepts,
  // skips that wait through the short circuit of ||, and must end in the raid.
  for (const bool returns : {false, true}) {
    keepRaidGoing();
    client.SetState(std::make_unique<ClientShelterState>(client));
    Answer("Your last raid is still running", returns);
    const auto isGivenUp = [&] { return account->CurrentSession->State == meta::SessionState::CancelationCompleted; };
    ASSERT_TRUE(returns || StepUntil(isGivenUp)) << log.Text();
  }
  EXPECT_TRUE(StepUntil([this] { return IsInRaid(); })) << log.Text();

  // Without a message the player would think that the raid is over.
  configuration->ConfigVars().Get("game.try_restore_connection_for")->SetValue("0");
  net::BattleServerConnection(client.World()).Disconnect();
  // Waits without answering, so that the session can be set back to running before the player goes
  // home and is asked about it.
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); })) << log.Text();
  keepRaidGoing();  // a server on another machine would go on
  Answer("The battle server does not answer");
  Answer("Your last raid is still running", false);
}

TEST_F(FailureTest, LostBattleServerSendsPlayersHomeIn15Seconds) {
  Start({"--client_server"}, "Scenes/Yard.scene");
  ASSERT_TRUE(StepUntil([this] { return IsInRaid(); })) << log.Text();
  // Ends only the server's loop; the client's goes on and has to notice the loss by itself.
  entry->RequestLoopShutdown(*Server());
  // 300 frames of 0.05 seconds are the 15 seconds of the test's name.
  for (int i = 0; i < 300; ++i) host.Step(0.05);
  EXPECT_TRUE(HasLogged("conenction did not restore")) << log.Text();
  Answer("The battle server does not answer");
  EXPECT_TRUE(StepUntilHome()) << log.Text();
}

TEST_F(FailureTest, LostServerLeavesTheTutorialUncompleted) {
  Start({"--client_server"}, "Scenes/Logo.scene", {{"game.skip_tutorial", "false"}});
  // The server is ended only once the player has spawned, so the tutorial has really begun but
  // can't have been finished.
  ASSERT_TRUE(StepUntil([this] { return HasLogged("Player spawned"); })) << log.Text();
  entry->RequestLoopShutdown(*Server());
  Answer("The battle server does not answer");
  EXPECT_TRUE(StepUntil([] { return engine::FindInScenes<ui::LobbyUiController>(); })) << log.Text();
  EXPECT_FALSE(core::AccountPreferences::Shared().IsCoreTutorialCompleted());
}

TEST_F(FailureTest, MissingContentIsAskedForAtTheNextStart) {
  const engine::LocalHttpServer metaServer([](const engine::HttpRequest&) {
    // Each request gets this same answer, whatever it asks for. It announces content version 2 at
    // an address from which the download fails.
    return engine::HttpResponse{
        200, R"({"Result": {"ContentVersionId": "2", "ContentVersionUrl": "https://127.0.0.1:1/content"}})"};
  });
  Start({"--client"}, "Scenes/Logo.scene",
        {{"network.meta_server_api_mode", "online"},
         {"network.login_backend_url", metaServer.Url().c_str()},
         {"network.auth_service_api_base_url", metaServer.Url().c_str()},
         {"game.check_and_download_update_enabled", "true"}});
  ASSERT_TRUE(StepUntil([] { return engine::FindInScenes<ui::LobbyUiController>(); })) << log.Text();
  EXPECT_TRUE(HasLogged("the old one goes on to serve")) << log.Text();
  // The new version must not be noted before its content has arrived, or the next start would take
  // it as present and not ask again.
  EXPECT_EQ(core::AccountPreferences::Shared().GetContentVersionId(), "");
}

TEST_F(FailureTest, ServersThatCanNotPlayEndWithAnError) {
  const engine::LocalHttpServer metaServer([](const engine::HttpRequest&) {
    return engine::HttpResponse{200, R"({"ErrorInfo": {"Message": "Wrong key"}})"};
  });
  // Each case changes only what it breaks and leaves the other fields at their defaults.
  struct Case {
    const char* reason;
    const char* map = "Depot";
    const char* missing = "";
    const char* empty = "";
    bool isPortTaken = false;
    const char* onlineKey = nullptr;  // null for offline play
  };
  // The first element names its type, and from it the list's element type follows for the braces
  // after it.
  for (const Case& c : {Case{.reason = "Can't login as session server", .onlineKey = "wrong"},
                        {.reason = "network.session_server_key is missing", .onlineKey = ""},
                        {.reason = "--map needs one of these: Yard Depot", .map = ""},
                        {.reason = "--map needs one of these: Yard Depot", .map = "Lobby"},
                        {.reason = "can not be started on 0.0.0.0", .isPortTaken = true},
                        {.reason = "Failed to load Scenes/Depot.scene", .missing = "Scenes/Depot.scene"},
                        {.reason = "from item_templates.json", .empty = "Repositories/item_templates.json"}}) {
    host.Assets().AddFile(c.empty, "");
    // StepWithout waits for an exit code, so the value of the previous case would end the wait
    // before this server had run.
    exitCode.reset();
    log.Clear();
    // The pointer itself decides between online and offline play, so a key that is empty but not
    // null still starts an online server.
    Start({"--server", "--map", c.map}, "Scenes/Logo.scene",
          {{"network.meta_server_api_mode", c.onlineKey ? "online" : "offline"},
           {"network.session_server_key", c.onlineKey ? c.onlineKey : ""},
           {"network.token_verification_key", "key"},
           {"network.auth_service_api_base_url", metaServer.Url().c_str()}});
    engine::World& otherProgram = engine::Worlds::Create("Other program", engine::WorldKind::Server);
    // The port is taken before the first frame is stepped, and so before the server under test
    // gets to listen.
    if (c.isPortTaken) otherProgram.Net().Listen(net::NetworkConfigVars::SessionServerPort());
    EXPECT_TRUE(StepWithout(c.missing, [this] { return exitCode.has_value(); })) << log.Text();
    EXPECT_EQ(exitCode, 1) << c.reason;
    EXPECT_TRUE(HasLogged(c.reason)) << log.Text();
    // Frees the port and removes the extra world, so that the next case begins without either.
    otherProgram.Dispose();
  }
}

}  // namespace app
