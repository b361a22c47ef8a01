#pragma once

#include "engine/entity/System.h"

namespace battle {

// Connects characters with their figures: the animators, the hit boxes and the clothes.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newFigures;
  engine::EntityQuery _figures;
};

}  // namespace battle
