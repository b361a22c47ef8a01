/*
 * Runs the player's home as a game state over two worlds: the client's own and that of a server in
 * the same process, joined by a local connection. Run loads the scene, screens and account data,
 * builds the services and then lets the connection into the game. The rest waits for the
 * character: its spawn leads to OnPlayerSpawned, which opens matchmaking and asks about the last
 * raid. From then on Update drives both worlds, input and pause. The state is left for a raid, a
 * new login or a fresh copy of itself, and Leave must cope with a Run that stopped halfway.
 */
#include "app/client/ClientShelterState.h"

#include "ai/navigation/NavigationServices.h"
#include "app/client/LoginManager.h"
#include "app/client/ShelterServices.h"
#include "app/client/ShelterWorld.h"
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/NetworkProblemMessages.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/raid/ClientShelterStateSystem.h"
#include "battle/raid/hud/ShelterHudDataProvider.h"
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"
#include "battle/rules/character/CharacterContinuousOperationSystem.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/home/ShelterModulesVisual.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/ClientSessionNotificationManager.h"
#include "battle/rules/session/HandshakeSystems.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/effects/IVisualFxManager.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/scene/WorldPart.h"
#include "battle/stage/sound/SoundSystem.h"
#include "cheats/CheatingManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "core/prefs/GameConfiguration.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Error.h"
#include "engine/entity/CommandPoint.h"
#include "engine/entity/World.h"
#include "engine/replication/ClientClock.h"
#include "engine/scene/Scenes.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/ui/Canvas.h"
#include "meta/account/Account.h"
#include "meta/api/ServiceSenders.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/session/SessionEvents.h"
#include "net/NetworkConfigVars.h"
#include "net/account/AccountManager.h"
#include "net/matchmaking/MatchmakerManager.h"
#include "net/world/InjectionExtensions.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/settings/GamePreferencesController.h"
#include "ui/settings/PerformancePanelController.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterUiController.h"
#include "ui/voices/PopupNotificationController.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientShelterState");

// Set by RegisterConfigVars and read without a null check, so the registration must come before
// the first shelter state runs. While it is false, an AI moves the character and the player uses
// only the screens.
core::ConfigVar* _allowCharacterControl;

}  // namespace

void ClientShelterState::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_allowCharacterControl,
                         {"shelter.manual_control_character", "false", "Can be character manual controller or not"});
}

ClientShelterState::ClientShelterState(ClientGameLoop& owner, Message message, bool awaitsResults)
    : ClientState(owner), _message(std::move(message)), _awaitsResults(awaitsResults) {}
ClientShelterState::~ClientShelterState() = default;

// --- Entering

engine::Task<> ClientShelterState::Run() {
  // Holds for as long as the player is in the shelter: Leave turns it off again.
  _owner.CurrentScope().Get<battle::GraphicsQuality>().SetInternalAllocationSpamFixEnabled(true);
  _shelterWorld = std::make_unique<ShelterWorld>(_owner);
  _connection.emplace(_owner.World());
  // Only starts to connect. Run waits for the result near its end, after _shelterWorld->Begin(),
  // so the loading in between isn't held up.
  _connection->Connect({"127.0.0.1", net::NetworkConfigVars::SessionServerPort()});
  auto& metaServices = _owner.CurrentScope().Get<meta::IMetaServiceSender>();
  // Sent now and awaited after the loading, so that the request and the loading share the same
  // time.
  const auto lastSession = metaServices.Send(meta::GetSessionForReconnectHttpRequest());
  // The meta services collect the shelter's data while the scene is loaded.
  const auto asked = metaServices.Send(meta::GetAllDataForShelterApi::Request());
  co_await GoToScene(NameOfScene(battle::SceneType::Shelter));
  for (engine::World* world : {&_owner.World(), &_shelterWorld->World()})  // worlds newer than the scene lack its parts
    battle::WorldPart::AddAllTo(*world);
  // The current listener is asked for only after GoToScene, when the shelter's scene is there to
  // supply it.
  battle::SoundSystem::Instance().SetAudioListener(engine::AudioListener::Current());
  SetEffectsMuted(false);
  co_await LoadCharacterCamera();
  // Must precede LoadScreens, which hangs the shelter's view on the base canvas of Ui().
  co_await LoadUi();
  co_await LoadScreens();
  // Takes the controllers of _screens, which LoadScreens has just set.
  _services = std::make_unique<ShelterServices>(_owner, Ui(), &_screens->SharedControllers());
  ApplySettings(&_services->Scope());
  const meta::GetSessionForReconnectHttpResponse session = co_await lastSession;
  // An answer with an error counts as a running raid, as it can't rule one out. CheckLastSession
  // then waits for results where it would otherwise stop.
  _wasRaidRunning = session.ErrorInfo || session.SessionServerInformation;
  // Must be read before the co_await. If all steps up to here took 8 s and the answer takes 10 s,
  // isLate is true and the log reports about 2000 ms. An answer after 5 s is used at once and
  // nothing is logged.
  const bool isLate = !asked.IsFinished();
  const engine::Stopwatch wait;
  const meta::GetAllDataForShelterApi::Response data = co_await asked;
  if (isLate) kLog.Info("Additional wait for shelter initializer result (ms={ms})", wait.WholeMilliseconds());
  if (data.ErrorInfo || !data.Result)
    kLog.Error("Can't get information for shelter initialization (ErrorInfo=({ErrorInfo}))",
               data.ErrorInfo ? data.ErrorInfo->ToString() : "the answer has no Result");
  if (data.Result && data.Result->AccountDto.PartialWipeRequested) {  // requested by a quest that ended in a raid
    // The loading screen would hide the question, so the scene is shown earlier than usual, before
    // the character has spawned.
    ShowScene();
    const engine::Task<> confirmation =
        battle::ClientMetaQuestManager::ConfirmPartialWipe(Ui(), *data.Result->AccountDto.PartialWipeRequested);
    co_await confirmation;
  }
  // Initialize is reached only with a Result, as the conditions before it stop the evaluation. On
  // failure the player goes back to the login, and this state never gets its subscriptions, its
  // system or the scope of the client's world. Update and Leave therefore test such members before
  // they use them.
  if (data.ErrorInfo || !data.Result || !_services->Initialize(*data.Result))
    co_return _owner.CurrentScope().Get<LoginManager>().Relogin();
  SubscribeToEvents();
  InitializeScreens();
  _services->Scope().Get<ui::PopupNotificationController>().InitializeFrom(data.Result->Notifications.Notifications);
  AddSystem();
  BuildClientWorldScope();
  ShowModules();
  ui::DebugOverlay::AllowChangeVisibilityFromGamePreference(false);  // in the shelter, the overlay is for testers only
  ApplyGameplaySettings();
  _shelterWorld->Begin();
  while (!_connection->IsConnected()) co_await engine::NextFrame();
  // Comes after all the setup, because the spawn that follows runs OnPlayerSpawned, which uses the
  // screens, the services and the system without checks.
  _owner.World().Add(_connection->GetConnection(), engine::InGame());
  _system->GoInBattle();
}

// Loads the view first and the map second, each awaited in turn. The callbacks store the
// components in _screens and _globalMap, which later steps of Run use without a null check.
engine::Task<> ClientShelterState::LoadScreens() {
  const engine::Task<> loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/ShelterView",
      [this](engine::SceneObject& view) { _screens = view.Find<ui::ShelterUiController>(); },
      &Ui().BaseCanvas().Object());
  co_await loading;
  const engine::Task<> loadingMap = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "GlobalMap/GlobalMap",
      [this](engine::SceneObject& map) { _globalMap = map.Find<ui::GlobalMapFakeManager>(); });
  co_await loadingMap;
}

void ClientShelterState::InitializeScreens() {
  engine::Scope& services = _services->Scope();
  // The view and the map get their services before the Initialize calls below, so that these find
  // them in place.
  ui::InjectScreen(services, _screens->Object());
  services.Inject(*_globalMap);
  auto& cameras = services.Get<battle::ICameraManager>();
  cameras.SetCharacterCamera(_characterCameraSetup.Get());
  Ui().SetCameraManager(&cameras);
  _screens->SetGlobalMapManager(*_globalMap);
  _screens->Initialize(_owner.Account(), services.Get<meta::ItemsOperationContextDataProvider>());
  services.Get<ui::GamePreferencesController>().InitializeCheats(services.Get<cheats::CheatingManager>());
  // Hint and movement follow the same variable: without manual control there is nothing to hint
  // at, and the screens must not offer movement.
  if (!_allowCharacterControl->BoolValue()) _screens->HideMovementHint(0);
  _screens->SetMovementAllowed(_allowCharacterControl->BoolValue());
  _globalMap->Initialize();
}

void ClientShelterState::ShowModules() {
  _modulesVisual = engine::FindInScenes<battle::ShelterModulesVisual>(engine::Search::All);
  // A scene without this object ends Run with an error here, before the connection is let into the
  // game.
  if (!_modulesVisual) throw engine::Error("Can't find ShelterModulesVisual");
  _modulesVisual->InjectFrom(_services->Scope());
  _modulesVisual->InitializeFrom(_owner.World().Commands(engine::Point::EndSimulation));
}

// Creates the client's session system and wires the world's systems to this state.
// BuildClientWorldScope relies on the _channel and _system made here, so it has to be called
// afterwards.
void ClientShelterState::AddSystem() {
  engine::World& world = _owner.World();
  auto& repositories = _owner.CurrentScope().Get<core::ILoadableRepositoryManager>();
  _channel.emplace(world);
  ShelterWorld::ApplyShelterSettings(world, repositories);
  world.SetSingle(engine::ClientTickRate{.commandSlack = 0, .maxPredictAhead = 0.1f});  // the server is in this process
  // The world owns the system and _system only points to it. That is why Leave destroys it through
  // the world instead of resetting a pointer.
  _system = &world.Add(std::make_unique<battle::ClientShelterStateSystem>(
      battle::ClientShelterStateSystem::Services{.PlayerAccount = _owner.Account(),
                                                 .OperationProcessor = _channel->Processor(),
                                                 .EventManager = _owner.EventManager(),
                                                 .LoadableRepositoryManager = repositories},
      [this](int32_t playerId) {
        // The variable is read when the callback runs, not when the system is created. Without
        // manual control, the server's world gets an AI for this player's character.
        if (!_allowCharacterControl->BoolValue()) _shelterWorld->AttachAi(playerId);
      }));
  world.Initialization().Append(*_system);
  world.Find<battle::CharacterContinuousOperationSystem>()->EnableShelterMode();
  world.Find<battle::SampleUserInputSystem>()->EnableShelterMode();
  auto* spawns = world.Find<battle::HandlePlayerSpawnSystem>();
  // Hands the server's answer from one system to another. The lambda keeps a bare pointer to the
  // spawn system, which works because both belong to the same world.
  world.Find<battle::ReadyForBattleResponseClientSystem>()->SetOnReadyForBattleAction(
      [spawns](const net::ReadyForBattleResponse& response) { spawns->HandleReadyForBattleResponse(response); });
  // This listener starts the second half of entering: OnPlayerSpawned does what has to wait for
  // the character.
  spawns->SetListeners([this](int32_t playerId) { OnPlayerSpawned(playerId); }, {});
  _characterInput.emplace(_owner.CurrentScope().Get<battle::InputManager>(), world, false);
}

// Builds the scope of the client's world. The screens have a scope of their own, as the account's items are other
// objects than those of this session.
void ClientShelterState::BuildClientWorldScope() {
  engine::Scope& screens = _services->Scope();
  // A child of the current scope: what isn't registered here is looked up there, while the
  // instances below belong to this visit to the shelter only.
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(_owner.World());
  b.Instance(_system->BattleSession());
  b.Instance(_system->BattleSession().SceneObjectManager());
  b.Instance(_channel->Processor());
  b.Single<battle::ShelterSessionConfiguration>().As<battle::IBattleSessionConfiguration>();
  b.Single<battle::NullScriptableCullingManager>().As<battle::IScriptableCullingManager>();
  b.Single<battle::ClientSessionNotificationManager, core::OperationProcessor, core::EventManager>()
      .As<meta::IClientNotificationManager>();
  ai::AddNavigation(b);
  // These three are shared with the screens' scope, so that both use the same cameras, effects and
  // pool. They belong to _services, which must therefore outlive this scope; Leave resets the two
  // in that order.
  b.Instance(screens.Get<battle::ICameraManager>());
  b.Instance(screens.Get<battle::IVisualFxManager>());
  b.Instance(screens.Get<battle::ObjectsPool>());
  b.Single<ui::ShelterPerformancePanelController, engine::World, battle::PhotoStudioManager>().EntryPoint();
  _clientWorldScope = b.Build();
  _clientWorldScope->Get<meta::IClientNotificationManager>();  // created now, to hear of notifications from the start
  net::InjectInWorld(*_clientWorldScope, _owner.World());
}

void ClientShelterState::OnPlayerSpawned(int32_t playerId) {
  // Other methods take a set _hudDataProvider as the sign that the character exists and the scene
  // is about to be shown. Until then, input goes to the screens and network problems are not shown
  // as messages.
  _hudDataProvider = std::make_unique<battle::ShelterHudDataProvider>(
      _owner.World(), _system->BattleSession().GetPlayerEntity(playerId));
  _screens->SetHudDataProvider(_hudDataProvider.get());
  AddCompany();
  // The buttons for a raid are heard only from now on, so no search can start while the shelter is
  // still loading.
  SubscribeToScreens();
  ShowScene();
  _screens->PlayStartupAnimation();
  _screens->ShowMoveItemsToInventoryAfterSession(false);
  auto& analyticManager = _owner.CurrentScope().Get<battle::AnalyticManager>();
  analyticManager.PlayerAppearOnScreen(NameOfScene(battle::SceneType::Shelter), _loadingTimer.Seconds());
  kLog.Info("Player appear on screen in {Time} ms", _loadingTimer.WholeMilliseconds());
  analyticManager.FinishTransition(NameOfScene(battle::SceneType::Shelter));
  _owner.EventManager().Publish(meta::ReadyForBattleEventArgs(playerId, true));
  kLog.Info("Shelter: account {AccountId} is at home", _owner.AccountId());
  if (_message) {
    // The check waits until the player has confirmed the message, as it may put a question of its
    // own on the screen.
    Ui().ShowMessageBox(*_message, [this] { CheckLastSession(); });
  } else {
    CheckLastSession();
  }
}

// Creates the helpers that need both worlds with their characters and places.
void ClientShelterState::AddCompany() {
  core::EventManager& events = _owner.EventManager();
  // Both worlds are given to the one pause, so that client and server stop and go on together.
  _pause.emplace(std::vector<engine::WorldRef>{_owner.World(), _shelterWorld->World()});
  _moduleCameras.emplace(events, _system->BattleSession());
  _merchants.emplace(_services->Scope().Get<meta::LobbyShopManager>(), events, _shelterWorld->EventManager(),
                     _system->BattleSession().GameplayConstantsData().ShelterSettings);
  _merchants->UpdateMerchant();
  // In the demo _clothes stays empty, which is why Update tests it before each tick.
  if (core::GameConfiguration::IsDemo()) return;
  _clothes.emplace(events);
  _clothes->InitializeFrom(_owner.Account(), _system->BattleSession(), _shelterWorld->BattleSession());
}

// Decides between three outcomes: offer a return to the raid, wait for its results, or do nothing.
// If results or a cancellation are already known to be pending, it goes straight to waiting.
// Otherwise it asks again, because the answer from the start of Run may be outdated by now.
engine::Task<> ClientShelterState::CheckLastSession() {
  auto& accountManager = _owner.CurrentScope().Get<net::AccountManager>();
  if (!_awaitsResults && !accountManager.AwaitsCancelledSession()) {
    const meta::GetSessionForReconnectHttpResponse session = co_await accountManager.CheckLastSession();
    if (session.SessionServerInformation)
      co_return OfferReturn(
          *session.SessionServerInformation, [this] { GoToBattle(); }, [this] { CancelLastSession(); });
    // No raid is reported now. If one was at the start of Run, it ended during the loading and the
    // data shown may predate its results, so the wait below follows. If none was, the data is
    // current.
    if (!_wasRaidRunning) co_return;
  }
  AwaitResults();
}

// The meta services call the raid running, or its cancellation requested, until they have saved its results.
engine::Task<> ClientShelterState::AwaitResults() {
  constexpr double kPause = 5;  // seconds
  auto& accountManager = _owner.CurrentScope().Get<net::AccountManager>();
  // Asks after each pause, never at once. If the results are saved 7 s after the start, the check
  // at 5 s still finds the raid running and the one at 10 s ends the loop.
  for (bool isRunning = true; isRunning;) {
    co_await engine::Seconds(kPause);
    if (accountManager.AwaitsCancelledSession()) {
      // A cancellation that is still pending is requested again in each round, until the account
      // manager no longer waits for it.
      co_await accountManager.CancelLastSession();
      isRunning = accountManager.AwaitsCancelledSession();
    } else {
      const meta::GetSessionForReconnectHttpResponse session = co_await accountManager.CheckLastSession();
      // An error keeps the loop going, since it doesn't prove that the results are saved. A lost
      // connection thus only delays the reload.
      isRunning = session.ErrorInfo || session.SessionServerInformation;
    }
  }
  while (!_matchmaking.IsFinished()) co_await engine::NextFrame();  // loading home anew would drop the search
  kLog.Info("The results of the last raid are saved: the player's home is loaded again");
  // The message isn't passed on, so the player doesn't see it a second time.
  _owner.SetState(std::make_unique<ClientShelterState>(_owner));
}

engine::Task<> ClientShelterState::CancelLastSession() {
  // Needs no counterpart: the screens go away with this state when the new one is set below.
  _screens->ModulesUiController().SetRetrievingInformation(true);
  co_await _owner.CurrentScope().Get<net::AccountManager>().CancelLastSession();
  _owner.SetState(std::make_unique<ClientShelterState>(_owner));  // loads again what the end of the raid has changed
}

// --- In the shelter

void ClientShelterState::Update() {
  // Update also runs while Run is still waiting for its loading steps, so each member is tested
  // before use. The server's world goes first, then the channel and the services.
  if (_shelterWorld) _shelterWorld->Update();
  if (_channel) _channel->Update();
  if (_services) _services->Update();
  if (_characterInput) HandleUserInput();
  // _screens needs no test of its own: ShowModules sets _modulesVisual only after the screens are
  // loaded. The same holds for IsCovered, as _pause is created after the spawn.
  if (_modulesVisual && _hudDataProvider)
    _modulesVisual->UpdateHighlightedBlock(_screens->ShelterHudController().CurrentPanelModuleId());
  if (_clothes) _clothes->Tick();
  if (_pause) _pause->Update(IsCovered());
  const auto& matchmaker = _owner.CurrentScope().Get<net::MatchmakerManager>();
  // Looks for the moment in a running search when the player can no longer cancel. A cancellation
  // already under way is left out, as CancelMatch reports its outcome itself.
  if (_matchmaking.IsFinished() || _hasToldThatItIsTooLate || matchmaker.CanBeCancelled() ||
      matchmaker.CancellationInProgress())
    return;
  // Keeps the event to one per search, though the condition stays true for many frames. FindMatch
  // clears the flag for the next search.
  _hasToldThatItIsTooLate = true;
  _owner.EventManager().Publish(battle::MatchmakingCancellationFailedEventArgs());
}

void ClientShelterState::HandleUserInput() {
  // The order matters: with input disabled, the screens aren't even asked. If they are asked and
  // return true, they have used the input and the character gets none. With the variable at its
  // default of false, each frame ends here.
  if (!_isInputEnabled || _screens->HandleUserInput() || !_hudDataProvider || !_allowCharacterControl->BoolValue())
    return _characterInput->GiveToScreens();
  _characterInput->GiveToCharacter();
}

bool ClientShelterState::IsCovered() const {
  const ui::ModulesUiController& modules = _screens->ModulesUiController();
  // An open tab bar covers the view only if its background is opaque: with a transparent one the
  // worlds stay visible and the result depends on the map alone.
  return (modules.IsTabBarVisible() && !modules.IsTabBarBackgroundTransparent()) || _globalMap->IsVisible();
}

void ClientShelterState::SubscribeToEvents() {
  core::EventManager& events = _owner.EventManager();
  // The key `this` ties each subscription to this state. Leave removes them all by that key, as
  // their lambdas would otherwise call a state that is gone.
  events.Subscribe<core::CommonNetworkProblemEventArgs>([this](const auto& eventArgs) { OnNetworkProblem(eventArgs); },
                                                        this);
  events.Subscribe<meta::ContentUpdateRequiredNotification::Event>(
      [this](const auto&) {
        Ui().ShowMessageBox(battle::LocalizationConstantsAsset::Instance()->ContentUpdateAutoDownload,
                            [this] { ReturnToLogoScreen(); });
      },
      this);
  events.Subscribe<meta::SetInputEnabledEventArgs>(
      [this](const auto& eventArgs) { _isInputEnabled = eventArgs.Enabled; }, this);
}

void ClientShelterState::OnNetworkProblem(const core::CommonNetworkProblemEventArgs& eventArgs) {
  using enum core::CommonNetworkProblemEventArgs::Types;
  // Stays empty for problems the player can sit out in the shelter. Only the three types below
  // lead to a new login.
  std::function<void()> exit;
  if (eventArgs.Type == NeedRelogin || eventArgs.Type == ServicesUnavailable || eventArgs.Type == Maintenance)
    exit = [this] {
      // exchange returns the old value: the first call gets false and logs in anew, and later ones
      // get true and do nothing. Several problems in a row, each with its own message, thus cause
      // one login.
      if (!std::exchange(_returnToLobbyRequested, true)) _owner.CurrentScope().Get<LoginManager>().Relogin();
    };
  // Before the spawn, a problem with an exit takes it at once, without asking, and the others are
  // dropped.
  if (!_hudDataProvider) {  // the loading screen would hide the message
    if (exit) exit();
    return;
  }
  battle::ShowNetworkProblem(eventArgs, Ui(), std::move(exit));
}

// --- Matchmaking

void ClientShelterState::SubscribeToScreens() {
  core::EventManager& events = _owner.EventManager();
  events.Subscribe<battle::ToBattleButtonClickedEventArgs>(
      [this](const auto& eventArgs) {
        // A second click during a search is ignored: assigning a new task would replace the one
        // that is still waiting for a match.
        if (_matchmaking.IsFinished()) _matchmaking = FindMatch(eventArgs.MapName);
      },
      this);
  events.Subscribe<battle::CancelToBattleButtonClickedEventArgs>(
      [this](const auto&) {
        const bool isCancelling = _owner.CurrentScope().Get<net::MatchmakerManager>().CancellationInProgress();
        // Cancels only a search that is running and not already being cancelled, so repeated
        // clicks send one request.
        if (!_matchmaking.IsFinished() && !isCancelling) CancelMatch();
      },
      this);
}

engine::Task<> ClientShelterState::FindMatch(std::string mapName) {
  _hasToldThatItIsTooLate = false;
  auto& matchmaker = _owner.CurrentScope().Get<net::MatchmakerManager>();
  // FindMatch takes no argument and reads the map from here, so it has to be set before the call.
  matchmaker.TargetMap = std::move(mapName);
  net::MatchmakerManager::MatchInfo match;
  {
    // Hides the sign of the search also when the player cancels, which ends this task at its co_await.
    const engine::ScopeGuard end([screens = _screens] {
      // The guard keeps its own copy of the reference and tests it, as Leave can destroy the view
      // while _matchmaking still holds this task.
      if (screens) screens->SetSearchingRaid(false);
    });
    _screens->SetSearchingRaid(true);
    match = co_await matchmaker.FindMatch();
  }
  // The guard's block has ended, so the sign of the search is already hidden when handlers of the
  // events below run.
  if (match.Status != meta::MatchmakingTicketStatus::Matched) {
    // The argument is false only for ErrorAlreadyProcessed, which lets handlers tell that case
    // from the other failures.
    _owner.EventManager().Publish(
        battle::MatchmakingFailedEventArgs(match.Status != meta::MatchmakingTicketStatus::ErrorAlreadyProcessed));
    co_return;
  }
  _owner.EventManager().Publish(battle::MatchmakingSuccessfulEventArgs());
  if (match.ServerDetails) GoToBattle();
}

// Reports the outcome of the request itself. FindMatch can't do it, because a successful
// cancellation ends that task before it reaches its own events.
engine::Task<> ClientShelterState::CancelMatch() {
  const net::MatchmakerManager::CancelStatus status =
      co_await _owner.CurrentScope().Get<net::MatchmakerManager>().CancelMatch();
  if (status == meta::CancelMatchmakingTicketStatus::Canceled) {
    _owner.EventManager().Publish(battle::MatchmakingCanceledEventArgs());
  } else {
    _owner.EventManager().Publish(battle::MatchmakingCancellationFailedEventArgs());
  }
}

// --- Leaving

void ClientShelterState::Leave() {
  // The connection is closed first, while both worlds still exist.
  if (_connection) _connection->Disconnect();
  if (_modulesVisual) _modulesVisual->Shutdown();
  if (_globalMap) _globalMap->Shutdown();
  battle::AssetLoadUtils::ReleaseInstance(_globalMap);
  if (_screens) {
    // The popup controller comes from the scope of _services, so it is shut down here, well before
    // that scope is reset.
    if (_services) _services->Scope().Get<ui::PopupNotificationController>().Shutdown();
    _screens->Shutdown();
    // Taken before the release, because the view is still needed afterwards to destroy it.
    engine::SceneObject& view = _screens->Object();
    battle::AssetLoadUtils::ReleaseInstance(_screens);
    engine::DestroyNow(&view);  // at once: when the program ends, the view's services go before the end of the frame
  }
  StopSounds();
  ClientState::Leave();
  _owner.CurrentScope().Get<battle::GraphicsQuality>().SetInternalAllocationSpamFixEnabled(false);
  _owner.EventManager().UnsubscribeByKey(this);
  // The merchants and the clothes were given the event manager and the session of _shelterWorld,
  // so they go before it.
  _merchants.reset();
  _clothes.reset();
  _moduleCameras.reset();
  _shelterWorld.reset();
  _characterInput.reset();
  _hudDataProvider.reset();
  // This scope holds objects of the system, the channel and the services, so it is destroyed
  // before all three.
  _clientWorldScope.reset();
  // The system was given the channel's processor and therefore goes before the channel. It is
  // missing if Run stopped before AddSystem, for instance after a failed initialization.
  if (_system) _owner.World().Destroy(*std::exchange(_system, nullptr));
  _channel.reset();
  _services.reset();
}

}  // namespace app
