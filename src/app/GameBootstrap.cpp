#include "app/GameBootstrap.h"

#include "app/Register.h"
#include "app/Types.h"
#include "engine/files/Files.h"
#include "engine/process/Process.h"

namespace app {

GameBootstrap::GameBootstrap(engine::FrameHost& frames)
    : _assets(engine::Catalog::OfFolder(engine::PackagedFolder())),
      _scenes(frames),
      _worldUpdates(engine::Worlds::Attach(frames)),
      _gameEntry(engine::Process::Arguments(), engine::Process::RequestQuit) {
  AddAssetKinds(_assets);
  RegisterSystems(engine::SystemRegistry::Shared());
  _defaultWorld = engine::Worlds::Create(std::string(kDefaultWorldName), engine::WorldKind::Plain);
  _gameEntry.Initialize(frames);
  _scenes.LoadFirstScene();
}

GameBootstrap::~GameBootstrap() {
  _scenes.Quit();
  _defaultWorld.Get()->Dispose();
}

}  // namespace app
