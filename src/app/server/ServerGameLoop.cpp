/*
 * Runs one server in this process: its world, its services and the one current state, which is
 * idle, loading a map or a battle. Init creates the world at once and starts a coroutine that
 * loads the data and ends in the idle state. From there, an active session leads to a map being
 * loaded, while clients of the same process enter and leave a battle directly, with a new world
 * after each one. A failure ends a server process; elsewhere it is kept and thrown to whoever
 * waits for the server.
 */
#include "app/server/ServerGameLoop.h"

#include "ai/spawn/BotNameFactory.h"
#include "app/GameEntry.h"
#include "app/MetaServerApi.h"
#include "app/Register.h"
#include "app/server/ServerBattleState.h"
#include "app/server/ServerStates.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/data/UnreadableFile.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/replication/Net.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/tasks/FrameWaits.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "meta/api/IAuthServiceSender.h"
#include "net/NetworkConfigVars.h"
#include "net/NetworkConfigurator.h"
#include "net/api/TutorialAuthServiceSender.h"
#include "net/session/NullSessionServer.h"
#include "net/world/EntitiesConfigurator.h"
#include "net/world/PhysicsConfigurator.h"

namespace app {

using engine::Task;
using net::PlayType;

namespace {

constexpr double kReadyCheckDelay = 100;  // milliseconds

// Throws unless `name` is one of the maps for raids.
void CheckMap(const battle::SceneDescriptionsContainer& scenes, const std::string& name) {
  const std::vector<std::string> maps = scenes.GetMapNames();
  if (std::ranges::count(maps, name) > 0) return;
  std::string text;
  for (const std::string& map : maps) text += " " + map;
  throw engine::Error("No map \"" + name + "\" can be played. --map needs one of these:" + text);
}

}  // namespace

ServerGameLoop::ServerGameLoop(GameEntry& owner, std::string map)
    : _owner(owner), _map(std::move(map)), _logger(engine::Logger::Get("ServerGameLoop")) {}

ServerGameLoop::~ServerGameLoop() {
  // Tasks end first, so that no coroutine resumes in a loop that is half gone. Leaving the state
  // may add its session to _leftSessions, so these are cleared after it. The session server was
  // given a service of the scope and goes before the scope.
  EndTasks();
  _isEnding = true;
  _state.Leave();
  _leftSessions.clear();
  if (engine::World* world = _world.Get()) world->Dispose();
  if (_sessionServer) _sessionServer->Shutdown();
  _sessionServer.reset();
  _currentScope.reset();
  if (_soundSystem) _soundSystem->Shutdown();
  _logger.Info("Shutdown");
}

void ServerGameLoop::Init(int id, PlayType playModeType) {
  _logger = engine::Logger::Get("ServerGameLoop_" + std::to_string(id));
  _logger.Info("Init");
  _soundSystem = std::make_unique<battle::ServerSoundSystem>();
  _soundSystem->Initialize();
  _playModeType = playModeType;
  _id = id;
  CreateWorld();
  // Nobody awaits this task, so Init can return before the data is loaded, and Initialize has to
  // catch its own exceptions.
  Initialize();
}

Task<> ServerGameLoop::Initialize() {
  try {
    co_await LoadData();
    if (_playModeType == PlayType::Server) CheckServerKeys();
    StartSessionServer();
    GoToIdleState();
  } catch (const std::exception&) {
    Fail(std::current_exception());
  }
}

void ServerGameLoop::Fail(std::exception_ptr failure) {
  _logger.Error(failure, "The server can't go on");
  if (_playModeType == PlayType::Server) return End(1);
  _failure = std::move(failure);
  // Without a state, the failure came before the first idle state. It is only kept then, and
  // RecreateWorld can start Initialize again.
  if (_state.Get()) BecomeIdle();
}

void ServerGameLoop::End(int exitCode) {
  if (_playModeType == PlayType::Server) {
    _isEnding = true;  // the process ends: SetState must not request the loop's shutdown
    _owner.Quit(exitCode);
  }
  // In a client's process, this also requests the loop's shutdown, unless the loop is ending
  // already.
  SetState(nullptr);
  if (_playModeType != PlayType::Server) return;
  if (engine::World* world = _world.Get()) world->Dispose();  // its systems need services that ended with the state
}

Task<> ServerGameLoop::LoadData() {
  _gameConfiguration = engine::Load<core::GameConfiguration>(core::GameConfiguration::kAddress);
  co_await _gameConfiguration.Finished();
  if (!_gameConfiguration.IsSucceeded()) throw engine::Error("Failed to load Game Configuration");
  auto& sceneManager = _owner.RootScope().Get<battle::SceneManager>();
  co_await sceneManager.InitAsync(GameConfiguration().SceneDescriptionsContainerPath());
  co_await battle::LocalizationConstantsAsset::Initialize();

  const battle::Scene* scene = sceneManager.CurrentScene();
  auto& tutorial = _owner.RootScope().Get<GameTutorialManager>().ServerGameLoopContext;
  if (_playModeType == PlayType::ClientAndServer && !tutorial.CleanupInitialization && scene &&
      sceneManager.GetSceneType(*scene) == battle::SceneType::CoreTutorial)
    tutorial.ServerStartedOnTutorialMap = true;

  // Comes before the waits below, which load the repositories and the names; GoToIdleState needs
  // the scope later.
  BuildScope();
  co_await _owner.RootScope().Get<core::ILoadableRepositoryManager>().LoadRepositories(false);
  co_await ai::BotNameFactory::PreloadNames();
  // On a server of its own, nobody would see the effects of wrong design data.
  if (_playModeType == PlayType::Server) core::CheckDesignData(_owner.RootScope());
}

// The new world doesn't listen yet: ServerBattleState does that when its battle begins.
void ServerGameLoop::CreateWorld() {
  engine::World& world = engine::Worlds::Create("ServerWorld_" + std::to_string(_id), engine::WorldKind::Server);
  if (net::NetworkConfigVars::HasDynamicAssembly()) world.Net().IgnoreCallsInProtocol();
  net::PhysicsConfigurator(world).ApplyConfiguration();
  net::EntitiesConfigurator(world).ApplyConfiguration();
  net::NetworkConfigurator(world).ApplyConfiguration();
  battle::DamageSystemConfigurator::ApplyConfiguration(world);
  RegisterReplication(world);
  _battleConnectionListener.emplace(world);
  _world = world;
}

void ServerGameLoop::RecreateWorld() {
  // Leaving the battle ends in BecomeIdle, which calls this method again. The state is idle by
  // then, so the second call creates the world.
  if (IsBattleState()) return LeaveBattleState();  // a client that failed to connect has left the battle running
  if (engine::World* world = _world.Get()) world->Dispose();
  CreateWorld();
  // Only a failure before the first idle state leads to a new attempt. With a state, the failure
  // stays for WaitServerReadyForConnection.
  if (_state.Get() || !_failure) return;
  _failure = nullptr;
  Initialize();
}

void ServerGameLoop::BuildScope() {
  engine::ScopeBuilder b(&_owner.RootScope());
  b.Instance(_eventManager).As<core::IEventPublisher>().As<core::IEventSubscriber>();
  b.Instance(*_soundSystem);
  if (_owner.IsTutorial()) {
    b.Single<net::TutorialAuthServiceSender, meta::IQuestDataRepository, items::ITutorialEquipmentDataRepository,
             core::TypeResolver>()
        .As<meta::IAuthServiceSender>();
  } else {
    RegisterMetaServerApi(b, true);
  }
  b.Instance(*this).As<IGameLoop>();
  _currentScope = b.Build();
}

void ServerGameLoop::StartSessionServer() {
  const std::string& platform = net::NetworkConfigVars::SessionServerPlatform();
  _logger.Info("Getting session server platform from config (platform={platform})", platform);
  if (platform == "playfab") _logger.Warn("Can't use playfab server from config. Using Null server instead.");
  if (platform == "gamelift" || platform == "gamelift_anywhere")
    _logger.Warn("Can't use gamelift server from config. Using Null server instead.");
  _sessionServer = std::make_unique<net::NullSessionServer>(
      core::JsonSerializer(_currentScope->Get<core::TypeResolver>()), _currentScope->Get<meta::IAuthServiceSender>());
  // Registered before Start, so that a shutdown during the start is noticed, too.
  _sessionShutdown = _sessionServer->OnShutdownCallback([this] { _owner.Quit(); });
  _logger.Info("Starting session server (platfrom={platform})", "NullSessionServer");
  _sessionServer->Start(false);
}

// --- States

void ServerGameLoop::GoToIdleState() {
  const auto& sceneManager = _currentScope->Get<battle::SceneManager>();
  const battle::Scene* scene = sceneManager.CurrentScene();
  const bool startedOnMap =
      scene && (_currentScope->Get<GameTutorialManager>().ServerGameLoopContext.ServerStartedOnTutorialMap ||
                sceneManager.GetSceneType(*scene) == battle::SceneType::Map);
  SetState(std::make_unique<ServerIdleState>(
      *this,
      [this, startMap = startedOnMap ? scene->Name : ""](net::ISessionServer::Configuration configuration) {
        OnSessionActive(std::move(configuration), startMap);
      },
      [this] { return LoginAsSessionServer(); }));
  // Makes up for a call of EnterBattleState that came while the data was still loading, and clears
  // the wish.
  if (std::exchange(_isBattleWanted, false)) EnterBattleState();
}

Task<bool> ServerGameLoop::LoginAsSessionServer() {
  auto& authServiceSender = _currentScope->Get<meta::IAuthServiceSender>();
  co_await authServiceSender.LoginAsSessionServer(net::NetworkConfigVars::SessionServerKey());
  co_return !engine::TrimBlanks(authServiceSender.GetLastToken()).empty();
}

void ServerGameLoop::OnSessionActive(net::ISessionServer::Configuration configuration, const std::string& startMap) {
  // A reference into the configuration: overriding the name changes what ServerLoadMapState
  // receives.
  std::string& mapName = configuration.SessionInfo.MapName;
  const auto overrideMap = [&](const std::string& newMapName) {
    _logger.Info("Overriding map name by map or tutorial (oldMapName={oldMapName}, newMapName={newMapName})", mapName,
                 newMapName);
    mapName = newMapName;
  };
  // The scene open at the start wins, then the session's own map, then _map. Example: with _map
  // "b" and no start map, a session without a map gets "b", but a session for "a" keeps "a".
  if (!startMap.empty()) {
    overrideMap(startMap);
  } else if (engine::TrimBlanks(mapName).empty() && !engine::TrimBlanks(_map).empty()) {
    overrideMap(_map);
  }
  if (_playModeType == PlayType::Server) CheckMap(_currentScope->Get<battle::SceneManager>().Descriptions(), mapName);
  // Without a map, the loop stays idle. In a server process, CheckMap has already thrown for a
  // name it doesn't know.
  if (engine::TrimBlanks(mapName).empty()) return;
  SetState(std::make_unique<ServerLoadMapState>(*this, std::move(configuration)));
}

void ServerGameLoop::SetState(std::unique_ptr<IGameState> newState) {
  _state.Leave();
  _state.Enter(std::move(newState));
  // Only a null state gets past the first check. The exchange lets the shutdown be requested once
  // at most, and not at all if End has set the flag before.
  if (_state.Get() || std::exchange(_isEnding, true)) return;
  _owner.RequestLoopShutdown(*this);
}

void ServerGameLoop::Update() {
  _state.Update();
  std::erase_if(_leftSessions, [](const auto& session) { return session->IsReported(); });
  _soundSystem->Update();
  _eventManager.Update();
}

// --- Control by the clients of this process

bool ServerGameLoop::IsIdleState() const {
  return _state.As<ServerIdleState>();
}

bool ServerGameLoop::IsBattleState() const {
  return _state.As<ServerBattleState>();
}

void ServerGameLoop::EnterBattleState() {
  // Without a state, the wish is remembered for GoToIdleState. In any state but idle, the call
  // does nothing.
  _isBattleWanted = !_state.Get();
  if (!IsIdleState()) return;
  // An old failure would otherwise be thrown at those who wait for the new battle.
  _failure = nullptr;
  net::ISessionServer::Configuration configuration;
  configuration.SessionId = net::SessionInfo::MakeSessionId();
  const battle::Scene* map = _currentScope->Get<battle::SceneManager>().CurrentScene();
  configuration.SessionInfo = {.MapName = map ? map->Name : "", .PlayerLevel = 1, .PlayersCount = 1};
  configuration.SessionServerInformationDto = {
      net::NetworkConfigVars::NullSessionServerAddress(),
      engine::ParseInt32(net::NetworkConfigVars::NullSessionServerPort()).value_or(0)};
  SetState(std::make_unique<ServerBattleState>(*this, std::move(configuration)));
}

void ServerGameLoop::LeaveBattleState() {
  auto* battle = _state.As<ServerBattleState>();
  if (!battle) return;
  battle->OfflineHandleSessionFinished();
  BecomeIdle();
}

void ServerGameLoop::BecomeIdle() {
  const auto loggedIn = [] {
    engine::TaskSource<bool> done;
    done.Set(true);
    return done.GetTask();
  };
  // This idle state ignores active sessions, and its login is a task that is finished from the
  // start. The next battle therefore comes from EnterBattleState.
  SetState(std::make_unique<ServerIdleState>(
      *this, [](const net::ISessionServer::Configuration&) {}, loggedIn));
  RecreateWorld();
}

Task<> ServerGameLoop::WaitServerReadyForConnection() {
  for (;;) {
    // Checked in each round, so that a failed load ends the wait with its exception instead of
    // polling forever.
    ThrowIfFailed();
    const auto* battle = _state.As<ServerBattleState>();
    if (battle && battle->ReadyForConnection()) co_return;
    co_await engine::Delay(kReadyCheckDelay);
  }
}

void ServerGameLoop::ThrowIfFailed() const {
  if (_failure) std::rethrow_exception(_failure);
}

}  // namespace app
