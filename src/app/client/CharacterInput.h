#pragma once

#include "engine/entity/Worlds.h"
#include "engine/scene/Ref.h"

namespace battle {
class CursorStateController;
class InputManager;
}  // namespace battle

namespace app {

// Gives keys, mouse and touches either to the player's character or to the screens.
class CharacterInput {
 public:
  // With `locksCursor`, the mouse turns the character from the start. Otherwise the player has to click into the game.
  CharacterInput(battle::InputManager& input, engine::World& world, bool locksCursor);
  CharacterInput(const CharacterInput&) = delete;
  CharacterInput& operator=(const CharacterInput&) = delete;
  ~CharacterInput();

  // Call one of them in each frame.
  void GiveToCharacter();
  void GiveToScreens();

 private:
  void SetSampled(bool value) const;

  battle::InputManager& _input;
  const engine::WorldRef _world;
  engine::Ref<battle::CursorStateController> _cursor;  // on a scene object of its own; null without a mouse
};

}  // namespace app
