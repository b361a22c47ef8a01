/*
 * Starts the program through the order of its member initializers, then registers asset kinds and
 * systems, creates the game loops and loads the first scene. The play type decides between a
 * window backend and bare input devices, and whether --map picks the first scene.
 */
#include "app/GameBootstrap.h"

#include "app/Register.h"
#include "app/Types.h"
#include "engine/backend/Backend.h"
#include "engine/files/Files.h"
#include "engine/process/Process.h"
#include "engine/scene/Project.h"

namespace app {

namespace {

bool HasClients(const Configuration& configuration) {
  return configuration.PlayType() != net::PlayType::Server;
}

// Returns the first scene. With --map, clients begin on that map and play it at once, on this machine's battle server.
std::string FirstScene(const Configuration& configuration) {
  const std::string map = configuration.CommandLine().Get("--map", "");
  // A pure server begins with the project's first scene even if --map is given; GameEntry passes
  // the map to the server's loop instead.
  return HasClients(configuration) && !map.empty() ? "Scenes/" + map + ".scene" : engine::Project::Get().firstScene;
}

}  // namespace

// _configuration must stay the first member, because the initializers of _backend and _devices
// already read the play type from it.
GameBootstrap::GameBootstrap(engine::FrameHost& frames)
    : _configuration(engine::Process::Arguments()),
      _backend(HasClients(_configuration) ? engine::Backend::Start(frames, "Duskhaul") : nullptr),
      _devices(HasClients(_configuration) ? nullptr : std::make_unique<engine::InputDevices>(frames)),
      _assets(engine::Catalog::OfFolder(engine::PackagedFolder())),
      _stage(frames),
      _worldUpdates(engine::Worlds::Attach(frames)),
      _gameEntry(_configuration, engine::Process::RequestQuit) {
  AddAssetKinds(_assets);
  RegisterSystems(engine::SystemRegistry::Shared());
  _defaultWorld = engine::Worlds::Create(std::string(kDefaultWorldName), engine::WorldKind::Plain);
  _gameEntry.Initialize(frames);
  _stage.Scenes().LoadFirstScene(FirstScene(_configuration));
}

GameBootstrap::~GameBootstrap() {
  // This runs while the members still exist. Afterwards _gameEntry, declared last, is the first of
  // them to be destroyed, so the loops end before the stage and the assets do.
  _stage.Scenes().Quit();
  _defaultWorld.Get()->Dispose();
}

}  // namespace app
