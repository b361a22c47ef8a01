#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

// Components that only the map of the tutorial uses.
namespace battle {

// Hides its object until the tutorial's quest shows it.
class TutorialActivatedObject final : public engine::Component {
 public:
  ENGINE_TYPE(TutorialActivatedObject)
  int32_t Id() const { return _id; }

 private:
  int32_t _id = 0;
};

// On one of the cubes at which the player learns to look around.
struct TutorialCubeForLookingAt {
  int32_t Id = 0;  // 0 to 3, in the order in which they are shown
};
// The object needs a companion, and a collider for the player's view.
class TutorialCubeForLookingAtAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(TutorialCubeForLookingAtAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t Id = 0;
};

// On the shape that keeps the player away from the pistol until the player stands in front of it.
struct PistolBlockingShapeTag {};
class PistolBlockingShapeTagAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(PistolBlockingShapeTagAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
