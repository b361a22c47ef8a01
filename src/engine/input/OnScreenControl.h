#pragma once

#include <string>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {

class InputControl;

// Base class of on-screen buttons, sticks and areas that replace a device's control: they send its values, and input
// actions work as with the real device. Disabling an on-screen control resets the device's control.
class OnScreenControl : public Component {
 public:
  ENGINE_TYPE(OnScreenControl)

  // The path of the device's control, such as "<Gamepad>/leftStick". Must not change while the component is enabled.
  virtual const std::string& ControlPath() const = 0;

  void OnEnable() override;
  void OnDisable() override;

 protected:
  // Does nothing while the component is disabled.
  void SendValue(float value) { SendValue(Vec2{value, 0}); }
  void SendValue(Vec2 value);

 private:
  InputControl* _control = nullptr;
};

}  // namespace engine
