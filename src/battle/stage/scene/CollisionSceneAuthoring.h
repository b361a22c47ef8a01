#pragma once

#include <span>
#include <string>

#include "battle/stage/scene/WorldPart.h"

namespace battle {

// On a root of every map's scene: loads the map's static collision, such as ground and walls, into the worlds of the
// battle, which exist before the map.
class CollisionSceneAuthoring final : public WorldPart {
 public:
  ENGINE_TYPE(CollisionSceneAuthoring)
  static constexpr const char* kCollisionSceneGeneratedName = "_CollisionScene [Generated]";

  void OnCreate() override;

  // For check_templates: logs an error for each collision scene that is no root, was renamed or names no file.
  static void Validate(const std::string& file, std::span<engine::SceneObject* const> roots);

 private:
  bool IsFor(const engine::World& world) const override;
  void AddTo(engine::World& world) override;

  std::string _collisionScenePath;  // the address of the file that build_collision writes
};

}  // namespace battle
