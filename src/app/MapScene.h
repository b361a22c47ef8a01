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

// A map's scene, loaded without pictures, and the files that tools compute from the scene. These files lie in the
// folder with the scene's name: "Scenes/Depot" stands for Scenes/Depot.scene and has Scenes/Depot/Navigation.nav. For
// these tools and for tests.
class MapScene {
 public:
  static constexpr const char* kCollisionFile = "Collision.world";
  static constexpr const char* kNavigationFile = "Navigation.nav";

  // Throws if the scene can't be loaded.
  explicit MapScene(const std::string& name);
  ~MapScene();

  // The scene's static bodies, in the format of CollisionSceneAuthoring.
  std::vector<uint8_t> Collision() const;
  // The walkable areas of each agent type in "Navigation/Agents", in the format of NavMesh. Throws if there is no mesh.
  std::vector<uint8_t> Navigation() const;

 private:
  engine::FrameHost _frames;
  engine::NullRenderer _renderer;
  engine::AssetService _assets;
  engine::SceneHost _scenes;
  engine::World& _bodies;
};

// The main function of a tool that computes one file for a scene. The tool's only argument is the scene's name.
int RunMapTool(int argc, char** argv, const char* file, std::vector<uint8_t> (MapScene::*make)() const);

}  // namespace app
