#pragma once

#include <string>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {

class InputControl;

// Base of buttons, sticks and areas on the screen that stand for a control of a device: they send its values, and the
// input actions see no difference. Disabling one resets its control.
class OnScreenControl : public Component {
 public:
  ENGINE_TYPE(OnScreenControl)

  // "<Gamepad>/leftStick", for example. Not changed while it is enabled.
  virtual const std::string& ControlPath() const = 0;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  // Nothing happens while it is disabled.
  void SendValue(float value) { SendValue(Vec2{value, 0}); }
  void SendValue(Vec2 value);

 private:
  InputControl* _control = nullptr;
};

}  // namespace engine
