/*
 * Runs a raid on the client, from loading until the player goes home to the shelter or, after the
 * tutorial, to the lobby. Run loads the assets, adds the systems and builds a scope for the raid;
 * from then on Update drives an inner state machine through battle, lost connection, results and
 * exit. News from the server comes in through the listeners of _system, and wishes of the player
 * through events of the HUD. Thin clients go the same way without screens and controls, so the
 * HUD, the controls and the statistics are null for them. Leave takes everything apart, users
 * before the things they use.
 */
#include "app/client/ClientBattleState.h"

#include <cmath>

#include "ai/navigation/NavigationServices.h"
#include "app/GameEntry.h"
#include "app/GameTutorialManager.h"
#include "app/client/ClientLobbyState.h"
#include "app/client/ClientShelterState.h"
#include "app/client/ScreenServices.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/PerformanceManager.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/raid/ClientBattleStateSystem.h"
#include "battle/raid/hud/CharacterHudDataProvider.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/attributes/CharacterAttributesFromEquipmentManager.h"
#include "battle/rules/character/MovementDebugDrawSystem.h"
#include "battle/rules/character/SwappedItemsListeners.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/environment/EnvironmentalConditionsManager.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/projectiles/ProjectileDebugDrawSystem.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/rules/ragdoll/CharacterRagdollLateUpdate.h"
#include "battle/rules/services/CollectPerformanceStatisticSystem.h"
#include "battle/rules/services/PlayerPositionProviderSetup.h"
#include "battle/rules/services/SharedResourcesLoader.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/ClientSessionNotificationManager.h"
#include "battle/rules/session/HandshakeSystems.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/culling/AreaVisibilityManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/effects/IVisualFxManager.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/NetworkProblems.h"
#include "core/prefs/AccountPreferences.h"
#include "engine/entity/SystemGroup.h"
#include "engine/process/FrameClock.h"
#include "engine/replication/Connection.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "meta/account/Account.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/session/SessionEvents.h"
#include "net/NetworkConfigVars.h"
#include "net/NetworkConfigurator.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/session/HandshakeMessages.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PhysicsConfigurator.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/guidance/HighlightAttentionMarkerManager.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"
#include "ui/guidance/TutorialInteractiveObjectLookingSystem.h"
#include "ui/guidance/WaypointDirectionHintsController.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/hud/InGameUiController.h"
#include "ui/navigation/NavigationSystemSceneConfigurationLoader.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/settings/PerformancePanelController.h"
#include "ui/tutorial/ClientBattleStateTutorialManager.h"
#include "ui/voices/NpcMessageController.h"

namespace app {

using Conditions = battle::EnvironmentalConditionsManager;

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientBattleState");

constexpr float kMaxJoinTime = 60;  // seconds; far more than a server needs to give the player a character

// These are null until RegisterConfigVars has run. The code reads them at the moment of use and
// keeps no copies, so a value that changes during a raid counts from the next check.
core::ConfigVar* _sendConfigVars;
core::ConfigVar* _checkConnectionAfter;
core::ConfigVar* _tryRestoreConnectionFor;
core::ConfigVar* _disconnectOnStatisticsScreen;

// Reasons without a text of their own, Unknown among them, get the general refusal. Only
// IsFinished gets past the checks. Its message is copied before the argument is set, so that the
// shared constants stay as they are.
battle::MessageBoxConfiguration DescribeRefusal(const battle::GoInBattleResponse& response) {
  const auto& constants = *battle::LocalizationConstantsAsset::Instance();
  if (response.Refusal == battle::RaidRefusal::IsTakenOver) return constants.RaidTakenOver;
  if (response.Refusal == battle::RaidRefusal::HostHasLeft) return constants.RaidHostHasLeft;
  if (response.Refusal != battle::RaidRefusal::IsFinished) return constants.RaidEntryRefused;
  battle::MessageBoxConfiguration message = constants.RaidGoesOn;
  // Shows whole minutes, rounded up: 90 seconds give 2, and the last 10 seconds still give 1
  // rather than 0.
  message.Message.SetArguments({static_cast<int32_t>(std::ceil(response.TimeLeft / 60))});
  return message;
}

}  // namespace

// A new state needs a name here as well as its callbacks in the constructor.
void Describe(engine::TypeBuilder<ClientBattleState::State>& t) {
  using State = ClientBattleState::State;
  t.Value("Initialize", State::Initialize)
      .Value("Battle", State::Battle)
      .Value("ConnectionLost", State::ConnectionLost);
  t.Value("Results", State::Results).Value("Exit", State::Exit);
}

void ClientBattleState::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_sendConfigVars, {"game.send_cvars_to_session_server", "false",
                                           "Send cvar values from client to session server"});
  // With the defaults, a connection that is reported as lost gets noticed within about 3 seconds
  // of battle, and the player then waits up to 10 seconds more before the raid ends for him.
  vars.RegisterConfigVar(_checkConnectionAfter,
                         {"game.check_connection_after", "3.0", "Time between network connection checks"});
  vars.RegisterConfigVar(_tryRestoreConnectionFor,
                         {"game.try_restore_connection_for", "10.0",
                          "Duration of phase when network connection try to restore before exit to lobby"});
  // Takes effect in KeepResults, and only for results that already have their data.
  vars.RegisterConfigVar(
      _disconnectOnStatisticsScreen,
      {"game.enable_disconnect_on_statistics_screen", "false",
       "Enable connection handling behaviour that call disconnect after receiving end game results"});
}

// Only stores callbacks and values; the work begins with Run. The session number is the account's
// counter plus one, so a counter of 4 gives 5. It is taken once, so that all analytics events of
// the raid carry the same number even if the account changes meanwhile.
ClientBattleState::ClientBattleState(ClientGameLoop& owner, const net::BattleServerConnection& connection,
                                     std::string sessionId)
    : ClientState(owner),
      _serializer(owner.CurrentScope().Get<core::TypeResolver>()),
      _sessionId(std::move(sessionId)),
      _sessionNumber(owner.Account().GetCounters().GetValue(items::CounterType::SessionNumber) + 1),
      _connection(connection) {
  // Without callbacks, an Update that comes while Run is still loading does nothing.
  _stateMachine.Add(State::Initialize, {});
  _stateMachine.Add(
      State::Battle, [this] { EnterBattle(); }, [this] { UpdateBattle(); }, [this] { LeaveBattle(); });
  // Has no callback for leaving: on the way back to the battle, the sign of the loss has to stay
  // in the HUD.
  _stateMachine.Add(
      State::ConnectionLost, [this] { EnterConnectionLost(); }, [this] { UpdateConnectionLost(); });
  _stateMachine.Add(
      State::Results,
      [this] {
        // The raid can end before the player ever had a character. The loading screen would then
        // still cover the results.
        ShowRaid();
        SetEffectsMuted(true);
        ShowEndGame();
      },
      [this] { _channel->Update(); });
  // Going home is the update of this state and not its entry, so the switch to Exit is complete
  // before the owner gets its next state.
  _stateMachine.Add(State::Exit, {}, [this] { GoHome(); });
}
// Defined here, where the types that the smart pointers own are complete.
ClientBattleState::~ClientBattleState() = default;

// --- Setup

engine::Task<> ClientBattleState::Run() {
  // The steps below build on each other. AddSystem takes the processor of _channel, BuildScope
  // takes the session of _system and the loaded assets by reference, AddControls needs the
  // controller that LoadScreens finds, and EnterBattle needs the finished scope. Moving a step up
  // would make it dereference something that is still empty.
  _stateMachine.SwitchTo(State::Initialize);
  engine::World& world = _owner.World();
  world.SetSingle(net::GlobalGameTime());
  net::PhysicsConfigurator::KeepHistory(world);  // objects that the player uses are looked up where he saw them
  world.SetSingle(core::DataRepositoriesAccessPoint(_owner.CurrentScope().Get<core::ILoadableRepositoryManager>()));
  net::NetworkConfigurator::ApplyTickRates(world, IsTutorial());
  _channel.emplace(world);
  if (!_owner.ThinClient()) {
    auto& scenes = _owner.CurrentScope().Get<battle::SceneManager>();
    if (!scenes.IsLoadingTransitionVisible()) scenes.SetLoadingTransitionVisible(true, false, false);
    // Set for offline sessions only, but Leave switches it off in any case.
    if (_owner.CurrentScope().Get<GameEntry>().IsOfflineSession())
      _owner.CurrentScope().Get<battle::GraphicsQuality>().SetInternalAllocationSpamFixEnabled(true);
    engine::Stopwatch stopwatch;
    co_await LoadCharacterCamera();
    co_await LoadProjectiles();
    kLog.Info("[Loading] LoadBaseGameplayObjects. Time = {0} ms", stopwatch.WholeMilliseconds());
    // The second time in the log covers the screens and the map together.
    stopwatch.Restart();
    co_await LoadScreens();
    co_await LoadMap();
    kLog.Info("[Loading] LoadUiAssetsAsync. Time = {0} ms", stopwatch.WholeMilliseconds());
    auto& analyticManager = _owner.CurrentScope().Get<battle::AnalyticManager>();
    if (IsTutorial()) {
      analyticManager.TutorialStarted(SceneName());
    } else {
      analyticManager.SessionStarted(SceneName(), _sessionNumber, _sessionId);
    }
  }
  // Thin clients skip the loading above but need the systems and the scope too, because their
  // battle runs on the same session.
  AddSystem();
  BuildScope();
  if (!_owner.ThinClient()) {
    ApplySettings(_currentScope.get());
    SubscribeToEvents();
    AddControls();
  }
  // Has to follow the setup, since EnterBattle takes the performance manager from the new scope
  // and calls _system.
  _stateMachine.SwitchTo(State::Battle);
  SendConfigVars();
  kLog.Info("Battle: {World} has entered", world.Name());
  co_return;
}

engine::Task<> ClientBattleState::LoadProjectiles() {
  // The pool and the resources are members because BuildScope hands them on by reference: they
  // have to outlive the scope of the raid.
  _objectsPool = std::make_unique<battle::ObjectsPool>();
  _projectilesResources = co_await _owner.CurrentScope().Get<battle::SharedResourcesLoader>().GetProjectilesResources();
}

engine::Task<> ClientBattleState::LoadScreens() {
  co_await LoadUi();
  engine::SceneObject& canvas = Ui().BaseCanvas().Object();
  _owner.CurrentScope().Get<battle::PhotoStudioManager>().LinkBaseCanvas(Ui().BaseCanvas());
  // The callback finds the controller in the new view. It stays null in thin clients, which never
  // load the view, and much of the code below takes a null controller as the sign that there is no
  // HUD.
  const engine::Task<> loading = battle::AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/InGameView",
      [this](engine::SceneObject& view) { _inGameUiController = view.Find<ui::InGameUiController>(); }, &canvas);
  co_await loading;
  // Subscribes after the wait, because there is no controller before the view is loaded.
  _uiEvents = _inGameUiController->UiEvents.Subscribe([this](const auto& eventArgs) { OnUiEvent(eventArgs); });
}

// Loads the picture of the map. When this fails, the raid goes on without the picture.
engine::Task<> ClientBattleState::LoadMap() {
  engine::Scope& services = _owner.CurrentScope();
  // The loader is kept even when loading fails, since BuildScope dereferences it for every client
  // with screens.
  _mapLoader = std::make_unique<ui::NavigationSystemSceneConfigurationLoader>(
      services.Get<meta::IMapSettingsDataRepository>(), services.Get<battle::SceneManager>());
  try {
    co_await _mapLoader->LoadResourcesAsync();
  } catch (const std::exception& failure) {
    kLog.Error(failure, "Can't load the map");
  }
}

void ClientBattleState::AddControls() {
  auto& input = _owner.CurrentScope().Get<battle::InputManager>();
  _cheatProcessor.emplace(input.InputActions(), _channel->Processor(), *_inGameUiController,
                          &ui::DebugOverlay::ToggleDebugOverlay);
  // The cursor is locked from the start, so the player doesn't have to click into the game first.
  _characterInput.emplace(input, _owner.World(), true);
}

void ClientBattleState::AddSystem() {
  engine::Scope& services = _owner.CurrentScope();
  battle::ClientBattleStateSystem::Listeners listeners;
  // For a thin client, the listeners stay empty. Handlers such as OnBattleResults go straight to
  // the HUD, and would fail without one.
  if (!_owner.ThinClient())
    listeners = {.OnBattleFinished = [this](const auto& results) { OnBattleFinished(results); },
                 .OnBattleResults = [this](const auto& results) { OnBattleResults(results); },
                 .OnBattleResultsReceived =
                     [this](const auto& results) {
                       // The tutorial is no session for the analytics. Its end is reported by
                       // GoHome, and only if it went well.
                       if (IsTutorial()) return;
                       _collectPerformanceStatistic->OnBattleResultsReceived();
                       _owner.CurrentScope().Get<battle::AnalyticManager>().SessionFinished(SceneName(), results,
                                                                                            _sessionNumber, _sessionId);
                     },
                 .OnGoInBattleResponseFailed =
                     [this](const battle::GoInBattleResponse& response) {
                       // Only a refusal without a known reason is an error. The others are
                       // ordinary ways for a raid to end.
                       if (response.Refusal == battle::RaidRefusal::Unknown)
                         kLog.Error("Recieved unsuccessfull GoInBattleResponse");
                       else
                         kLog.Info("The raid has ended for the player (Refusal={Refusal})", response.Refusal);
                       // EnterBattle asks for entry again after a restored connection, so
                       // IsFinished can reach two kinds of players. One who already had a
                       // character in this raid learns that it ended while he was away. One who
                       // never appeared gets the text with the minutes left.
                       const bool hasEnded = _hasAppeared && response.Refusal == battle::RaidRefusal::IsFinished;
                       Exit(hasEnded ? battle::LocalizationConstantsAsset::Instance()->RaidEndedMeanwhile
                                     : DescribeRefusal(response));
                     },
                 .IsAccountKept = [this] { return IsAccountKept(); }};
  // The world owns this system and the one for statistics below. The members are plain pointers,
  // which Leave clears once it has had the world destroy the systems.
  _system = &_owner.World().Add(std::make_unique<battle::ClientBattleStateSystem>(
      battle::ClientBattleStateSystem::Services{
          .PlayerAccount = _owner.Account(),
          .OperationProcessor = _channel->Processor(),
          .EventManager = _owner.EventManager(),
          .AnalyticManager = services.Get<battle::AnalyticManager>(),
          .LoadableRepositoryManager = services.Get<core::ILoadableRepositoryManager>(),
          .Serializer = _serializer},
      std::move(listeners)));
  _owner.World().Initialization().Append(*_system);
  if (!_owner.ThinClient()) {
    _owner.World().Initialization().Append(_owner.World().GetOrCreate<battle::HybridCompanionSystem>());
    _collectPerformanceStatistic = &_owner.World().Add(std::make_unique<battle::CollectPerformanceStatisticSystem>(
        [this](int32_t sampleTime) { OnSampleSessionStatistics(sampleTime); }));
    _owner.World().Initialization().Append(*_collectPerformanceStatistic);
  }
  battle::ProjectileDebugDrawSystem::AddIfEnabled(_owner.World());
  battle::MovementDebugDrawSystem::AddIfEnabled(_owner.World());
  auto* spawns = _owner.World().Find<battle::HandlePlayerSpawnSystem>();
  // Hands the server's answer on from the system that receives it to the one that handles spawns.
  // The plain pointer in the lambda is enough while both belong to the same world.
  _owner.World().Find<battle::ReadyForBattleResponseClientSystem>()->SetOnReadyForBattleAction(
      [spawns](const net::ReadyForBattleResponse& response) { spawns->HandleReadyForBattleResponse(response); });
  // Thin clients get these callbacks too, so both handlers have to work without a HUD.
  spawns->SetListeners([this](int32_t playerId) { OnPlayerSpawned(playerId); }, [this] { OnPlayerDespawned(); });
  spawns->EnableAudioListenerOnPlayer();
}

// The scope of the raid is built on that of the game loop and lives until Leave. What goes in
// through Instance is owned elsewhere, by this state, the loop or the world, and has to live
// longer than the scope.
void ClientBattleState::BuildScope() {
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(_owner.World());
  b.Instance(_system->BattleSession());
  b.Instance(_channel->Processor());
  battle::AddRaidConfiguration(b, IsTutorial());
  ai::AddNavigation(b);
  battle::AddClientScripting(b);
  b.Single<battle::ClientSessionNotificationManager, core::OperationProcessor, core::EventManager>()
      .As<meta::IClientNotificationManager>();
  battle::AddClientRaidItemServices(b);
  b.Single<battle::CharacterAttributesFromEquipmentManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<battle::BodyPartsRepairManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<battle::ArmorRepairManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<battle::BodyPartReplacementListener, core::EventManager, battle::BattleSession>().EntryPoint();
  b.Single<battle::CharacterRagdollLateUpdate, engine::World>().EntryPoint();
  if (_owner.ThinClient()) {
    b.Single<battle::NullCameraManager>().As<battle::ICameraManager>();
    b.Single<battle::NullScriptableCullingManager>().As<battle::IScriptableCullingManager>();
  } else {
    b.Single<battle::CameraManager>().As<battle::ICameraManager>().As<core::ISparseTickable>();
    core::AddSparseUpdateManager(b);
    Conditions::AddTo(b, Conditions::Mode::WithVisualEffects);
    b.Single<battle::AreaVisibilityManager>().EntryPoint();
    b.Single<battle::ScriptableCullingManager, battle::IScriptableCullingGroupDataRepository>()
        .As<battle::IScriptableCullingManager>()
        .EntryPoint();
    // Registered for clients with screens only, which is why the handlers for spawn and despawn
    // ask for it with TryGet and check the result.
    b.Single<battle::PlayerPositionProviderSetup, battle::AreaVisibilityManager, battle::ScriptableCullingManager,
             battle::IVisualFxManager, Conditions>();
    b.Single<battle::PerformanceManager>();
    b.Single<ui::PerformancePanelController, battle::PerformanceManager>().EntryPoint();
    b.Instance(*_projectilesResources);
    b.Instance(*_objectsPool);
    b.Instance(*_mapLoader);
    b.Single<ui::HighlightSelectedMarkerManager, core::EventManager>();
    b.Single<ui::HighlightAttentionMarkerManager, ui::HighlightSelectedMarkerManager>();
    b.Single<ui::HighlightZoneMarkerManager, items::IItemTemplatesRepository, ui::HighlightSelectedMarkerManager>();
    b.Instance(*_inGameUiController).As<battle::IInGameUiController>();
    b.Single<battle::GameModeManager, engine::World, core::EventManager, battle::IInGameUiController>().EntryPoint();
    b.Single<meta::AlertNotificationManager, core::EventManager, meta::IClientNotificationManager>()
        .As<meta::IAlertNotificationManager>()
        .EntryPoint();
    b.Instance(Ui()).As<battle::IUiManager>();
    // The item services come from the session itself, so that the screens work on the same items
    // as the raid and not on a second set.
    b.Instance(_system->BattleSession().ItemsManager());
    b.Instance(_system->BattleSession().ItemsOperationContext());
    b.Instance(_system->BattleSession().ItemsOperationProcessor());
    b.Instance(_system->SessionPriceManager()).As<meta::IPriceManager>();
    b.Single<battle::SessionWallet>().As<meta::IWallet>();
    AddScreenServices(b, *_inGameUiController->Object().FindBelow<ui::SharedControllers>(),
                      ui::SharedControllers::RegistrationMode::ItemOperationsAvailable);
    // Outside the tutorial, the scope has no tutorial manager, and OnPlayerSpawned has to expect
    // that.
    if (IsTutorial()) AddTutorial(b);
  }
  _currentScope = b.Build();
  _currentScope->Get<meta::IClientNotificationManager>();  // created now, to hear of notifications from the start
  // Comes after Build, because the systems were in the world before the services of the raid
  // existed.
  net::InjectInWorld(*_currentScope, _owner.World());
  if (_inGameUiController) {
    ui::InjectScreen(*_currentScope, _inGameUiController->Object());
    _currentScope->Get<ui::NpcMessageController>().ListenAhead();
  }
  // The world may lack this system and the one for input below, hence the checks.
  auto* autoShoot = _owner.World().Find<battle::AutoShootEnablingClientSystem>();
  if (autoShoot && IsTutorial()) autoShoot->EnableTutorialMode();
  auto* input = _owner.World().Find<battle::SampleUserInputSystem>();
  if (input && IsTutorial()) input->EnableTutorialMode();
  auto& cameras = _currentScope->Get<battle::ICameraManager>();
  // Thin clients get here as well, with the null manager and without having loaded a camera.
  cameras.SetCharacterCamera(_characterCameraSetup.Get());
  if (!_owner.ThinClient()) Ui().SetCameraManager(&cameras);
}

void ClientBattleState::AddTutorial(engine::ScopeBuilder& b) const {
  b.Single<ui::ClientBattleStateTutorialManager, battle::BattleSession, core::EventManager, ui::UiManager,
           core::OperationProcessor, battle::AnalyticManager, ui::LocalizationHelper>()
      .EntryPoint();
}

void ClientBattleState::SubscribeToEvents() {
  // All subscriptions carry this object as their key, and Leave removes them by it. A subscription
  // without the key would outlive the state and call into a destroyed object.
  core::EventManager& events = _owner.EventManager();
  // The event only sets a flag. HandleUserInput looks at it in the next frame of the battle and
  // gives the controls to the screens or to the character.
  events.Subscribe<meta::SetInputEnabledEventArgs>(
      [this](const auto& eventArgs) { _isInputEnabled = eventArgs.Enabled; }, this);
  events.Subscribe<battle::LeaveSessionClickedEventArgs>([this](const auto&) { OnLeaveSessionClicked(); }, this);
  // Counterpart of ActionFinished in OnUiEvent: the start of an operation takes the flag back, and
  // the HUD sets it when the action is over.
  events.Subscribe<items::ContinuousOperationStartedEventArgs>(
      [this](const auto&) { _owner.World().Find<battle::SampleUserInputSystem>()->SetActionFinished(false); }, this);
  events.Subscribe<core::CommonNetworkProblemEventArgs>(
      [this](const core::CommonNetworkProblemEventArgs& eventArgs) {
        if (eventArgs.Type == core::CommonNetworkProblemEventArgs::Types::NeedReconnect) return OnNeedReconnect();
        kLog.Error("Unexpected common network problem occured (Type={Type})", eventArgs.Type);
      },
      this);
}

// Sends nothing unless the config variable allows it, which it doesn't by default. Otherwise one
// message carries the variables that are marked for the server. It goes out once, at the end of
// Run, so later changes on the client don't reach the server.
void ClientBattleState::SendConfigVars() {
  if (!_sendConfigVars->BoolValue()) return;
  battle::UpdateConfigVarsMessage message;
  for (const auto& [name, configVar] : _owner.CurrentScope().Get<core::ConfigVarManager>().ConfigVars())
    if (configVar->Has(core::ConfigVar::Flag::SendToServer)) message.ConfigVars.Set(name, configVar->Value());
  _channel->Processor().Send(message, nullptr);
}

// The checks for null cover thin clients and a state that is left before Run has come to its end.
void ClientBattleState::Leave() {
  StopSounds();
  ClientState::Leave();
  if (!_owner.ThinClient()) {
    _owner.CurrentScope().Get<battle::GraphicsQuality>().SetInternalAllocationSpamFixEnabled(false);
    _owner.CurrentScope().Get<battle::InputManager>().InputActions().Enable();  // zones and the tutorial disable input
  }
  // Events stop first, so that no handler runs while the objects it uses are going away. The state
  // machine follows for the same reason: its callbacks use the HUD, the channel and the systems.
  _owner.EventManager().UnsubscribeByKey(this);
  _stateMachine.Shutdown();
  _cheatProcessor.reset();
  // The HUD and its shared controllers are shut down while the scope still holds the services that
  // were injected into them.
  if (_inGameUiController && _currentScope) {
    _inGameUiController->Shutdown();
    _inGameUiController->Object().FindBelow<ui::SharedControllers>()->Shutdown();
  }
  _hudDataProvider.reset();
  // The scope has to go before the things it holds by reference: the session inside _system, the
  // pool, the map loader, the controller of the HUD and the processor of the channel.
  _currentScope.reset();
  if (_system) _owner.World().Destroy(*_system);
  if (_collectPerformanceStatistic) _owner.World().Destroy(*_collectPerformanceStatistic);
  _system = nullptr;
  _collectPerformanceStatistic = nullptr;
  _objectsPool.reset();
  _mapLoader.reset();
  battle::AssetLoadUtils::ReleaseInstance(_inGameUiController);
  _characterInput.reset();
  // Goes last, because the cheats, the scope and _system were all given its processor.
  _channel.reset();
}

void ClientBattleState::Update() {
  _stateMachine.Update();
}

// --- During the raid

bool ClientBattleState::IsTutorial() const {
  return _owner.CurrentScope().Get<GameTutorialManager>().IsTutorial();
}

// Runs for the first character and again when the player gets one after a restored connection, so
// each step has to bear repeating. Thin clients skip the part for the HUD but still publish the
// event at the end.
void ClientBattleState::OnPlayerSpawned(int32_t playerId) {
  engine::World& world = _owner.World();
  const engine::Entity character = _system->BattleSession().GetPlayerEntity(playerId);
  if (_inGameUiController) {
    // Each character gets a provider of its own, since it is made for one entity.
    // OnPlayerDespawned drops it, and while there is none, HandleUserInput leaves the controls to
    // the screens.
    _hudDataProvider = std::make_unique<battle::CharacterHudDataProvider>(
        world, playerId, character, _system->BattleSession(), _system->SessionQuestManager());
    _inGameUiController->InitializeFrom(_system->BattleSession(), _system->SessionQuestManager(), playerId,
                                        *_hudDataProvider, _sessionId, IsTutorial());
    const meta::QuestInfo* quests = _system->SessionQuestManager().GetPlayerQuests();
    if (quests && !IsTutorial()) _inGameUiController->ShowNotifications(*quests, SceneName());
    auto& lookingSystem = *world.Find<ui::TutorialInteractiveObjectLookingSystem>();
    lookingSystem.InitializeFrom(_system->BattleSession(), _inGameUiController->WaypointsHintsController());
    // Found only in the tutorial.
    if (auto* tutorialManager = _currentScope->TryGet<ui::ClientBattleStateTutorialManager>())
      tutorialManager->InitializeTutorial(_system->SessionQuestManager(), _inGameUiController->TutorialHudController(),
                                          world, character, lookingSystem);
  }
  ShowRaid();
  if (_inGameUiController) TellOfArrival();
  // Comes after the HUD has been set up, so that subscribers find it ready.
  _owner.EventManager().Publish(meta::ReadyForBattleEventArgs(playerId));
  if (auto* setup = _currentScope->TryGet<battle::PlayerPositionProviderSetup>())
    setup->OnPlayerSpawned(character, world);
}

void ClientBattleState::OnPlayerDespawned() {
  if (_inGameUiController) _inGameUiController->OnPlayerDespawned(_connection.IsConnected());
  _hudDataProvider.reset();
  // Operations on items that still run belong to the character that has gone.
  _system->AbortItemOperations();
  if (auto* droppedItems = _owner.World().Find<battle::DroppedItemRequestHandlerClientSystem>())
    droppedItems->OnPlayerDespawned();
  if (auto* setup = _currentScope->TryGet<battle::PlayerPositionProviderSetup>()) setup->OnPlayerDespawned();
}

// Hides the loading screen once the player has a character.
void ClientBattleState::ShowRaid() {
  // Also stops the join timer in UpdateBattle. Without this, the raid would end for a player who
  // is already in it once kMaxJoinTime has passed.
  _isShown = true;
  if (!_owner.ThinClient())
    _owner.CurrentScope().Get<battle::SceneManager>().SetLoadingTransitionVisible(false, true, true);
}

void ClientBattleState::TellOfArrival() {
  auto& analyticManager = _owner.CurrentScope().Get<battle::AnalyticManager>();
  // The exchange returns the old value, so the loading time is reported for the first character
  // only. The flag stays set for the rest of the raid, and later tells the listener for refusals
  // that the player has been in it.
  if (!std::exchange(_hasAppeared, true)) {
    analyticManager.PlayerAppearOnScreen(SceneName(), _loadingTimer.Seconds());
    kLog.Info("Player appear on screen in {Time} ms", _loadingTimer.WholeMilliseconds());
  }
  if (!IsTutorial()) analyticManager.FinishTransition(SceneName());
}

// Entered at the start and again after each restored connection, so it has to work on a world that
// has been through it before.
void ClientBattleState::EnterBattle() {
  kLog.Info("Battle Started");
  engine::World& world = _owner.World();
  const engine::Entity connection = _connection.GetConnection();
  // The mark is added only if it is missing, as the connection may have it from an earlier entry.
  if (!world.Has<engine::InGame>(connection)) world.Add(connection, engine::InGame());
  _leaveSessionInitiated = false;  // the request to leave may have been lost with the connection
  // Asks the server for entry each time. After a restored connection, the raid may be over by now,
  // and the refusal then arrives at the listener from AddSystem.
  _system->GoInBattle();
  SetEffectsMuted(false);
  if (_owner.ThinClient()) return;
  ApplyGameplaySettings();
  // The manager lives in the scope, the system in the world. The system therefore gets it on entry
  // only, and LeaveBattle takes it back before the scope can go.
  _collectPerformanceStatistic->SetPerformanceManager(&_currentScope->Get<battle::PerformanceManager>());
}

// Undoes EnterBattle and takes the controls from the character, so that it doesn't act on input
// while the connection is lost or the results are shown.
void ClientBattleState::LeaveBattle() {
  if (_collectPerformanceStatistic) _collectPerformanceStatistic->SetPerformanceManager(nullptr);
  StopUserInput();
}

void ClientBattleState::UpdateBattle() {
  _channel->Update();  // before the connection is checked: a server that ends it may have told why
  // Adds up the frame times and checks the connection only when the interval is full: with the
  // default of 3 seconds and frames of half a second, in every sixth frame.
  _checkConnectionTimer += engine::FrameClock::Get().Delta();
  if (_checkConnectionTimer >= _checkConnectionAfter->FloatValue()) {
    _checkConnectionTimer = 0;
    // A thin client stays in the battle, because EnterConnectionLost works with the HUD.
    if (!_connection.IsConnected() && !_owner.ThinClient()) return _stateMachine.SwitchTo(State::ConnectionLost);
  }
  if (!_inGameUiController) return;
  // Counts only frames in this state, and starts from zero only once for the raid. Time before and
  // after a lost connection adds up: 40 seconds before it and 21 after it are more than 60, and
  // end the wait.
  if (!_isShown && (_joinTimer += engine::FrameClock::Get().Delta()) > kMaxJoinTime) {
    kLog.Error("The battle server gives the player no character");
    return Exit(battle::LocalizationConstantsAsset::Instance()->RaidServerDoesNotAnswer);
  }
  HandleUserInput();
  _cheatProcessor->Update();
}

void ClientBattleState::HandleUserInput() {
  auto& input = _owner.CurrentScope().Get<battle::InputManager>();
  // The character gets no input while an event has disabled it, while there is no character, or
  // when the HUD reports that it took the input itself. The HUD is asked last, and so doesn't see
  // input in the first two cases.
  if (!_isInputEnabled || !_hudDataProvider || _inGameUiController->HandleUserInput(input.InputActions()))
    return StopUserInput();
  _inGameUiController->SetTouchControlsVisible(true);
  _characterInput->GiveToCharacter();
}

// Gives keys and mouse to the screens.
void ClientBattleState::StopUserInput() {
  // LeaveBattle calls this for thin clients too, which have neither controls nor a HUD.
  if (_characterInput) _characterInput->GiveToScreens();
  if (_inGameUiController) _inGameUiController->SetTouchControlsVisible(false);
}

void ClientBattleState::OnUiEvent(const ui::InGameUiEventArgs& eventArgs) {
  using enum ui::InGameUiEventArgs::EventType;
  auto& input = *_owner.World().Find<battle::SampleUserInputSystem>();
  switch (eventArgs.Type) {
    case ExitFromSession:
      // Leaves no message for the player, and GoHome takes that as a regular end: in the tutorial,
      // it is what counts as completing it.
      return _stateMachine.SwitchToOnNextUpdate(State::Exit);
    case PerformAction:
      // The index and the player it is aimed at come from the same event and are set together, so
      // that the action doesn't go to an earlier target.
      input.AddInteractiveObjectActionIndex(eventArgs.Data);
      return input.SetTargetPlayerId(eventArgs.TargetPlayerId);
    case ActionFinished:
      return input.SetActionFinished(true);
    case None:
      return;
  }
}

// Reached from the regular check in UpdateBattle, or from OnNeedReconnect while the connection may
// still look sound. The timer starts anew for each loss, so an earlier one doesn't shorten the
// time for this one.
void ClientBattleState::EnterConnectionLost() {
  kLog.Warn("Client lost network connection. Try to reconnect");
  _system->AbortItemOperations();
  _inGameUiController->SetConnectionLost(true);
  _restoreConnectionTimer = 0;
  _connection.Reconnect();
  auto& performance = _currentScope->Get<battle::PerformanceManager>();
  // Counted before the event is sent, so that the event already includes this loss.
  ++performance.DisconnectCounter;
  _owner.CurrentScope().Get<battle::AnalyticManager>().SessionDisconnect(SceneName(), FrameRateMode(), performance,
                                                                         _sessionNumber, _sessionId);
}

void ClientBattleState::UpdateConnectionLost() {
  _restoreConnectionTimer += engine::FrameClock::Get().Delta();
  // The connection is checked before the time, so one that returns in the very frame in which the
  // time runs out still counts as restored.
  if (_connection.IsConnected()) {
    kLog.Info("Network connection restored");  // the HUD shows the loss until the character is back
    // The server takes the restored connection for a new one, and has to learn anew which account it belongs to.
    engine::Call(_owner.World(), net::AccountConnectedMessage::Create(_owner.GetAccountToken(), _sessionId),
                 engine::ToServer());
    // EnterBattle then asks for entry again, after the message above has gone out.
    _stateMachine.SwitchToOnNextUpdate(State::Battle);
  } else if (_restoreConnectionTimer >= _tryRestoreConnectionFor->FloatValue()) {
    kLog.Warn("Network conenction did not restore");
    // Nothing else removes the sign on this way out, since no character will come back.
    _inGameUiController->SetConnectionLost(false);
    Exit(battle::LocalizationConstantsAsset::Instance()->RaidServerDoesNotAnswer);
  }
}

// Treats the connection as lost without waiting for the next check. From the battle, a forced
// reconnect raises both counters, this one here and DisconnectCounter in EnterConnectionLost. In
// other states, such as a reconnect that is already under way, it is counted and logged, and
// nothing more happens.
void ClientBattleState::OnNeedReconnect() {
  kLog.Warn("Force reconnect due to network problem");
  ++_currentScope->Get<battle::PerformanceManager>().ForceReconnectCounter;
  if (_stateMachine.CurrentStateIs(State::Battle)) return _stateMachine.SwitchTo(State::ConnectionLost);
  kLog.Error("Unexpected state while forece reconnect (CurrentState={CurrentState})", _stateMachine.CurrentState());
}

void ClientBattleState::OnLeaveSessionClicked() {
  // A second click sends nothing. EnterBattle clears the flag, so the player can ask again after a
  // restored connection.
  if (std::exchange(_leaveSessionInitiated, true)) return kLog.Error("Double leave session");
  // Only asks the server. This state goes on until the results arrive or the HUD asks to leave.
  _channel->Processor().Send(battle::ApplySelfKill(), nullptr);
}

void ClientBattleState::OnSampleSessionStatistics(int32_t sampleTime) {
  auto& performance = _currentScope->Get<battle::PerformanceManager>();
  _owner.CurrentScope().Get<battle::AnalyticManager>().SessionInProgressStatistics(
      sampleTime, SceneName(), FrameRateMode(), performance, _sessionNumber, _sessionId);
  // Reset after sending, so that each sample covers just the time since the one before.
  performance.ResetSessionStatisticsCounters();
}

core::GraphicsQualitySettings::FrameRateMode ClientBattleState::FrameRateMode() const {
  return _owner.GamePreferences().GraphicsQualitySettings.FrameRate.Value;
}

// --- End of the raid

void ClientBattleState::OnBattleFinished(const battle::BattleResults& results) {
  kLog.Info("Battle Finished {Result}", results.Result);
  // The results have to be kept before the switch, because entering the Results state shows them.
  KeepResults(results);
  _stateMachine.SwitchToOnNextUpdate(State::Results);
}

// Doesn't change the state. It replaces the results that were kept and shows the view again with
// the new ones, for instance when OnBattleFinished came without the data.
void ClientBattleState::OnBattleResults(const battle::BattleResults& results) {
  kLog.Info("Battle Results {Result}", results.Result);
  KeepResults(results);
  ShowEndGame();
}

// Outside the tutorial, this needs _battleResults. Both callers see to it: OnBattleResults keeps
// the results just before, and the Results state is entered only from OnBattleFinished, which does
// the same.
void ClientBattleState::ShowEndGame() const {
  if (IsTutorial())
    _inGameUiController->ShowTutorialEndGameView();
  else
    _inGameUiController->ShowEndGameView(_owner.Account(), *_battleResults);
}

void ClientBattleState::KeepResults(const battle::BattleResults& results) {
  // Waits for results with data, since a disconnect before that would cut off the message that
  // brings them.
  if (results.ResultDataExists && _disconnectOnStatisticsScreen->BoolValue()) _connection.Disconnect();
  _battleResults = results;
}

// Without services, a battle server changes only the account that it finds in its own data folder. It lets everybody
// else play with new equipment.
bool ClientBattleState::IsAccountKept() const {
  engine::Scope& scope = _owner.CurrentScope();
  // Only a raid on another server without meta services needs the comparison below. In the other
  // cases the account is kept anyway.
  if (scope.Get<GameEntry>().IsOfflineSession() || !net::NetworkConfigVars::IsMetaServerOffline()) return true;
  const auto home = scope.Get<net::OfflineMetaServer>().GetAccountContext(_owner.AccountId());
  const items::Equipment* equipmentAtHome = home ? home->Account().GetEquipment() : nullptr;
  const items::Equipment* equipment = _system->PlayerEquipment();
  // Equal ids mean that the player is in the raid with the equipment of his own account. If either
  // side has none, or the account isn't known here, the answer is no.
  return equipmentAtHome && equipment && equipmentAtHome->Id() == equipment->Id();
}

// The message does more than inform: GoHome takes its presence as a sign that the raid or the
// tutorial ended badly. If this is called twice before the switch, the later message wins.
void ClientBattleState::Exit(const battle::MessageBoxConfiguration& message) {
  _exitMessage = message;
  _stateMachine.SwitchToOnNextUpdate(State::Exit);
}

void ClientBattleState::GoHome() {
  auto& analyticManager = _owner.CurrentScope().Get<battle::AnalyticManager>();
  // Names the same destination that the code below chooses. It comes first, while this scene is
  // still the current one.
  analyticManager.StartTransition(SceneName(),
                                  NameOfScene(IsTutorial() ? battle::SceneType::Lobby : battle::SceneType::Shelter));
  if (IsTutorial()) {
    if (_exitMessage)
      return ReturnToLobby(*_exitMessage);  // the tutorial has failed, and begins anew with the next start
    // Only a tutorial that ended without a message gets here. Its account is dropped before the
    // lobby state is created, so that the lobby doesn't start with it.
    analyticManager.TutorialFinished(SceneName());
    core::AccountPreferences::Shared().SetCoreTutorialCompleted();
    _owner.DropTutorialAccountId();
    return _owner.SetState(std::make_unique<ClientLobbyState>(_owner));
  }
  // Guests of another player's raid have no results to wait for.
  const bool awaitsResults = _battleResults && _battleResults->IsKept && !_battleResults->ResultDataExists;
  // The shelter waits only for results that are kept but came without data. If no results arrived
  // at all, as after a refused entry, there is nothing to wait for, and the message, if there is
  // one, says why.
  _owner.SetState(std::make_unique<ClientShelterState>(_owner, _exitMessage, awaitsResults));
}

std::string ClientBattleState::SceneName() const {
  return _owner.CurrentScope().Get<battle::SceneManager>().CurrentSceneName();
}

}  // namespace app
