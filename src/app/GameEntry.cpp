#include "app/GameEntry.h"

#include <algorithm>
#include <span>

#include "app/Logging.h"
#include "app/Register.h"
#include "app/client/ClientGameLoop.h"
#include "app/server/ServerGameLoop.h"
#include "battle/scenes/SceneManager.h"
#include "battle/sound/SoundSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "net/NetworkConfigVars.h"
#include "net/offline/OfflineMetaServer.h"

namespace app {

using net::PlayType;

namespace {

const engine::Logger _logger = engine::Logger::Get("GameEntry");

core::ConfigVar* _gamePlayType;

std::optional<PlayType> FindPlayType(const core::CommandLineArgumentsParser& arguments) {
  if (arguments.Has("--client")) return PlayType::Client;
  if (arguments.Has("--server")) return PlayType::Server;
  if (arguments.Has("--client_server")) return PlayType::ClientAndServer;
  return std::nullopt;
}

PlayType SettlePlayType(const core::CommandLineArgumentsParser& arguments) {
  if (const auto playType = FindPlayType(arguments)) return *playType;
  const core::CommandLineArgumentsParser configured(std::span(&_gamePlayType->Value(), 1));
  return FindPlayType(configured).value_or(PlayType::Client);
}

}  // namespace

GameEntry::GameEntry(std::vector<std::string> arguments, std::function<void(int exitCode)> quit)
    : _quit(std::move(quit)), _cmdArgs(arguments, true) {}

GameEntry::~GameEntry() {
  _logger.Info("Application quit");
  _frameSteps.clear();
  EndTasks();
  while (!_gameLoops.empty()) EndLoop(*_gameLoops.front());
  battle::SoundSystem::Shutdown();
  _rootScope.reset();
  if (_initialized) _logger.Info("Shutdown");
}

void GameEntry::Initialize(engine::FrameHost& frames) {
  try {
    Start(frames);
  } catch (const std::exception& exception) {
    _logger.Fatal(exception, "The game can't start");
    Quit(1);
  }
}

void GameEntry::Start(engine::FrameHost& frames) {
  ConfigureLogging(*this);
  _logger.Info("Initialize");
  _logger.Info("Build Version: {Version}", engine::AppVersion());
  _logger.Info("OS: {OS}", engine::OsDescription());
  LoadConfiguration();
  _playType = SettlePlayType(_cmdArgs);
  _tutorialManager.emplace(_playType, _offlineGameLoopManager);
  BuildRootScope();
  battle::SoundSystem::Initialize(std::make_unique<battle::NullSoundSystem>());

  if (_playType != PlayType::Server) CreateClientGameLoops();
  if (_playType != PlayType::Client) CreateServerGameLoop();
  _initialized = true;

  const auto callLoops = [this](void (IGameLoop::*step)()) {
    return [this, step] {
      for (const auto& gameLoop : _gameLoops) (gameLoop.get()->*step)();
    };
  };
  _frameSteps.push_back(frames.Attach(engine::FrameStep::Fixed, "game loops", callLoops(&IGameLoop::OnFixedStep)));
  _frameSteps.push_back(frames.Attach(engine::FrameStep::Host, "game loops", [this] { Update(); }));
  _frameSteps.push_back(frames.Attach(engine::FrameStep::LateHost, "game loops", callLoops(&IGameLoop::OnLateFrame)));
}

void GameEntry::LoadConfiguration() {
  _configVars.RegisterConfigVar(_gamePlayType, {"game.play_type", "--client",
                                                "Switch play type, possible values:--client,--server,--client_server"});
  RegisterConfigVars(_configVars);

  const std::string fileName(core::ConfigVarManager::kConfigFileName);
  if (const std::optional<std::string> text = engine::ReadText(engine::PackagedFolder(), fileName)) {
    _configVars.Load(*text);
    _logger.Info("Loaded config from : {0}", engine::PackagedFolder() + "/" + fileName);
  } else {
    _logger.Warn("Can't find configuration file. Loading defaults.");
  }
  constexpr std::pair<std::string_view, std::string_view> kOptions[] = {
      {"--port", "network.session_server_port"}, {"--server_platform", "network.session_server_platform"}};
  for (const auto& [option, name] : kOptions)
    if (_cmdArgs.Has(option)) _configVars.Get(name)->SetValue(_cmdArgs.Get(option, ""));
}

void GameEntry::BuildRootScope() {
  engine::ScopeBuilder b;
  b.Instance(_typeResolver);
  const engine::Stopwatch stopwatch;
  RegisterRepositories(b);
  _logger.Info("{Method} finished in {Time} ms", "RegisterRepositories", stopwatch.WholeMilliseconds());
  b.Instance(_configVars);
  b.Single<battle::SceneManager>();
  b.Make<core::LoadableRepositoryManager>([this](engine::Scope& scope) {
     return std::make_unique<core::LoadableRepositoryManager>(scope, _typeResolver);
   }).As<core::ILoadableRepositoryManager>();
  if (net::NetworkConfigVars::IsMetaServerOffline()) b.Single<net::OfflineMetaServer, core::TypeResolver>();
  b.Instance(_offlineGameLoopManager);
  b.Instance(*_tutorialManager);
  b.Instance(*this);
  _rootScope = b.Build();
}

void GameEntry::CreateClientGameLoops() {
  const int clients = std::max(_cmdArgs.GetAsInt("--num_clients", 1), 0);
  int thinClients = std::max(_cmdArgs.GetAsInt("--num_thin_clients", 0), 0);
  if (thinClients > 0 && net::NetworkConfigVars::MetaServerApiMode() == "online") {
    _logger.Warn("Thin clients are not supported in meta_server_api_mode = online!");
    thinClients = 0;
  }
  for (int id = 1; id <= clients + thinClients; ++id) {
    auto gameLoop = std::make_unique<ClientGameLoop>(*_rootScope);
    gameLoop->Init(id, id > clients, _playType);
    _gameLoops.push_back(std::move(gameLoop));
  }
}

void GameEntry::CreateServerGameLoop() {
  if (_serverGameLoop) return;
  auto gameLoop = std::make_unique<ServerGameLoop>(*this, _cmdArgs.Get("--map", ""));
  gameLoop->Init(1, _playType);
  _serverGameLoop = gameLoop.get();
  _offlineGameLoopManager.SetServerGameLoop(gameLoop.get());
  _gameLoops.push_back(std::move(gameLoop));
}

void GameEntry::Update() {
  for (const auto& gameLoop : _gameLoops) {
    try {
      gameLoop->Update();
    } catch (const std::exception& exception) {
      _logger.Error(exception, "A game loop failed in this frame");
    }
  }
  battle::SoundSystem::Update();
  for (const IGameLoop* gameLoop : std::exchange(_gameLoopsToShutdown, {})) EndLoop(*gameLoop);
  if (std::exchange(_requestServerGameLoop, false)) CreateServerGameLoop();
  if (_gameLoops.empty()) Quit();
}

void GameEntry::EndLoop(const IGameLoop& gameLoop) {
  const auto place = std::ranges::find(_gameLoops, &gameLoop, [](const auto& each) { return each.get(); });
  const std::unique_ptr<IGameLoop> ended = std::move(*place);
  _gameLoops.erase(place);
  if (ended.get() != _serverGameLoop) return;
  _serverGameLoop = nullptr;
  _offlineGameLoopManager.SetServerGameLoop(nullptr);
}

void GameEntry::RequestLoopShutdown(const IGameLoop& gameLoop) {
  if (std::ranges::none_of(_gameLoops, [&](const auto& each) { return each.get() == &gameLoop; }))
    throw engine::Argument("You must not destroy game loop from other games");
  if (std::ranges::count(_gameLoopsToShutdown, &gameLoop) > 0)
    throw engine::Argument("You've already requested shutdown for this loop");
  _gameLoopsToShutdown.push_back(&gameLoop);
}

void GameEntry::RequestRecreateServerGameLoop() {
  if (!_serverGameLoop) return;
  RequestLoopShutdown(*_serverGameLoop);
  RequestCreateServerGameLoop();
}

}  // namespace app
