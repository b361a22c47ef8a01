#pragma once

#include "engine/entity/System.h"

namespace battle {

// Applies the attributes of characters to the loudness and the range of the sound of their steps.
class CharacterAttributesApplySystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterAttributesApplySystem)
  static void Place(engine::SystemPlace& p);

 private:
  // On characters: the AttributesChangedTick that was applied last to the character's figure.
  struct AttributesAppliedTick {
    uint32_t Value = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
