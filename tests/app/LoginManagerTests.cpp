#include <deque>

#include <gtest/gtest.h>

#include "app/client/LoginManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/FacebookManager.h"
#include "battle/client/services/GooglePlayManager.h"
#include "battle/client/services/IUiManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/Phone.h"
#include "engine/testing/ScriptedServices.h"
#include "engine/testing/TemporaryFolder.h"
#include "meta/account/LoginEvents.h"
#include "net/Register.h"
#include "net/login/PlayFabLoginService.h"
#include "tests/net/ScriptedSender.h"

namespace app {

namespace {

using battle::LocalizationConstantsAsset;
using battle::MessageBoxConfiguration;
using core::ExternalLoginProvider;
using engine::BackendError;
using engine::Task;
using meta::LoginRequest;
using meta::LoginResponse;
using meta::LoginStatus;

// Shows no boxes; the test presses their buttons.
class ScriptedUi final : public battle::IUiManager {
 public:
  // Points at the configuration instead of copying it, so that Press can tell by its address which
  // box was shown.
  struct Box {
    const MessageBoxConfiguration* Configuration;
    std::function<void()> Confirm, Cancel;
  };
  std::deque<Box> boxes;

  void ShowMessageBox(const MessageBoxConfiguration& configuration, std::function<void()> confirm, bool,
                      std::function<void()> cancel) override {
    boxes.push_back({&configuration, std::move(confirm), std::move(cancel)});
  }
  // Presses a button of the only box, which has to have this configuration.
  void Press(const MessageBoxConfiguration& configuration, bool confirm) {
    // A second box, or none, is a failure too, so each box has to be answered before the next one
    // appears.
    ASSERT_EQ(boxes.size(), 1u);
    // The box is taken out before its button is pressed, because the callback may show another
    // box. Clearing afterwards would throw that one away.
    const Box box = std::move(boxes.front());
    boxes.clear();
    EXPECT_EQ(box.Configuration, &configuration);
    // A box without a callback for this button is just closed.
    if (const auto& pressed = confirm ? box.Confirm : box.Cancel) pressed();
  }
};

class LoginManagerTest : public testing::Test {
 protected:
  LoginManagerTest() {
    net::RegisterConfigVars(vars);
    events.Subscribe<meta::RequestReloginEventArgs>([this](const auto&) { ++relogins; }, this);
    events.Subscribe<meta::FirstLinkToExternalLoginProviderOnClientEventArgs>(
        [this](const auto& eventArgs) { firstLinks.push_back(eventArgs.EntityToken); }, this);
    // The texts load over several steps, and Texts() can be used only once they are there.
    const Task<> texts = LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) host.Step();
    {
      // The phone exists only in this block, so just the start of the Facebook service takes place
      // on one.
      const engine::Phone phone;
      facebook.Start();
    }
    // The preferences are shared by all tests, so each begins with a login id of its own.
    preferences.GenerateNewLogin();
    backend.login.entityToken = "entity";
    // An entity token that never runs out lets a test expect that it is used again.
    backend.login.expiry = engine::UtcTime::Max();
    manager.InitializeFrom(&ui);
    Step();
    // Drops the calls made while starting up, so that tests count only their own.
    backend.calls.clear();
  }

  // One login passes through several tasks and events, and each round may carry it only one stage
  // further. Sixteen rounds let it run until it waits for the test.
  void Step() {
    for (int i = 0; i < 16; ++i) {
      host.Step();
      events.ProcessEvents(0);
    }
  }
  // Call this when the login has reached the auth server, as it answers a request that is already
  // waiting. The request is returned so that a test can see what was sent.
  LoginRequest AnswerLogin(LoginStatus status = LoginStatus::Success) {
    LoginResponse response;
    response.LoginResult.emplace().Status = status;
    const LoginRequest request = auth.Answer<LoginRequest>(response);
    Step();
    return request;
  }
  void Connect(ExternalLoginProvider provider) {
    meta::ConnectExternalLoginProviderClickedEventArgs clicked;
    clicked.ExternalLoginProvider = provider;
    events.Publish(clicked);
    Step();
  }
  const LocalizationConstantsAsset& Texts() const { return *LocalizationConstantsAsset::Instance(); }

  engine::HeadlessApp host;
  engine::TemporaryFolder folder;
  engine::LogCapture log;
  core::ConfigVarManager vars;
  core::EventManager events;
  // Changes made here outlive the fixture.
  core::AccountPreferences& preferences = core::AccountPreferences::Shared();
  engine::ScriptedLoginBackend backend;
  engine::ScriptedSocialLogin social;
  engine::ScriptedGamesLogin games;
  net::ScriptedAuthSender auth;
  ScriptedUi ui;
  net::PlayFabLoginService loginService{backend};
  battle::FacebookManager facebook{social};
  battle::GooglePlayManager googlePlay{games};
  // Declared after the services it is given, so it is built after them and destroyed before them.
  LoginManager manager{events, auth, loginService, facebook, googlePlay};
  int relogins = 0;
  std::vector<std::string> firstLinks;
};

}  // namespace

TEST_F(LoginManagerTest, LogsInWithTheIdOfTheDeviceAndUsesItsTokenAgain) {
  preferences.SetLoginType(static_cast<ExternalLoginProvider>(7));  // from a later version, and unknown to this version
  Task<LoginResponse> login = manager.TryLogin();
  Step();
  const LoginRequest request = AnswerLogin();
  EXPECT_EQ(request.EntityToken, "entity");
  EXPECT_EQ(request.LoginId, preferences.GetLoginId());
  EXPECT_TRUE(login.Result().IsLoggedIn());
  // The next attempt fails at once, without a Step, because it is turned away before anything is
  // sent.
  auth.isLoggedIn = true;
  login = manager.TryLogin();
  EXPECT_EQ(login.Result().ErrorInfo->Message, "Error: Client already logged in");

  manager.ResetLogin();
  manager.TryLogin();
  AnswerLogin();
  // Both logins together made one call to the backend: ResetLogin forgets the login but keeps the
  // entity token.
  EXPECT_EQ(backend.calls.size(), 1u);
  EXPECT_EQ(log.Text().find(preferences.GetLoginId()), std::string::npos)
      << "the login id is a credential, and may not be logged";
  preferences.SetLoginType(ExternalLoginProvider::None);
}

// An available update still counts as logged in; the other three statuses don't. The scripted auth
// server never reports a login here, so one manager can try all four in turn.
TEST_F(LoginManagerTest, AnAnswerMayBeARefusal) {
  for (const auto& [status, isLoggedIn] : {std::pair(LoginStatus::SuccessUpdateAvailable, true),
                                           {LoginStatus::Maintenance, false},
                                           {LoginStatus::ClientOutdated, false},
                                           {LoginStatus::UnknownError, false}}) {
    const Task<LoginResponse> login = manager.TryLogin();
    Step();
    AnswerLogin(status);
    EXPECT_EQ(login.Result().IsLoggedIn(), isLoggedIn) << static_cast<int>(status);
  }
}

// The auth server receives the stored login id, but the first call to the backend must not contain
// it.
TEST_F(LoginManagerTest, ThinClientsLogInWithANewId) {
  manager.LoginThinClient();
  Step();
  EXPECT_EQ(AnswerLogin().LoginId, preferences.GetLoginId());
  EXPECT_EQ(backend.calls.at(0).find(preferences.GetLoginId()), std::string::npos);
}

// Declining the old account cancels the login and makes a new login id. Accepting switches the
// login type to Facebook and drops the backend login, so that the third attempt uses the social
// token and shows no box.
TEST_F(LoginManagerTest, LinkedPlayersChooseBetweenTheOldAccountAndANewOne) {
  backend.account = {"social", "games", {}};
  // Copied now, since declining replaces the id in the preferences.
  const std::string loginId = preferences.GetLoginId();
  const auto& choice = Texts().Facebook.LoginWithOldFacebookOrCreateNewAccount;

  Task<LoginResponse> login = manager.TryLogin();
  Step();
  ui.Press(choice, false);
  Step();
  EXPECT_EQ(login.State(), engine::TaskState::Cancelled);
  EXPECT_EQ(relogins, 1);
  EXPECT_NE(preferences.GetLoginId(), loginId);

  manager.TryLogin();
  Step();
  ui.Press(choice, true);
  Step();
  EXPECT_EQ(relogins, 2);
  EXPECT_EQ(preferences.GetLoginType(), ExternalLoginProvider::Facebook);
  EXPECT_FALSE(loginService.IsClientLoggedIn());

  login = manager.TryLogin();
  Step();
  AnswerLogin();
  EXPECT_TRUE(login.Result().IsLoggedIn());
  EXPECT_EQ(backend.calls.back(), "LoginWithSocialToken(token, existing)");
}

// The player first confirms the Facebook login and then reads why it failed. The new login is
// requested only when that second box is closed, so the count goes from 0 to 1 there.
TEST_F(LoginManagerTest, PlayersHearOfIdentitiesThatDontLogIn) {
  struct Case {
    int code;
    const MessageBoxConfiguration& box;
  };
  preferences.SetLoginType(ExternalLoginProvider::Facebook);
  for (const Case& c : {Case{BackendError::kAccountNotFound, Texts().ExternalLoginUserNotFound},
                        {BackendError::kTooManyRequests, Texts().ServicesUnavailable}}) {
    relogins = 0;
    backend.login.error = BackendError{c.code, "refused"};
    manager.TryLogin();
    Step();
    ui.Press(Texts().Facebook.ReloginConfirmMessage, true);
    Step();
    EXPECT_FALSE(social.IsLoggedIn());
    EXPECT_EQ(relogins, 0);
    ui.Press(c.box, true);
    Step();
    EXPECT_EQ(relogins, 1);
  }
  // Declining the Facebook login asks for a new login at once, with no box about a failure,
  // although the backend would still refuse.
  manager.TryLogin();
  Step();
  ui.Press(Texts().Facebook.ReloginConfirmMessage, false);
  Step();
  EXPECT_EQ(relogins, 2);
  social.tokenAfterLogin = "";
  manager.TryLogin();
  Step();
  ui.Press(Texts().Facebook.ReloginConfirmMessage, true);
  Step();
  EXPECT_EQ(relogins, 2) << "a new login waits for the player's confirmation";
  ui.Press(Texts().ServicesUnavailable, true);
  Step();
  EXPECT_EQ(relogins, 3);
}

// The backend's answer decides what a click leads to. A new link is reported with the entity token
// and needs no new login; an account that is already linked causes a relogin and no report; any
// other error, here code 1, only shows a box.
TEST_F(LoginManagerTest, TheMetaServerHearsOfAFirstLinkOnly) {
  Connect(ExternalLoginProvider::Facebook);
  EXPECT_EQ(firstLinks, std::vector<std::string>{"entity"});
  EXPECT_EQ(relogins, 0);
  EXPECT_EQ(preferences.GetLoginType(), ExternalLoginProvider::Facebook);

  backend.linkError = BackendError{BackendError::kAccountAlreadyLinked, ""};
  Connect(ExternalLoginProvider::Facebook);
  EXPECT_EQ(relogins, 1);
  EXPECT_EQ(firstLinks.size(), 1u);

  backend.linkError = BackendError{1, "broken"};
  Connect(ExternalLoginProvider::Facebook);
  ui.Press(Texts().CheckNetworkAndTryAgain, true);
  EXPECT_EQ(relogins, 1);
}

}  // namespace app
