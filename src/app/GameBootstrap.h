#pragma once

#include <memory>

#include "app/Configuration.h"
#include "app/GameEntry.h"
#include "app/Stage.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/entity/Worlds.h"

namespace engine {
class Backend;
class InputDevices;
}  // namespace engine

namespace app {

// The single objects of the running program, from the start hook to the last frame. Clients have a window if the
// machine has a screen.
class GameBootstrap {
 public:
  static constexpr std::string_view kDefaultWorldName = "Default World";

  // Begins the game, then loads the first scene. Throws if either fails.
  explicit GameBootstrap(engine::FrameHost& frames);
  ~GameBootstrap();

 private:
  Configuration _configuration;
  std::unique_ptr<engine::Backend> _backend;       // null on servers
  std::unique_ptr<engine::InputDevices> _devices;  // the devices of a server, which get no input
  engine::AssetService _assets;
  Stage _stage;
  engine::Subscription _worldUpdates;
  engine::WorldRef _defaultWorld;  // the world of entities that belong to no game loop
  GameEntry _gameEntry;
};

}  // namespace app
