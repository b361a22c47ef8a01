#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

// What the map of the tutorial has and others haven't.
namespace battle {

// Its object is hidden until the quest shows it.
class TutorialActivatedObject final : public engine::Component {
 public:
  ENGINE_TYPE(TutorialActivatedObject)
  int32_t Id() const { return _id; }

 private:
  int32_t _id = 0;
};

// On one of the cubes that the player looks at to get used to turning.
struct TutorialCubeForLookingAt {
  int32_t Id = 0;  // its turn, from 0 to 3
};
// The object has a collider that the eyes meet, and a companion.
class TutorialCubeForLookingAtAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(TutorialCubeForLookingAtAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t Id = 0;
};

// On the one thing that keeps the player from the pistol until he stands before it.
struct PistolBlockingShapeTag {};
class PistolBlockingShapeTagAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(PistolBlockingShapeTagAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

}  // namespace battle
