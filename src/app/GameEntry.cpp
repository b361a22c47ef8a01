/*
 * Builds the root scope of shared services, creates the client and server loops, and drives them
 * from three frame steps. The fixed and late steps merely call the loops, while the host step also
 * updates the sound and carries out the requests to end or create loops. Such requests are only
 * noted in fields until then, so they don't change the list of loops while it is being walked.
 * Once no loop is left, the process is asked to quit.
 */
#include "app/GameEntry.h"

#include <algorithm>

#include "app/MetaServerApi.h"
#include "app/Register.h"
#include "app/client/ClientGameLoop.h"
#include "app/client/ContentUpdater.h"
#include "app/server/ServerGameLoop.h"
#include "battle/client/loading/SceneManager.h"
#include "battle/stage/sound/BaseSoundSystem.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/assets/RemoteContent.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/attributes/AttributeHostRefresher.h"
#include "meta/experience/OfflineExperienceCalculator.h"
#include "net/NetworkConfigVars.h"

namespace app {

using net::PlayType;

namespace {

const engine::Logger kLog = engine::Logger::Get("GameEntry");

}

GameEntry::GameEntry(Configuration& configuration, std::function<void(int exitCode)> quit)
    : _configuration(configuration), _quit(std::move(quit)) {}

GameEntry::~GameEntry() {
  kLog.Info("Application quit");
  // The frame callbacks go first, so that none of them can reach loops that are being destroyed.
  _frameSteps.clear();
  while (!_gameLoops.empty()) EndLoop(*_gameLoops.front());
  battle::SoundSystem::Shutdown();
  // The client loops were built on this scope, so it has to outlive them.
  _rootScope.reset();
  // Initialize sets the flag after the loops exist, so this message is absent if it threw on the
  // way.
  if (_initialized) kLog.Info("Shutdown");
}

void GameEntry::Initialize(engine::FrameHost& frames) {
  // The scope comes before the loops, because CreateClientGameLoops dereferences _rootScope.
  BuildRootScope();
  if (_configuration.PlayType() == PlayType::Server) {
    battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());
  } else {
    battle::SoundSystem::Initialize(std::make_unique<battle::BaseSoundSystem>());
  }

  // With ClientAndServer both conditions hold. The clients then stand before the server in the
  // list and are updated first in each frame.
  if (_configuration.PlayType() != PlayType::Server) CreateClientGameLoops();
  if (_configuration.PlayType() != PlayType::Client) CreateServerGameLoop();
  _initialized = true;

  // Turns a member function of IGameLoop into a callback for all loops. The inner lambda copies
  // `step`, because it outlives this function.
  const auto callLoops = [this](void (IGameLoop::*step)()) {
    return [this, step] {
      for (const auto& gameLoop : _gameLoops) (gameLoop.get()->*step)();
    };
  };
  _frameSteps.push_back(frames.Attach(engine::FrameStep::Fixed, "game loops", callLoops(&IGameLoop::OnFixedStep)));
  _frameSteps.push_back(frames.Attach(engine::FrameStep::Host, "game loops", [this] { Update(); }));
  _frameSteps.push_back(frames.Attach(engine::FrameStep::LateHost, "game loops", callLoops(&IGameLoop::OnLateFrame)));
}

// The scope refers to members of this object, such as the type resolver and the tutorial manager.
// They are declared before _rootScope and are therefore destroyed after it.
void GameEntry::BuildRootScope() {
  engine::ScopeBuilder b;
  b.Instance(_typeResolver);
  const engine::Stopwatch stopwatch;
  RegisterRepositories(b);
  kLog.Info("{Method} finished in {Time} ms", "RegisterRepositories", stopwatch.WholeMilliseconds());
  b.Instance(_configuration.ConfigVars());
  b.Single<battle::SceneManager>();
  b.Make<core::LoadableRepositoryManager>([this](engine::Scope& scope) {
     return std::make_unique<core::LoadableRepositoryManager>(scope, _typeResolver);
   }).As<core::ILoadableRepositoryManager>();
  b.Make<meta::AttributeHostRefresher>([](engine::Scope& scope) {
    return std::make_unique<meta::AttributeHostRefresher>(meta::AttributeModificationsUtils::Repositories{
        scope.Get<items::IAttributeModificationsDataRepository>(), scope.Get<meta::ISkillDataRepository>(),
        scope.Get<items::IGameplayConstantsDataRepository>()});
  });
  b.Single<meta::OfflineExperienceCalculator, meta::ILevelProgressSettingsDataRepository>()
      .OnlyAs<meta::IExperienceCalculator>();
  // Adds nothing unless the meta server is offline. Its factory takes the scene manager, the
  // experience calculator and the loop manager from this same scope.
  RegisterOfflineMetaServer(b, _configuration.PlayType());
  if (_configuration.PlayType() != PlayType::Server) _remoteContent = ClientContentUpdaterFactory::MakeRemoteContent();
  // Without remote content nothing is registered, so code that asks the scope for it must cope
  // with its absence.
  if (_remoteContent) b.Instance(*_remoteContent);
  b.Instance(_offlineGameLoopManager);
  b.Instance(_tutorialManager);
  b.Instance(*this);
  _rootScope = b.Build();
}

void GameEntry::CreateClientGameLoops() {
  // Negative counts become 0. A pure client process with --num_clients 0 gets no loop at all, and
  // its first Update asks to quit.
  const int clients = std::max(_configuration.CommandLine().GetAsInt("--num_clients", 1), 0);
  int thinClients = std::max(_configuration.CommandLine().GetAsInt("--num_thin_clients", 0), 0);
  if (thinClients > 0 && net::NetworkConfigVars::MetaServerApiMode() == "online") {
    kLog.Warn("Thin clients are not supported in meta_server_api_mode = online!");
    thinClients = 0;
  }
  if (thinClients > 0 && _configuration.PlayType() == PlayType::Client) {
    kLog.Warn("Thin clients only come where this process is the battle server, too");
    thinClients = 0;
  }
  // The tutorial needs the process's battle server for a single player.
  if (clients + thinClients > 1) _configuration.ConfigVars().Get("game.skip_tutorial")->SetValue("true");
  // Ids start at 1, with thin clients last: two clients and one thin client get the ids 1, 2 and
  // 3, and only 3 is thin.
  for (int id = 1; id <= clients + thinClients; ++id) {
    auto gameLoop = std::make_unique<ClientGameLoop>(*_rootScope);
    gameLoop->Init(id, id > clients, _configuration.PlayType());
    // A loop joins the list after Init, so one whose Init throws is destroyed here and never
    // updated.
    _gameLoops.push_back(std::move(gameLoop));
  }
}

void GameEntry::CreateServerGameLoop() {
  // This is where a request to create a server ends if a server loop still exists.
  if (_serverGameLoop) return;
  auto gameLoop = std::make_unique<ServerGameLoop>(*this, _configuration.CommandLine().Get("--map", ""));
  gameLoop->Init(1, _configuration.PlayType());
  // Both raw pointers are taken before the move gives the loop to the list. EndLoop clears them
  // again.
  _serverGameLoop = gameLoop.get();
  _offlineGameLoopManager.SetServerGameLoop(gameLoop.get());
  _gameLoops.push_back(std::move(gameLoop));
}

void GameEntry::Update() {
  for (const auto& gameLoop : _gameLoops) {
    // Each loop has its own try block, so the others still get their frame when one throws. The
    // failed loop stays in the list and is updated again in the next frame.
    try {
      gameLoop->Update();
    } catch (const std::exception& exception) {
      kLog.Error(exception, "A game loop failed in this frame");
    }
  }
  battle::SoundSystem::Update();
  // The exchange empties the list of requests before it is walked, so a request made while a loop
  // is being destroyed waits for the next frame. Loops end before the creation below, because
  // CreateServerGameLoop does nothing while the old server is still set.
  for (const IGameLoop* gameLoop : std::exchange(_gameLoopsToShutdown, {})) EndLoop(*gameLoop);
  if (std::exchange(_requestServerGameLoop, false)) CreateServerGameLoop();
  if (_gameLoops.empty()) Quit();
}

// The loop must be in the list, since the result of the search is dereferenced;
// RequestLoopShutdown checks this for requests.
void GameEntry::EndLoop(const IGameLoop& gameLoop) {
  const auto place = std::ranges::find(_gameLoops, &gameLoop, [](const auto& each) { return each.get(); });
  // Taking ownership first delays the loop's destructor to the end of this function, when neither
  // the list nor the server pointers mention the loop any more.
  const std::unique_ptr<IGameLoop> ended = std::move(*place);
  _gameLoops.erase(place);
  if (ended.get() != _serverGameLoop) return;
  _serverGameLoop = nullptr;
  _offlineGameLoopManager.SetServerGameLoop(nullptr);
}

void GameEntry::RequestLoopShutdown(const IGameLoop& gameLoop) {
  if (std::ranges::none_of(_gameLoops, [&](const auto& each) { return each.get() == &gameLoop; }))
    throw engine::Argument("You must not destroy game loop from other games");
  // A second entry would make EndLoop search for a loop that is already gone.
  if (std::ranges::count(_gameLoopsToShutdown, &gameLoop) > 0)
    throw engine::Argument("You've already requested shutdown for this loop");
  _gameLoopsToShutdown.push_back(&gameLoop);
}

void GameEntry::RequestRecreateServerGameLoop() {
  if (!_serverGameLoop) return;
  // If the end of the server was already requested, this throws and no new server is requested.
  // Otherwise the same Update ends the old loop and creates the new one.
  RequestLoopShutdown(*_serverGameLoop);
  RequestCreateServerGameLoop();
}

}  // namespace app
