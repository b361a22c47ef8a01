/*
 * Takes a battle through loading, play and exit with a small state machine that Update steps.
 * Enter only starts the loading of resources; the update that finds it finished builds the
 * channel, the session, the services, the game mode and the systems, each from the ones before.
 * During play, handlers of the session's player events record who came, left or finished, and from
 * these records the battle decides whether to abort its mode. Leave takes the parts down so that
 * users go before what they use, and hands the session to the owner.
 */
#include "app/server/ServerBattleState.h"

#include "ai/agents/AgentServices.h"
#include "ai/navigation/NavigationServices.h"
#include "ai/spawn/SpawnServices.h"
#include "app/GameTutorialManager.h"
#include "app/server/ServerGameLoop.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/raid/PlayerResultsSystem.h"
#include "battle/raid/ServerBattleStateSystem.h"
#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/attributes/CharacterAttributesFromEquipmentManager.h"
#include "battle/rules/bots/IAIAgentsManager.h"
#include "battle/rules/character/MovementDebugDrawSystem.h"
#include "battle/rules/character/SwappedItemsListeners.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/environment/EnvironmentalConditionsManager.h"
#include "battle/rules/items/IItemsConditionManager.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/modes/ServerRaidGameMode.h"
#include "battle/rules/projectiles/ProjectileDebugDrawSystem.h"
#include "battle/rules/projectiles/ProjectileFxSystem.h"
#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/rules/ragdoll/CharacterRagdollLateUpdate.h"
#include "battle/rules/services/ServerPerformanceManager.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/session/HandshakeSystems.h"
#include "battle/rules/session/IScriptingManager.h"
#include "battle/rules/session/PlaceItemRequestHandler.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "cheats/ServerCheatManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Error.h"
#include "engine/process/FrameClock.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeBuilder.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/NetworkConfigVars.h"
#include "net/NetworkConfigurator.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/AccountConnectedMessageServerSystem.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PhysicsConfigurator.h"

namespace app {

using core::UniqueId;

namespace {

const engine::Logger kLog = engine::Logger::Get("ServerBattleState");

constexpr double kTimeForLastMessages = 0.1;  // seconds
constexpr double kTimeToComeBack = 120;       // seconds

// Filled by RegisterConfigVars. The constructor of the state dereferences it, so the variables
// must be registered before the first battle is created.
core::ConfigVar* _maxWaitTime;

}  // namespace

void Describe(engine::TypeBuilder<ServerBattleState::State>& t) {
  t.Value("Initialize", ServerBattleState::State::Initialize);
  t.Value("Battle", ServerBattleState::State::Battle);
  t.Value("Exit", ServerBattleState::State::Exit);
}

void ServerBattleState::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxWaitTime,
                         {"battle.connection_max_wait_time", "300",
                          "How long (in seconds) server will wait till somebody connects. After time passed server "
                          "will shutdown",
                          core::ConfigVar::Flag::Save});
}

// The wait time is read once, here: a later change of the variable counts only for battles created
// after it.
ServerBattleState::ServerBattleState(ServerGameLoop& owner, net::ISessionServer::Configuration configuration)
    : _owner(owner), _configuration(std::move(configuration)), _connectionMaxWaitTime(_maxWaitTime->FloatValue()) {
  _stateMachine.Add(State::Initialize, {}, [this] { UpdateLoading(); });
  _stateMachine.Add(
      State::Battle, [this] { EnterBattle(); }, [this] { UpdateBattle(); }, [this] { _gameMode->Shutdown(); });
  // A null state makes the loop leave this one and, unless it is ending already, request its own
  // shutdown.
  _stateMachine.Add(State::Exit, {}, [this] { _owner.SetState(nullptr); });
}
// Defined here because the unique_ptr members need complete types, which the header only declares.
ServerBattleState::~ServerBattleState() = default;

// False before Enter, when there is no current state yet, and while the resources load.
// ServerGameLoop::WaitServerReadyForConnection polls it.
bool ServerBattleState::ReadyForConnection() const {
  return _stateMachine.HasCurrentState() && _stateMachine.CurrentState() == State::Battle;
}

void ServerBattleState::OfflineHandleSessionFinished() {
  // The system exists from AddSystems until Leave; outside that time there is nothing to report.
  if (!_resultsSystem) return;
  const battle::BattleSession& session = _session->BattleSession();
  // Taken before the results are handled, so the refusals go to those who were Normal players up
  // to now.
  const std::vector<int32_t> playerIds = session.GetHumanPlayerIds(battle::BattleSession::Statuses::Normal);
  _resultsSystem->HandleSessionFinished();
  for (const int32_t playerId : playerIds)
    if (const engine::Entity connection = session.GetPlayerConnection(playerId))
      _channel->Processor().Send(battle::GoInBattleResponse::Refuse(battle::RaidRefusal::HostHasLeft),
                                 net::RpcConnectionId::Of(connection));
  // Runs the world once more, by 0.1 seconds, to give the refusals a chance to be sent.
  // ServerGameLoop::LeaveBattleState replaces the battle and disposes the world right afterwards.
  _owner.World().Update(kTimeForLastMessages);
}

// --- Entering

void ServerBattleState::Enter() {
  if (_stateMachine.HasCurrentState()) throw engine::InvalidOperation("State is already initialized");
  _projectilesResources =
      std::make_unique<battle::ProjectilesResources>(_owner.CurrentScope().Get<battle::IProjectileDataRepository>());
  _loading = _projectilesResources->LoadAsync();
  _stateMachine.SwitchTo(State::Initialize);
}

void ServerBattleState::UpdateLoading() {
  if (!_loading.IsFinished()) return;
  try {
    // The task is moved out first, so _loading is empty whether its result arrives or throws.
    // Failures of the loading and of Load end in the same catch.
    std::exchange(_loading, {}).Result();
    Load();
    _stateMachine.SwitchTo(State::Battle);
  } catch (const std::exception&) {
    // In a server process this quits with exit code 1. Otherwise the loop goes back to idle, which
    // leaves this state before the call returns, so nothing should follow it here.
    _owner.Fail(std::current_exception());
  }
}

void ServerBattleState::Load() {
  engine::World& world = _owner.World();
  engine::Scope& services = _owner.CurrentScope();
  auto& repositories = services.Get<core::ILoadableRepositoryManager>();
  world.SetSingle(net::GlobalGameTime());
  world.SetSingle(core::DataRepositoriesAccessPoint(repositories));
  net::PhysicsConfigurator::KeepHistory(world);
  const bool isTutorial = services.Get<GameTutorialManager>().IsTutorial();
  net::NetworkConfigurator::ApplyTickRates(world, isTutorial);
  if (isTutorial) world.Net().UseLocal();  // its player is in this process

  _objectsPool = std::make_unique<battle::ObjectsPool>();
  // The session below takes the channel's processor as its sender, so the channel has to exist
  // first.
  _channel.emplace(world);
  _session = std::make_unique<battle::RaidSession>(
      battle::RaidSession::Services{.World = world,
                                    .OperationSender = _channel->Processor(),
                                    .EventManager = _owner.EventManager(),
                                    .LoadableRepositoryManager = repositories,
                                    .TypeResolver = services.Get<core::TypeResolver>(),
                                    .AuthServiceSender = services.Get<meta::IAuthServiceSender>()},
      _configuration);
  // The order matters: BuildScope registers the session and the channel's processor, MakeGameMode
  // reads _currentScope, and AddSystems dereferences _gameMode and fetches services from the
  // scope.
  BuildScope();
  _gameMode = MakeGameMode();
  AddSystems();
  ListenToPlayers();
}

// The new scope is a child of the owner's, so services of the loop stay reachable from it. What is
// added with Instance is owned by this state or the loop and has to outlive the scope; Leave keeps
// to that.
void ServerBattleState::BuildScope() {
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(_session->BattleSession());
  b.Instance(_session->SceneObjectManager());
  b.Instance(_channel->Processor());
  b.Instance(_owner.World());
  b.Instance(*_projectilesResources);
  b.Instance(*_objectsPool);
  battle::AddRaidConfiguration(b, _owner.CurrentScope().Get<GameTutorialManager>().IsTutorial());
  ai::AddNavigation(b);
  ai::AddAgents(b, ai::AIAgentsManager::Mode::None);
  ai::AddBotSpawning(b);
  b.Single<battle::ServerPerformanceManager, battle::IAIAgentsManager, battle::IInfluenceMapManager, engine::World>()
      .EntryPoint();
  ai::AddInfluenceMaps(b);
  b.Single<battle::ServerExperienceManager, battle::BattleSession, core::EventManager,
           battle::ServerSessionQuestManager, meta::ILevelProgressSettingsDataRepository, meta::ISkillDataRepository,
           items::IItemTemplatesRepository>()
      .As<battle::IServerExperienceManager>()
      .EntryPoint();
  battle::AddRaidItemServices(b);
  b.Single<battle::CharacterAttributesFromEquipmentManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<battle::BodyPartsRepairManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<battle::ArmorRepairManager, battle::BattleSession, core::EventManager>().EntryPoint();
  b.Single<cheats::ServerCheatManager, cheats::IBattleSessionCheatsSettingsDataRepository, core::OperationProcessor,
           battle::BattleSession>()
      .EntryPoint();
  b.Single<battle::ServerSessionNotificationManager, core::OperationProcessor, battle::BattleSession>();
  b.Single<battle::ServerSessionQuestManager, core::OperationProcessor, battle::BattleSession, core::EventManager,
           battle::ServerSessionNotificationManager, battle::IScriptingManager, items::IItemTemplatesRepository>()
      .EntryPoint();
  b.Single<battle::PlaceItemRequestHandler, core::OperationProcessor, battle::BattleSession, core::EventManager,
           battle::ServerSessionQuestManager>()
      .EntryPoint();
  battle::AddServerScripting(b);
  b.Single<battle::NetworkDebugManager>();
  b.Single<battle::NullScriptableCullingManager>().As<battle::IScriptableCullingManager>();
  b.Single<battle::BodyPartReplacementListener, core::EventManager, battle::BattleSession>().EntryPoint();
  b.Single<battle::EquipJustSwappedWeaponListener, core::EventManager, battle::BattleSession>().EntryPoint();
  b.Single<battle::CharacterRagdollLateUpdate, engine::World>().EntryPoint();
  using Conditions = battle::EnvironmentalConditionsManager;
  Conditions::AddTo(b, Conditions::Mode::WithoutVisualEffects);
  _currentScope = b.Build();
  // The scripting context gets these two by pointer, which is possible only after the build has
  // created them.
  auto& scripts = _currentScope->Get<battle::SessionServerScriptingContext>();
  scripts.RegisterInstance(&_currentScope->Get<battle::ServerSessionNotificationManager>());
  scripts.RegisterInstance(&_currentScope->Get<battle::IAIAgentsManager>());
  net::InjectInWorld(*_currentScope, _owner.World());
}

std::unique_ptr<battle::IServerGameMode> ServerBattleState::MakeGameMode() const {
  const meta::MapSettingsData& mapSettings = GetMapSettings(MapId());
  if (_currentScope->Get<GameTutorialManager>().IsTutorial())
    return std::make_unique<battle::ServerTutorialGameMode>(mapSettings);
  // Somebody who hosts a raid in his own game may come back to it. A server of its own has the next raid to play.
  const bool waitsForPlayers =
      net::NetworkConfigVars::IsMetaServerOffline() && _owner.PlayModeType() == net::PlayType::ClientAndServer;
  // Example: a server process without the demo setting gets true, whether the meta server is
  // offline or not. A player's own game with an offline meta server gets false, and
  // ShutdownIfDeserted then spares the mode once somebody has connected.
  const bool canShutdownIfIdle = !core::GameConfiguration::IsDemo() && !waitsForPlayers;
  return std::make_unique<battle::ServerRaidGameMode>(mapSettings, _owner.EventManager(), canShutdownIfIdle);
}

// Returns 0 without a scene. GetMapSettings then falls back to the default map's settings, unless
// the repository has an entry for 0.
int32_t ServerBattleState::MapId() const {
  const battle::Scene* scene = _owner.CurrentScope().Get<battle::SceneManager>().CurrentScene();
  return scene ? scene->Id : 0;
}

// Tries the map's own settings, then those of kDefaultMapId, then plain default values. The last
// are static because a reference to them is returned.
const meta::MapSettingsData& ServerBattleState::GetMapSettings(int32_t mapId) const {
  static const meta::MapSettingsData defaults;
  const auto& repository = _owner.CurrentScope().Get<meta::IMapSettingsDataRepository>();
  if (const meta::MapSettingsData* settings = repository.TryGetData(mapId)) return *settings;
  if (const meta::MapSettingsData* settings = repository.TryGetData(meta::MapSettingsData::kDefaultMapId)) {
    kLog.Warn("Can't find settings for map, default settings used instead (MapId={MapId})", mapId);
    return *settings;
  }
  kLog.Warn("Can't find settings for map (MapId={MapId})", mapId);
  return defaults;
}

void ServerBattleState::AddSystems() {
  engine::World& world = _owner.World();
  // Tokens are verified only in battles that are neither offline nor the tutorial.
  const bool verifiesTokens =
      !net::NetworkConfigVars::IsMetaServerOffline() && !_currentScope->Get<GameTutorialManager>().IsTutorial();
  const battle::RaidServices services{
      .Session = *_session,
      .OperationProcessor = _channel->Processor(),
      .EventManager = _owner.EventManager(),
      .GameMode = *_gameMode,
      .ExperienceManager = _currentScope->Get<battle::IServerExperienceManager>(),
      .QuestManager = _currentScope->Get<battle::ServerSessionQuestManager>(),
      .NotificationManager = _currentScope->Get<battle::ServerSessionNotificationManager>(),
      .ItemsConditionManager = _currentScope->Get<battle::IItemsConditionManager>(),
      .MapId = MapId(),
      .VerifiesTokens = verifiesTokens};
  // The world owns both systems, so these pointers are valid only until Leave destroys the systems
  // and sets them to null.
  _system = &world.Add(std::make_unique<battle::ServerBattleStateSystem>(services));
  _resultsSystem = &world.Add(std::make_unique<battle::PlayerResultsSystem>(services));
  world.Initialization().Append(*_system);
  world.Initialization().Append(*_resultsSystem);
  world.Initialization().Append(world.GetOrCreate<battle::HybridCompanionSystem>());
  battle::ProjectileDebugDrawSystem::AddIfEnabled(world);
  battle::MovementDebugDrawSystem::AddIfEnabled(world);

  // The callback holds the bare pointer of the system. Leave therefore replaces it with an empty
  // one before it destroys the system.
  world.Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
      [system = _system](const std::string& accountToken, engine::Entity connection) {
        return system->HandleAccountConnected(accountToken, connection);
      });
  if (!battle::UpdateConfigVarsMessageHandler::IsEnabled()) return;
  // Leave drops the channel but not this handler, so the handler outlives the processor it is
  // registered with.
  _configVarsHandler = std::make_unique<battle::UpdateConfigVarsMessageHandler>(
      _owner.CurrentScope().Get<core::ConfigVarManager>(), [system = _system](const core::ConnectionIdPtr& sender) {
        return system->IsAllowed(net::RpcConnectionId::EntityOf(sender));
      });
  _channel->Processor().RegisterOperationHandler(*_configVarsHandler);
}

void ServerBattleState::ListenToPlayers() {
  _playerHandlers.push_back(_session->PlayerConnected.Subscribe([this](int32_t, const UniqueId& accountId) {
    _owner.SessionServer().OnPlayerAdded(
        SessionServerAccountId(accountId, "Player connected without sessionServerAccountId (accountId={accountId})"));
    // This is never set back. From the first player on, ShutdownIfDeserted uses its second branch,
    // even when the battle is empty again.
    _hadPlayersConnected = true;
    _lastConnectionTime = engine::FrameClock::Get().Time();
  }));
  _playerHandlers.push_back(_session->PlayerDisconnected.Subscribe([this](int32_t, const UniqueId& accountId) {
    _owner.SessionServer().OnPlayerRemoved(SessionServerAccountId(
        accountId, "Player disconnected without sessionServerAccountId (accountId={accountId})"));
    // Leaving restarts the wait just as coming does, so the time counts from the last change.
    // Completing the session, below, doesn't touch it.
    _lastConnectionTime = engine::FrameClock::Get().Time();
  }));
  _playerHandlers.push_back(_session->PlayerCompletedSession.Subscribe([this](int32_t, const UniqueId& accountId) {
    _owner.SessionServer().OnPlayerCompletedSession(
        SessionServerAccountId(accountId, "Player lost signal without sessionServerAccountId (accountId={accountId})"));
    // ShutdownIfDeserted compares this with the session's PlayersCount to tell whether more
    // players are expected.
    ++_finishedPlayers;
  }));
}

std::string ServerBattleState::SessionServerAccountId(const UniqueId& accountId, std::string_view error) const {
  std::string id = _session->BattleSession().GetAccountIdConnectionMapping(accountId);
  if (id.empty()) kLog.Error(error, accountId);
  return id;
}

// --- The battle

void ServerBattleState::EnterBattle() {
  engine::World& world = _owner.World();
  _owner.BattleConnectionListener().Listen();
  world.Find<battle::MapInfoResponseServerSystem>()->SetSceneManager(
      &_owner.CurrentScope().Get<battle::SceneManager>());
  _gameMode->InitializeFrom(world, &_session->BattleSession(), &_channel->Processor());
  // The wait for the first player starts now. Otherwise the time would still be 0, and the whole
  // age of the frame clock would count as waiting.
  _lastConnectionTime = engine::FrameClock::Get().Time();
  kLog.Info("The battle has begun ({Configuration})", _configuration);
}

void ServerBattleState::Update() {
  _stateMachine.Update();
}

void ServerBattleState::UpdateBattle() {
  _channel->Update();
  _gameMode->Update();
  ShutdownIfDeserted();
  // In a client's process, a finished mode doesn't end the state: the battle stays until
  // LeaveBattleState or another change of the loop's state.
  if (!_gameMode->IsFinished() || _owner.PlayModeType() == net::PlayType::ClientAndServer) return;
  kLog.Info("Exiting from battle state as game mode {GameMode} has finished", _gameMode->GameModeType());
  _stateMachine.SwitchTo(State::Exit);
}

void ServerBattleState::ShutdownIfDeserted() {
  // After an abort there is nothing left to decide, and the mode isn't aborted twice.
  if (_gameMode->IsAborted()) return;
  const double waited = engine::FrameClock::Get().Time() - _lastConnectionTime;
  const bool hasWaited = waited > _connectionMaxWaitTime;
  // Nobody has ever come: only the wait time counts here. Even a mode that must not shut down when
  // idle is aborted.
  if (!_hadPlayersConnected) {
    if (!hasWaited) return;
    kLog.Info("Exiting from battle state as nobody connected to the game");
    _gameMode->Abort();
  } else if (_gameMode->CanShutdownIfIdle() && _gameMode->CanConnectPlayers()) {
    const battle::BattleSession& session = _session->BattleSession();
    const std::vector<int32_t> players = session.GetHumanPlayerIds(battle::BattleSession::Statuses::Normal);
    // Online, the services tell when a player has given up the raid at home.
    const auto isAway = [&](int32_t id) { return session.GetPlayerDisconnectedAtUtc(id).has_value(); };
    // True offline when each remaining player is disconnected and more than 120 seconds have
    // passed since somebody last came or left. The check for an empty list is needed because
    // all_of is true for one.
    const bool haveLeft = net::NetworkConfigVars::IsMetaServerOffline() && waited > kTimeToComeBack &&
                          !players.empty() && std::ranges::all_of(players, isAway);
    if (!players.empty() && !haveLeft) return;
    // Players who are still loading the map have a connection, but aren't in the game yet.
    const engine::EntityQuery coming =
        _owner.World().NewQuery().All<engine::NetworkId, engine::ConnectionStream>().None<engine::InGame>();
    // Example: of 3 players 2 have finished, so one more is expected, and the battle waits on
    // until the wait time is over. Once 3 have finished, nobody is expected. If haveLeft is true,
    // the count no longer matters.
    const bool isExpected = !haveLeft && _finishedPlayers < _configuration.SessionInfo.PlayersCount;
    // Expected or loading players hold up the end only until the wait time is over. With neither,
    // the mode is aborted in this very update: if all left offline, that can be soon after 120
    // seconds instead of the default 300.
    if (!hasWaited && (isExpected || !coming.IsEmpty())) return;
    kLog.Info("Exiting from battle state as everyone disconnected from the game");
    _gameMode->Abort();
  }
}

// --- Leaving

void ServerBattleState::Leave() {
  // The leave action of Battle calls the game mode, so the state machine has to end while
  // _gameMode still exists.
  _stateMachine.Shutdown();
  // From here on, no event of the session reaches the owner or the counters while the parts go
  // away.
  _playerHandlers.clear();
  engine::World& world = _owner.World();
  if (auto* accounts = world.Find<net::AccountConnectedMessageServerSystem>()) accounts->SetHandleConnectionAction({});
  // Both pointers are null if the state is left before AddSystems, for example when loading
  // failed. The systems hold references to the game mode and to services of the scope, so they go
  // first, then the mode, then the scope.
  if (_resultsSystem) world.Destroy(*std::exchange(_resultsSystem, nullptr));
  if (_system) world.Destroy(*std::exchange(_system, nullptr));
  _gameMode.reset();
  _currentScope.reset();
  const engine::EntityQuery effects = world.NewQuery().All<battle::ProjectilesFxResources>();
  Each(effects, [&](engine::Entity entity) { world.Destroy(entity); });  // the world may tick on without the resources
  // The scope was given the pool and the resources as instances, so they may go only after it.
  _objectsPool.reset();
  _projectilesResources.reset();
  // There is no session if the state is left during loading. Otherwise it leaves the world while
  // the channel, whose processor it was given, still exists; the owner then keeps it until it is
  // reported.
  if (_session) {
    _session->LeaveWorld();
    _owner.KeepUntilReported(std::move(_session));
  }
  _channel.reset();
}

}  // namespace app
