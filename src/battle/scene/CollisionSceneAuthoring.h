#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace battle {

// Every map has one: gives the worlds of the battle, which are there before the map, its solid ground and walls.
class CollisionSceneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(CollisionSceneAuthoring)
  void OnCreate() override;

 private:
  std::string _collisionScenePath;  // of the file that build_collision makes
};

}  // namespace battle
