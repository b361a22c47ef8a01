#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/process/FrameHost.h"
#include "engine/render/NullRenderer.h"
#include "engine/scene/SceneHost.h"

namespace engine {
class World;
}

namespace app {

// A map's scene, loaded without pictures, and the files that are worked out of it ahead of time. These lie in the
// folder of its name: "Scenes/Depot" stands for Scenes/Depot.scene and has Scenes/Depot/Navigation.nav. For tools,
// which make them, and for tests.
class MapScene {
 public:
  static constexpr const char* kCollisionFile = "Collision.world";
  static constexpr const char* kNavigationFile = "Navigation.nav";

  // Throws when the scene can't be loaded.
  explicit MapScene(const std::string& name);
  ~MapScene();

  // Its static bodies, for CollisionSceneAuthoring.
  std::vector<uint8_t> Collision() const;
  // Where each kind of walker of "Navigation/Agents" can go, for NavMesh. Throws when no mesh can be made.
  std::vector<uint8_t> Navigation() const;

 private:
  engine::FrameHost _frames;
  engine::NullRenderer _renderer;
  engine::AssetService _assets;
  engine::SceneHost _scenes;
  engine::World& _bodies;
};

// The whole of a tool that makes one of the files for the scene that its only argument names.
int RunMapTool(int argc, char** argv, const char* file, std::vector<uint8_t> (MapScene::*make)() const);

}  // namespace app
