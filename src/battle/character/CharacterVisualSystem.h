#pragma once

#include "battle/character/HeldItemVisuals.h"
#include "battle/scene/EntityVisuals.h"
#include "engine/entity/System.h"

namespace battle {

// Clients that show something: gives every character the figure that its item names, and has it
// move as the character does.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Request(engine::Entity character);

  engine::EntityQuery _newCharacters;
  EntityVisuals _figures;
  HeldItemVisuals _heldItems;  // goes first: they are parts of the figures
};

}  // namespace battle
