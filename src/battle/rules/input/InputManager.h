#pragma once

#include <functional>

#include "battle/rules/input/InputActions.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// A client's input: the actions, of which those of this device's control scheme work. Whether a button was pressed in
// this frame the action itself tells.
class InputManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Everything works at once, up to the end of this object.
  explicit InputManager(std::function<bool()> isTutorial);

  battle::InputActions& InputActions() { return _inputActions; }

  bool IsDesktopSchemeEnabled() const;
  // Whether the player looks around with a mouse, which would leave the window.
  bool IsRequireCursorLock() const;
  // Of firing and looking around. Nothing in the tutorial, which does so itself.
  void SetMouseActionsEnabled(bool value);

 private:
  const engine::ControlScheme& ChooseScheme() const;

  const std::function<bool()> _isTutorial;
  battle::InputActions _inputActions;
};

// Held down, triggers as far as they go.
inline bool GetButton(const engine::InputAction& action) {
  return action.Value() >= 1;
}

}  // namespace battle
