#pragma once

#include "app/GameEntry.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/entity/Worlds.h"
#include "engine/scene/SceneHost.h"

namespace app {

// Everything that the running program has one of, from the start hook to the last frame.
class GameBootstrap {
 public:
  static constexpr std::string_view kDefaultWorldName = "Default World";

  // Begins the game, then loads the first scene.
  explicit GameBootstrap(engine::FrameHost& frames);
  ~GameBootstrap();

 private:
  engine::AssetService _assets;
  engine::SceneHost _scenes;
  engine::Subscription _worldUpdates;
  engine::WorldRef _defaultWorld;  // of entities that belong to no game loop
  GameEntry _gameEntry;
};

}  // namespace app
