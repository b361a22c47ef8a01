#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class InputAction;
}

namespace ui {

class ButtonController;

// Lets a key press a button. UiManager asks the key buttons of all screens, those in front first.
class KeyButton final : public engine::Component {
 public:
  ENGINE_TYPE(KeyButton)

  // Clicks the button if this is its action, and nothing hides or covers the button. Returns true also for a button
  // that waits or is greyed out: the key isn't meant for the buttons behind it.
  bool TryPress(const engine::InputAction& action) const;

 private:
  std::string _action;  // one of the map "GameplayUI": "Close" or "Confirm"
  engine::Ref<ButtonController> _button;
};

}  // namespace ui
