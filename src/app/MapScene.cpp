/*
 * Loads a scene with a frame host of its own and converts its static bodies into entities of a
 * separate world. The collision data and the navigation mesh are both computed from that world.
 * RunMapTool wraps this for command line tools, from the argument to the written file.
 */
#include "app/MapScene.h"

#include <cstdio>

#include "app/Types.h"
#include "battle/stage/scene/CollisionSceneUtils.h"
#include "engine/bridge/MapFiles.h"
#include "engine/entity/Worlds.h"
#include "engine/files/Files.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeRegistry.h"

namespace app {

using namespace engine;

namespace {

World& CreateWorldWithoutSystems() {
  // With an empty registry the world gets no systems and merely holds the bodies.
  const SystemRegistry none;
  return Worlds::Create("Static collision", WorldKind::Plain, none);
}

}  // namespace

MapScene::MapScene(const std::string& name)
    : _assets(Catalog::OfFolder(PackagedFolder())), _scenes(_frames), _bodies(CreateWorldWithoutSystems()) {
  AddAssetKinds(_assets);
  // No main loop runs here, so the loop below steps the frames itself until the load is done, with
  // a time step of 0.
  const SceneLoad load = LoadScene(name + ".scene", SceneMode::Single);
  while (!load.IsDone()) _frames.Step(0);
  if (load.HasFailed()) {
    // A constructor that throws gets no call of its destructor, so the world has to be disposed
    // here.
    _bodies.Dispose();
    throw std::runtime_error("can't load the scene " + name);
  }
  ConvertStaticBodies(_bodies);
}

MapScene::~MapScene() {
  _bodies.Dispose();
}

std::vector<uint8_t> MapScene::Collision() const {
  return battle::CollisionSceneUtils::SerializeEntities(_bodies);
}

std::vector<uint8_t> MapScene::Navigation() const {
  AssetHandle<NavigationSettings> settings = Load<NavigationSettings>("Navigation/Agents");
  settings.Wait();
  if (!settings.IsSucceeded()) throw std::runtime_error("can't load Navigation/Agents");
  NavBuildResult result = BuildNavMesh(FindGround(_bodies), settings.Result()->Agents(), settings.Result()->CellSize());
  if (!result.error.empty()) throw std::runtime_error(result.error);
  // The bytes are a member of a local object, so without the move they would be copied.
  return std::move(result.bytes);
}

// The exit code is 2 for a wrong number of arguments, 1 if loading, computing or writing fails,
// and 0 once the file is written.
int RunMapTool(int argc, char** argv, const char* file, std::vector<uint8_t> (MapScene::*make)() const) {
  if (argc != 2) {
    std::fprintf(stderr, "%s SCENE, as in Scenes/Depot\n", argv[0]);
    return 2;
  }
  try {
    RegisterTypes(TypeRegistry::Shared());
    const MapScene map(argv[1]);
    const std::vector<uint8_t> bytes = (map.*make)();
    return ReplaceFileIn(PackagedFolder(), std::string(argv[1]) + '/' + file, bytes) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}

}  // namespace app
