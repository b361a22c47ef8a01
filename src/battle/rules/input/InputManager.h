#pragma once

#include <functional>

#include "battle/rules/input/InputActions.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// A client's input actions, with the bindings of this device's control scheme. Ask an action itself whether its button
// was pressed in this frame.
class InputManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Enables all actions. They are disabled when the InputManager ends.
  explicit InputManager(std::function<bool()> isTutorial);

  battle::InputActions& InputActions() { return _inputActions; }

  bool IsDesktopSchemeEnabled() const;
  // Whether the cursor has to be locked: the player looks around with a mouse, which would leave the window.
  bool IsRequireCursorLock() const;
  // Enables the actions for firing and looking around. Does nothing in the tutorial, which enables them itself.
  void SetMouseActionsEnabled(bool value);

 private:
  const engine::ControlScheme& ChooseScheme() const;

  const std::function<bool()> _isTutorial;
  battle::InputActions _inputActions;
};

// Whether the button is held down, or the trigger pulled all the way.
inline bool GetButton(const engine::InputAction& action) {
  return action.Value() >= 1;
}

}  // namespace battle
