#pragma once

#include <span>
#include <string>

#include "engine/scene/Component.h"

namespace battle {

// Every map has one, on a root of its scene: gives the worlds of the battle, which are there before the map, its solid
// ground and walls.
class CollisionSceneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(CollisionSceneAuthoring)
  static constexpr const char* kCollisionSceneGeneratedName = "_CollisionScene [Generated]";

  void OnCreate() override;

  // A content check: logs an Error for each collision scene that isn't where or what it has to be.
  static void Validate(const std::string& file, std::span<engine::SceneObject* const> roots);

 private:
  std::string _collisionScenePath;  // the address of the file that build_collision makes
};

}  // namespace battle
