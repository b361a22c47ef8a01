#pragma once

#include "battle/rules/character/HeldItemVisuals.h"
#include "engine/entity/System.h"

namespace battle {

// Connects characters with their figures: the animators, the hit boxes, and the items in the hands.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

  const HeldItemVisuals& HeldItems() const { return _heldItems; }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newFigures;
  engine::EntityQuery _figures;
  HeldItemVisuals _heldItems;
};

}  // namespace battle
