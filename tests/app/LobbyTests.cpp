/*
 * Starts the whole client and plays the person in front of it: answers messages, presses buttons
 * and reads the log to see what followed. The configuration values given to Start choose how the
 * login or the matchmaker behaves. Whether the terms are accepted is kept in shared preferences
 * that outlast a Start, so each test sets this before its first one.
 */
#include "GameEntryFixture.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/platform/LinuxPlatform.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/settings/GamePreferencesController.h"

namespace app {

class LobbyTest : public GameEntryTest {
 protected:
  // Searches the whole log, so clear it before a second Start, or the earlier login will be found.
  bool StepUntilLoggedIn() {
    return StepUntil([this] { return HasLogged("is logged in"); });
  }
  // Presses the lobby's button for raids until the log has this text.
  void FindARaid(std::string_view end) {
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    Start({"--client_server"});
    ASSERT_TRUE(StepUntilLoggedIn()) << log.Text();
    ASSERT_TRUE(StepUntil([&] {
      // Clicks at every check while there is a lobby, so the test doesn't depend on one press
      // coming at the right moment. Once the lobby has gone, it only watches the log.
      if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->FindMatchButton().Click();
      return HasLogged(end);
    })) << log.Text();
  }
};

// Neither five seconds of waiting nor the escape key may start a login; only the answer to the
// message does. The second Start shows that the acceptance is remembered.
TEST_F(LobbyTest, LoginWaitsUntilTheTermsAreAccepted) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy(false);
  Start({"--client"});
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); })) << log.Text();
  for (int i = 0; i < 100; ++i) {
    // The key goes down at step 10 and up at step 20, so it is held for half a second.
    if (i == 10 || i == 20) host.Key("<Keyboard>/escape", i == 10);  // accepts nothing
    host.Step(0.05);
  }
  EXPECT_FALSE(HasLogged("login with CustomId")) << log.Text();
  Answer("Before you go on");
  ASSERT_TRUE(StepUntilLoggedIn()) << log.Text();
  log.Clear();
  Start({"--client"});
  ASSERT_TRUE(StepUntilLoggedIn()) << log.Text();
  EXPECT_EQ(Message(), "") << "accepted terms aren't shown again";
}

// Takes the platform's place for as long as it lives, so that no page opens during a test. Its
// destructor sets no platform rather than the one before, so don't nest two of these.
class SilentBrowser final : public engine::LinuxPlatform {
 public:
  SilentBrowser() { engine::SetPlatform(this); }
  ~SilentBrowser() override { engine::SetPlatform(nullptr); }
  bool Open(const std::string&) override { return true; }
};

// Each answer leads to another login, which meets the status set just before it. ClientOutdated
// shows "too old", ClosedBetaTestEnded "has ended", UnknownError "No connection", and
// SuccessUpdateAvailable the new version.
TEST_F(LobbyTest, PlayersLearnWhyTheyCanNotLogIn) {
  const SilentBrowser browser;
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  Start({"--client"}, "Scenes/Logo.scene", {{"offline.login_status", "ClientOutdated"}});
  const auto setStatus = [this](const char* status) {
    configuration->ConfigVars().Get("offline.login_status")->SetValue(status);
  };
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); }));
  // Has to come before the answer, since the next login starts from there and would otherwise meet
  // the old status again.
  setStatus("ClosedBetaTestEnded");
  Answer("This version is too old");
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); }));
  setStatus("UnknownError");
  Answer("This test has ended");
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); }));
  setStatus("SuccessUpdateAvailable");
  Answer("No connection");
  EXPECT_FALSE(HasLogged("is logged in")) << log.Text();
  // Confirming brings the same message back; only declining the update lets the player log in.
  Answer("A new version of the game is out");
  Answer("A new version of the game is out", false);
  EXPECT_TRUE(StepUntilLoggedIn()) << log.Text();
  EXPECT_FALSE(HasLogged("account " + core::UniqueId().ToString())) << "the client knows whose account it is";
}

// Each case spoils one of the two addresses and leaves the other on this machine, which is
// accepted without https. So a refusal can only come from the spoiled one.
TEST_F(LobbyTest, PlayersLearnThatOnlinePlayIsNotSetUp) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  const char* const thisMachine = "http://localhost:1";
  const char* const otherMachine = "http://127.0.0.2:1";  // uses no https, and doesn't answer
  for (const auto& [login, auth] :
       {std::pair("", thisMachine), {otherMachine, thisMachine}, {thisMachine, otherMachine}}) {
    log.Clear();
    // A code left from the round before would satisfy the check below even if this round's button
    // did nothing.
    exitCode.reset();
    Start({"--client"}, "Scenes/Logo.scene",
          {{"network.meta_server_api_mode", "online"},
           {"network.login_backend_url", login},
           {"network.auth_service_api_base_url", auth},
           {"game.check_and_download_update_enabled", "true"}});
    Answer("Online play isn't set up");
    EXPECT_EQ(exitCode, 0) << "the message's button ends the program";
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1) << "only the error is logged, since no request may be sent\n"
                                                     << log.Text();
  }
}

// Returning goes straight into the battle as player 1, while declining leads to the usual login.
TEST_F(LobbyTest, PlayersReturnToTheirLastRaidOrLeaveIt) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  for (const bool returns : {true, false}) {
    log.Clear();
    Start({"--client_server"}, "Scenes/Logo.scene", {{"matchmaker.offline_emulate_session_for_reconnect", "true"}});
    Answer("Your last raid is still running", returns);
    if (returns) {
      EXPECT_TRUE(StepUntil([this] { return HasLogged("Received GoInBattleResponse (PlayerId=1;"); })) << log.Text();
    } else {
      EXPECT_TRUE(StepUntilLoggedIn()) << log.Text();
    }
  }
}

TEST_F(LobbyTest, TheCharacterMakesRoomForTheSettings) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  Start({"--client"});
  ASSERT_TRUE(StepUntilLoggedIn()) << log.Text();
  const auto* lobby = engine::FindInScenes<ui::LobbyUiController>();
  // This pointer is used until the end of the test, which works because the settings hide the
  // character and don't destroy it.
  const auto* character = lobby->Object().FindBelow<ui::CharacterVisualController>(engine::Search::All);
  const auto press = [](const engine::SceneObject& screen, std::string_view name) {
    for (const ui::ButtonController* button : screen.FindAllBelow<ui::ButtonController>())
      if (button->Object().Name() == name) button->Click();
  };
  // Looks the screen up anew each time, because it exists only while it is open.
  const auto settings = [] { return engine::FindInScenes<ui::GamePreferencesController>(); };
  EXPECT_FALSE(settings());
  press(lobby->Object(), "Settings");
  EXPECT_TRUE(StepUntil([&] { return settings() && !character->IsVisible(); }));
  press(settings()->Object(), "Close");
  EXPECT_TRUE(StepUntil([&] { return !settings() && character->IsVisible(); }));
}

TEST_F(LobbyTest, PlayersFindARaidWithoutGoingHome) {
  FindARaid("Player appear on screen");
  EXPECT_FALSE(HasLogged("Unexpected transition"));
}

// The search is left as soon as it has its ticket. Ten more seconds at home, 200 steps of 0.05,
// must not bring a request for the match.
TEST_F(LobbyTest, ASearchForARaidEndsWithTheLobby) {
  FindARaid("Ticket created");
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  for (int i = 0; i < 200; ++i) host.Step(0.05);
  EXPECT_FALSE(HasLogged("Getting match info")) << log.Text();
}

}  // namespace app
