/*
 * Shows the lobby and takes the player from the terms through the login and the loading of his
 * account to a battle or the shelter. Run builds the screen and its scope, then Begin starts a
 * state machine that goes from Login to Normal, on to Matchmaking and FoundMatch, or from Login
 * through Reconnect to FoundMatch if an earlier session can be resumed. Before a battle,
 * CheckBeforeBattleInitialization makes sure that the account and its equipment are loaded, with
 * _accountState as the shared record of that. SwitchToLogin is the common way back after problems
 * and resets this record. The running requests are held in _login and _accountInitialization, so a
 * new step can stop an old one.
 */
#include "app/client/ClientLobbyState.h"

#include "app/GameEntry.h"
#include "app/MetaServerApi.h"
#include "app/client/ClientConnectToBattleServerState.h"
#include "app/client/ClientShelterState.h"
#include "app/client/LoginManager.h"
#include "app/client/ScreenServices.h"
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/NetworkProblemMessages.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/camera/RenderPipelineHelper.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "core/prefs/AccountPreferences.h"
#include "core/prefs/TermsAndPrivacyUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Clock.h"
#include "engine/platform/Platform.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/model/SessionItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/ServiceSenders.h"
#include "net/NetworkConfigVars.h"
#include "net/account/AccountManager.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/offline/OfflineMetaServer.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/lobby/LobbyEvents.h"
#include "ui/lobby/LobbyUiController.h"
#include "ui/screens/UiManager.h"

namespace app {

using battle::LocalizationConstantsAsset;
using core::CommonNetworkProblemEventArgs;
using engine::Task;

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientLobbyState");

}

void Describe(engine::TypeBuilder<ClientLobbyState::State>& t) {
  using State = ClientLobbyState::State;
  t.Value("Initialize", State::Initialize).Value("Login", State::Login).Value("Normal", State::Normal);
  t.Value("Matchmaking", State::Matchmaking).Value("Reconnect", State::Reconnect);
  t.Value("FoundMatch", State::FoundMatch);
}

// Only sets up the states; Run makes the first switch. Initialize has no handler, because Run
// itself does the work of that phase.
ClientLobbyState::ClientLobbyState(ClientGameLoop& owner, Message message)
    : ClientState(owner), _message(std::move(message)) {
  _stateMachine.Add(State::Initialize, {});
  _stateMachine.Add(State::Login, [this] { Login(); });
  _stateMachine.Add(State::Normal, [this] { EnterNormal(); });
  _stateMachine.Add(
      State::Matchmaking, [this] { FindMatch(); }, {},
      [this] { _owner.CurrentScope().Get<net::MatchmakerManager>().CancelMatch(); });
  // The account has to be loaded before the player returns to his battle. If that fails, the
  // callback isn't called, and InitializeAccount leads back to the login instead.
  _stateMachine.Add(State::Reconnect,
                    [this] { CheckBeforeBattleInitialization([this] { _stateMachine.SwitchTo(State::FoundMatch); }); });
  _stateMachine.Add(State::FoundMatch, [this] { EnterFoundMatch(); });
}
ClientLobbyState::~ClientLobbyState() = default;

// The steps depend on each other: the view is placed on the canvas that LoadUi provides,
// BuildScope looks for controllers in the view, and the screen gets its services injected before
// Initialize uses them. Begin comes last, since the login already changes the lobby's display.
Task<> ClientLobbyState::Run() {
  _stateMachine.SwitchTo(State::Initialize);
  co_await GoToScene(NameOfScene(battle::SceneType::Lobby));
  co_await LoadUi();
  // The callback stores the view in a member, where Leave finds it and releases it.
  const Task<> loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/LobbyView", [this](engine::SceneObject& view) { _lobbyView = &view; },
      &Ui().BaseCanvas().Object());
  co_await loading;
  _lobby = _lobbyView->Find<ui::LobbyUiController>();
  BuildScope();
  auto& cameras = _scope->Get<battle::ICameraManager>();
  Ui().SetCameraManager(&cameras);
  cameras.EnableUiCameraStack(true);
  battle::RenderPipelineHelper::ForceNativeRenderScale(true);  // a lower scale pays only where a world is drawn
  ui::InjectScreen(*_scope, *_lobbyView);
  ui::LobbyUiController& lobby = *_lobby;
  lobby.Initialize();
  lobby.SetCustomServerEnabled(false);
  const std::string contentVersion = core::AccountPreferences::Shared().GetContentVersionId();
  lobby.SetBuildVersion(std::string(engine::AppVersion()) + (contentVersion.empty() ? "" : "." + contentVersion));
  ApplySettings();
  ShowScene();
  // Problems can occur from the login on, so they are heard already. The buttons follow in
  // EnterNormal, when there is a player to act for.
  SubscribeToProblems();
  if (_message) {
    // The message tells why the player came back here, and the login waits until he confirms it.
    Ui().ShowMessageBox(*_message, [this] { Begin(); });
  } else {
    Begin();
  }
}

void ClientLobbyState::HandleFailure(const battle::MessageBoxConfiguration& message) {
  // Captures the owner instead of this state, because the retry replaces the state with a new
  // lobby.
  TryAgain(message, [&owner = _owner] { owner.SetState(std::make_unique<ClientLobbyState>(owner)); });
}

void ClientLobbyState::Begin() {
  // Nothing is sent before the terms are accepted. The acceptance is stored in the preferences, so
  // later visits go straight to the login.
  if (!CanLogIn()) {
    ShowMessage(LocalizationConstantsAsset::Instance()->OnlinePlayNotSetUp,
                [this] { _owner.CurrentScope().Get<GameEntry>().Quit(); });
  } else if (core::AccountPreferences::Shared().TermsAndPolicyAccepted()) {
    _stateMachine.SwitchTo(State::Login);
  } else {
    AskForTerms();
  }
}

// Creates the lobby's services. The character in the lobby wears the player's items, so these need an items manager.
void ClientLobbyState::BuildScope() {
  // A child of the client's scope, so the items, the cameras and the object pool here end with the
  // lobby, while the account and login services live on.
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Single<items::IdProvider>();
  b.Make<items::SessionItemsManager>([](engine::Scope& scope) {
     return std::make_unique<items::SessionItemsManager>(scope.Get<items::IItemTemplatesRepository>(),
                                                         scope.Get<items::IdProvider>(), false);
   }).As<items::IItemsManager>();
  b.Instance(Ui()).As<battle::IUiManager>();
  b.Single<battle::ObjectsPool>();
  b.Single<battle::CameraManager>().As<battle::ICameraManager>();
  // Needs the loaded view: the shared controllers are a part of it.
  AddScreenServices(b, *_lobbyView->FindBelow<ui::SharedControllers>(),
                    ui::SharedControllers::RegistrationMode::Default);
  _scope = b.Build();
}

// Removes everything that is subscribed with this key, including the buttons, and then subscribes
// only to problems. So it can be called repeatedly without hearing an event twice, and after
// SwitchToLogin the buttons do nothing until EnterNormal.
void ClientLobbyState::SubscribeToProblems() {
  core::EventManager& events = _owner.EventManager();
  events.UnsubscribeByKey(this);
  events.Subscribe<CommonNetworkProblemEventArgs>(
      [this](const auto& problem) {
        // If the login itself had the problem, it is simply repeated. From other states the way
        // leads through SwitchToLogin, which also discards the loaded account but keeps a login
        // that still holds.
        ShowProblem(problem, [this] { _stateMachine.CurrentStateIs(State::Login) ? Login() : SwitchToLogin(false); });
      },
      this);
  events.Subscribe<meta::RequestReloginEventArgs>([this](const auto&) { LogInAnew(); }, this);
}

// Doesn't remove earlier subscriptions, so SubscribeToProblems has to run first, as in
// EnterNormal. Otherwise one click would be handled twice.
void ClientLobbyState::SubscribeToButtons() {
  core::EventManager& events = _owner.EventManager();
  events.Subscribe<ui::ConnectButtonClickedEventArgs>(
      [this](const auto& eventArgs) {
        // The address is copied, because the callback may run only after the account is loaded,
        // when the event is long over.
        CheckBeforeBattleInitialization([this, address = eventArgs.Address] {
          _owner.SetState(std::make_unique<ClientConnectToBattleServerState>(
              _owner, net::ServerAddress{address, net::NetworkConfigVars::SessionServerPort()}));
        });
      },
      this);
  events.Subscribe<ui::FindMatchButtonClickedEventArgs>(
      [this](const auto& eventArgs) {
        // The subscription lives on during the search for a match, so a click that comes then is
        // ignored here.
        if (!_stateMachine.CurrentStateIs(State::Normal)) return;
        CheckBeforeBattleInitialization([this, mapName = eventArgs.MapName] {
          // The map has to be set before the switch, which starts FindMatch.
          _owner.CurrentScope().Get<net::MatchmakerManager>().TargetMap = mapName;
          _stateMachine.SwitchTo(State::Matchmaking);
        });
      },
      this);
  events.Subscribe<ui::ManageShelterButtonClickedEventArgs>(
      [this](const auto&) {
        _owner.CurrentScope().Get<battle::AnalyticManager>().StartTransition(NameOfScene(battle::SceneType::Lobby),
                                                                             NameOfScene(battle::SceneType::Shelter));
        // Replaces this state, so nothing of the lobby may be used afterwards.
        _owner.SetState(std::make_unique<ClientShelterState>(_owner));
      },
      this);
  events.Subscribe<meta::FirstLinkToExternalLoginProviderOnClientEventArgs>(
      [this](const auto& eventArgs) {
        engine::Scope& services = _owner.CurrentScope();
        battle::ClientMetaQuestManager::HandleFirstLinkToExternalLoginProvider(
            eventArgs, services.Get<meta::IMetaServiceSender>(), _owner.EventManager(),
            services.Get<net::AccountManager>());
      },
      this);
}

void ClientLobbyState::AskForTerms() {
  battle::MessageBoxConfiguration message = _lobby->GetTermsAndPolicyMessage();
  message.Message.SetArguments(
      {core::TermsAndPrivacyUtils::TermsOfService(), core::TermsAndPrivacyUtils::PrivacyPolicy()});
  ShowMessage(message, [this] {
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    // This and the line above come before the switch, so that the acceptance is recorded even if
    // the login fails.
    _owner.CurrentScope().Get<battle::AnalyticManager>().TermsAndPolicyAccepted();
    _stateMachine.SwitchTo(State::Login);
  });
}

// The state machine and the subscriptions go first, so nothing starts anew during the cleanup. The
// lobby and its view are tested for null, because the state can be left while Run still loads
// them.
void ClientLobbyState::Leave() {
  _stateMachine.Shutdown();
  _owner.EventManager().UnsubscribeByKey(this);
  if (_lobby) _lobby->Shutdown();
  battle::RenderPipelineHelper::ForceNativeRenderScale(false);
  if (_lobbyView) battle::AssetLoadUtils::ReleaseInstance(_lobbyView);
  ClientState::Leave();
  auto& accountManager = _owner.CurrentScope().Get<net::AccountManager>();
  accountManager.RemoveEquipment();
  // The AccountManager outlives the lobby, and InitializeAccount has given it the items manager of
  // _scope. Passing null takes that away before the scope is destroyed below.
  accountManager.InitializeFrom(_owner.Account(), nullptr);
  _scope.reset();
}

// --- The login

void ClientLobbyState::Login() {
  // Drops an earlier attempt, so its late answer can't interfere with this one.
  _login.Stop();
  if (_owner.CurrentScope().Get<LoginManager>().IsLoggedIn()) {
    // Another login is wanted although the player is already in, so the old one is given up first.
    // SwitchToLogin(true) resets it and leads back here, where the request is then sent.
    if (_stateMachine.CurrentStateIs(State::Normal)) return SwitchToLogin(true);
    // Login is the entry handler of the Login state, so the next switch waits for an update
    // instead of happening within this one.
    return _stateMachine.SwitchToOnNextUpdate(State::Normal);
  }
  _lobby->SetLoggedIn(false);
  _owner.CurrentScope().Get<battle::AnalyticManager>().LoginStarted();
  _login = SendLogin();
}

Task<> ClientLobbyState::SendLogin() {
  const engine::Stopwatch stopwatch;
  // The task is empty if no request can be sent. The response then stays as constructed, without
  // an error and without a result, and ends at the network message below.
  const Task<meta::LoginResponse> login = _owner.CurrentScope().Get<LoginManager>().TryLogin();
  meta::LoginResponse response;
  if (login) response = co_await login;
  // Comes before HandleErrors, so that a damaged save gets its own question instead of a general
  // error message.
  if (response.ErrorInfo && OfferNewGame()) co_return;
  if (HandleErrors(response.ErrorInfo, [this] { Login(); })) co_return;
  // Also catches a NetworkError, which HandleErrors leaves to its callers.
  if (!response.LoginResult)
    co_return ShowMessage(LocalizationConstantsAsset::Instance()->CheckNetworkAndTryAgain, [this] { Login(); });
  if (response.LoginResult->IsLoggedIn()) {
    core::DateTimeUtils::SetDeltaUtc(response.LoginResult->LoggedIdAtUtc);
    kLog.Info("Received LoggedIdAtUtc (LoggedIdAtUtc={LoggedIdAtUtc})", response.LoginResult->LoggedIdAtUtc);
  }
  _owner.CurrentScope().Get<battle::AnalyticManager>().LoginCompleted(stopwatch.Seconds(), response.LoginResult->Status,
                                                                      response.AccountId);
  OnLoggedIn(response);
}

// Returns whether the question is shown, in which case the caller has to stop. Confirming gives up
// the damaged save and logs in again; declining only tries the login again and leaves the save as
// it is. Without an offline meta server there is nothing to ask.
bool ClientLobbyState::OfferNewGame() {
  auto* metaServer = _owner.CurrentScope().TryGet<net::OfflineMetaServer>();
  if (!metaServer || !metaServer->IsSaveDamaged()) return false;
  const auto beginAnew = [this, metaServer] {
    metaServer->GiveUpDamagedSave();
    Login();
  };
  Ui().ShowMessageBox(LocalizationConstantsAsset::Instance()->SaveDamaged, beginAnew, true, [this] { Login(); });
  return true;
}

void ClientLobbyState::OnLoggedIn(const meta::LoginResponse& response) {
  using Problem = CommonNetworkProblemEventArgs;
  // The caller has made sure that there is a result.
  const meta::LoginResult& result = *response.LoginResult;
  const auto loginAgain = [this] { Login(); };
  // Copies the account id, since the response is a local of SendLogin and finish may run after a
  // message. It also overwrites _login, the task in which SendLogin itself runs, so OnLoggedIn has
  // to stay the last step there.
  const auto finish = [this, accountId = response.AccountId] { _login = FinishLogin(accountId); };
  switch (result.Status) {
    using enum meta::LoginStatus;
    case ClientOutdated:
      return ShowProblem(Problem(Problem::Types::ClientOutdated), loginAgain);
    case ClosedBetaTestEnded:
      return ShowProblem(Problem(Problem::Types::ClosedBetaTestEnded), loginAgain);
    case Maintenance:
      return ShowProblem(Problem(Problem::Types::Maintenance, result.MaintenanceWillBeDoneAtUtc), loginAgain);
    // The player may ignore the update, and then finish continues this login. Otherwise the login
    // is dropped and made anew.
    case SuccessUpdateAvailable:
      return ShowProblem(
          Problem(Problem::Types::UpdateAvailable, result.MaintenanceWillBeStartedAtUtc),
          [this] { SwitchToLogin(true); }, finish);
    case UnknownError:
      return ShowProblem(Problem(Problem::Types::NeedRelogin), loginAgain);
    // The logo screen loads the design data again, which a new login alone wouldn't do.
    case ContentUpdateRequired:
      return ShowMessage(LocalizationConstantsAsset::Instance()->ContentUpdateAutoDownload,
                         [this] { ReturnToLogoScreen(); });
    case Success:
      // Maintenance is only announced here: the message has no exit action, and the login goes on
      // behind it.
      if (result.MaintenanceWillBeStartedAtUtc)
        ShowProblem(Problem(Problem::Types::NoProblem, result.MaintenanceWillBeStartedAtUtc), {});
      break;
  }
  // Only a plain success gets here; the other listed statuses return above and go on from their
  // messages.
  finish();
}

Task<> ClientLobbyState::FinishLogin(core::UniqueId accountId) {
  _owner.OnLogin(accountId);
  const meta::GetSessionForReconnectHttpResponse session =
      co_await _owner.CurrentScope().Get<net::AccountManager>().CheckLastSession();
  if (HandleErrors(session.ErrorInfo, [this] { SwitchToLogin(true); })) co_return;
  // A NetworkError passes HandleErrors and is treated like the lack of a session: the player gets
  // to the lobby instead of being held up by this check.
  if (session.ErrorInfo || !session.SessionServerInformation) co_return _stateMachine.SwitchTo(State::Normal);
  OfferReturn(
      *session.SessionServerInformation, [this] { _stateMachine.SwitchTo(State::Reconnect); },
      [this] { _login = CancelLastSession(); });
}

// Shows the player as logged in already, because Normal, which does that otherwise, has to wait
// for the answer. The lobby goes on to Normal whatever that answer is.
Task<> ClientLobbyState::CancelLastSession() {
  _lobby->SetLoggedIn(true);
  _lobby->SetRetrievingInformation(true);
  co_await _owner.CurrentScope().Get<net::AccountManager>().CancelLastSession();
  _lobby->SetRetrievingInformation(false);
  _stateMachine.SwitchTo(State::Normal);
}

Task<> ClientLobbyState::LogInAnew() {
  co_await engine::NextFrame();  // SwitchToLogin subscribes anew, and would hear the event that it handles again
  SwitchToLogin(false);
}

// With resetLogin, the login is forgotten and Login sends a new request. Without it, a login that
// still holds leads back to Normal on the next update, where the account is loaded anew, because
// its state is reset here.
void ClientLobbyState::SwitchToLogin(bool resetLogin) {
  if (resetLogin) {
    _lobby->ForgetAccount();
    _owner.CurrentScope().Get<net::AccountManager>().RemoveEquipment();
    _owner.CurrentScope().Get<LoginManager>().ResetLogin();
  }
  SubscribeToProblems();
  // The loading has to stop before the state is reset, or it could still mark the account as
  // complete. InitializeAccount calls this function itself, but only as its last step.
  _accountInitialization.Stop();
  _accountState = AccountState::NotInitialized;
  _stateMachine.SwitchTo(State::Login);
}

// --- Messages

bool ClientLobbyState::HandleErrors(const std::optional<meta::ErrorInfo>& error, std::function<void()> onConfirm) {
  // True means that the error is dealt with and the caller has to stop. False means that there is
  // no error or that it is a NetworkError, for which each caller has its own answer.
  if (!error) return false;
  const LocalizationConstantsAsset& constants = *LocalizationConstantsAsset::Instance();
  switch (error->ErrorCode) {
    using enum meta::ErrorInfo::Code;
    case UnknownError:
      ShowMessage(constants.CheckNetworkAndTryAgain, std::move(onConfirm));
      return true;
    // The player has been told elsewhere, so there is no message and onConfirm isn't called, but
    // the caller still stops.
    case ErrorAlreadyProcessed:
      return true;
    case ServicesUnavailable:
      ShowMessage(constants.ServicesUnavailable, std::move(onConfirm));
      return true;
    case ApplicationError:
      ShowMessage(constants.GetMessageForApplicationErrorCodeNotNull(
                      static_cast<battle::ApplicationErrorCode>(error->ApplicationErrorCode)),
                  std::move(onConfirm));
      return true;
    case NetworkError:
      break;
  }
  return false;
}

void ClientLobbyState::ShowMessage(const battle::MessageBoxConfiguration& message, std::function<void()> onConfirm) {
  Ui().ShowMessageBox(message, std::move(onConfirm));
}

void ClientLobbyState::ShowProblem(const CommonNetworkProblemEventArgs& problem, std::function<void()> exit,
                                   std::function<void()> ignoreUpdate) {
  battle::ShowNetworkProblem(problem, Ui(), std::move(exit), std::move(ignoreUpdate));
}

// --- Logged in

void ClientLobbyState::EnterNormal() {
  kLog.Info("Lobby: account {AccountId} is logged in", _owner.AccountId());
  _owner.CurrentScope().Get<battle::AnalyticManager>().FinishTransition(NameOfScene(battle::SceneType::Lobby));
  _lobby->SetLoggedIn(true);
  _lobby->SetSearchingForMatch(false);
  // Normal is entered again after each search for a match. This call clears the old subscriptions,
  // so the buttons are subscribed just once.
  SubscribeToProblems();
  SubscribeToButtons();
  // The empty callback only starts the loading ahead of time, so a later click on a battle button
  // can find the account ready.
  CheckBeforeBattleInitialization([] {});
}

// Runs the callback at once if the account is loaded, or after loading it. While a loading runs, a
// further callback is dropped and not queued: a click on the match button during the loading that
// EnterNormal started has no effect, and the player has to click again once it is done.
void ClientLobbyState::CheckBeforeBattleInitialization(std::function<void()> callback) {
  switch (_accountState) {
    case AccountState::NotInitialized:
      _accountInitialization = InitializeAccount(std::move(callback));
      break;
    case AccountState::InitializationInProgress:
      kLog.Warn("Already waits for account initialization before battle");
      break;
    case AccountState::InitializationComplete:
      callback();
      break;
  }
}

Task<> ClientLobbyState::InitializeAccount(std::function<void()> callback) {
  kLog.Info("Request account information before battle");
  _accountState = AccountState::InitializationInProgress;
  _lobby->SetRetrievingInformation(true);
  _lobby->ForgetAccount();
  auto& accountManager = _owner.CurrentScope().Get<net::AccountManager>();
  // The equipment goes into the items manager of the lobby's scope, which the character shown here
  // uses. Leave undoes this link.
  accountManager.InitializeFrom(_owner.Account(), &_scope->Get<items::SessionItemsManager>());
  const net::AccountManager::InitializeResult result = co_await accountManager.InitializeAccountWithEquipment();
  _lobby->SetRetrievingInformation(false);
  // Set back before the result is examined, so each way out below except success lets the next
  // attempt load the account again.
  _accountState = AccountState::NotInitialized;
  if (result.Success && accountManager.PartialWipeRequested()) {
    const Task<> confirmation =
        battle::ClientMetaQuestManager::ConfirmPartialWipe(Ui(), *accountManager.PartialWipeRequested());
    co_await confirmation;
    // The wipe changes the account, so the login is made anew and the account is requested again.
    co_return SwitchToLogin(true);
  }
  if (!result.Success) {
    // For an error with its own message, the login is given up as well. For a NetworkError or a
    // failure without details it is kept, so the player only has to load the account again.
    if (!HandleErrors(result.Error, [this] { SwitchToLogin(true); }))
      ShowMessage(LocalizationConstantsAsset::Instance()->CheckNetworkAndTryAgainLater,
                  [this] { SwitchToLogin(false); });
    co_return;
  }
  _lobby->SetAccount(_owner.Account());
  // Set before the callback, which may ask for the account's state again. The callback may also
  // replace this whole state, so nothing follows it.
  _accountState = AccountState::InitializationComplete;
  callback();
}

Task<> ClientLobbyState::FindMatch() {
  _lobby->SetSearchingForMatch(true);
  const net::MatchmakerManager::MatchInfo match =
      co_await _owner.CurrentScope().Get<net::MatchmakerManager>().FindMatch();
  // The player may have left the search during the wait, and then its result no longer matters.
  // Switching now would take him out of the state that he is in.
  if (!_stateMachine.CurrentStateIs(State::Matchmaking)) co_return;
  if (match.Status == meta::MatchmakingTicketStatus::Matched) co_return _stateMachine.SwitchTo(State::FoundMatch);
  // The message has no action, because the switch below happens anyway. Other results without a
  // match, such as a cancelled search, return without a message.
  if (match.Status == meta::MatchmakingTicketStatus::Error)
    ShowMessage(LocalizationConstantsAsset::Instance()->NoAvailableServersToConnect, {});
  _stateMachine.SwitchToOnNextUpdate(State::Normal);  // not now: the lobby's button would get the same click again
}

void ClientLobbyState::EnterFoundMatch() {
  // Reached from the search and from Reconnect. GoToBattle needs the server's details, so without
  // them the player returns to the lobby.
  if (_owner.CurrentScope().Get<net::MatchmakerManager>().GetMatchInfo().ServerDetails) return GoToBattle();
  kLog.Error("Wrong \"FoundMatch\" state");
  _stateMachine.SwitchTo(State::Normal);
}

}  // namespace app
