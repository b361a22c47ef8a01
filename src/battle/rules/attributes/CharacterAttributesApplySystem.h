#pragma once

#include "engine/entity/System.h"

namespace battle {

// Has the steps of characters sound as loud, and as far, as their attributes say.
class CharacterAttributesApplySystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterAttributesApplySystem)
  static void Place(engine::SystemPlace& p);

 private:
  // On characters: the AttributesChangedTick that their figure knows.
  struct AttributesAppliedTick {
    uint32_t Value = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
