#pragma once

#include "battle/character/HeldItemVisuals.h"
#include "battle/scene/EntityVisuals.h"
#include "engine/entity/System.h"

namespace battle {

// Gives every character the figure that its item names, and has it move as the character does. Shots hit the figure's
// parts: battle servers, too, have this system, which they add by hand, and figures that nobody sees.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Request(engine::Entity character);
  void Complete(engine::Entity character, engine::SceneObject& figure);

  engine::EntityQuery _newCharacters;
  EntityVisuals _figures;
  HeldItemVisuals _heldItems;  // goes first: they are parts of the figures
};

}  // namespace battle
