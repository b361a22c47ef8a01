#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/input/OnScreenControl.h"
#include "engine/scene/Ref.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class RectTransform;
}

// The controls on a touch screen. Each sends its state to the control that its path names, so that the input actions
// see a gamepad and a mouse. Lengths are in units of the canvas.
namespace battle {

class JoystickOverloadSwitchController;

class TouchControl : public engine::OnScreenControl, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(TouchControl)
  const std::string& ControlPath() const override { return _controlPath; }
  engine::PointerKinds Handles() const override;

 private:
  std::string _controlPath;
};

// A stick that appears where the finger touches the screen.
class JoystickController final : public TouchControl {
 public:
  ENGINE_TYPE(JoystickController)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnDisable() override;

  // While it isn't allowed, touches do nothing.
  void SetVisible(bool allowed) { SetEnabled(allowed); }
  // Allows or forbids to sprint with the stick.
  void SetOverloadSwitchControllerActive(bool active) const;
  std::function<void(engine::PointerEvent&)> OnPointerDownAction;  // called when a finger takes the stick; may be empty

 private:
  void Show(bool isVisible);

  int32_t _movementRange = 0;  // how far the stick can be moved
  engine::Ref<engine::RectTransform> _backgroundTransform;
  engine::Ref<engine::RectTransform> _stickTransform;                               // child of the background
  engine::Ref<JoystickOverloadSwitchController> _joystickOverloadSwitchController;  // by default the one beside it

  engine::Vec2 _inputCenterPosition;
  int _pointerId = 0;
  bool _isVisible = false;
};

// Beside a joystick: a button that is pressed while the finger is far from the centre, in a direction within the range.
class JoystickOverloadSwitchController final : public TouchControl {
 public:
  ENGINE_TYPE(JoystickOverloadSwitchController)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnDisable() override;

 private:
  float _minOverloadDistance = 0;
  engine::Vec2 _sensitiveAngleRange;  // degrees, from the right against the clock, -180 to 180

  engine::Vec2 _startPosition;
  int _pointerId = -1;
};

// Turns the view by the movement of the finger. With several fingers only the newest one counts.
class TouchAreaController final : public TouchControl {
 public:
  ENGINE_TYPE(TouchAreaController)
  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnDisable() override;

 private:
  float _defaultScreenSize = 5.8f;  // inches; on smaller screens the view turns less
  int32_t _defaultDpi = 458;        // for screens that don't report their DPI
  float _anglePerInch = 70;

  float _anglePerPixel = 0;
  std::vector<int> _pointerIds;
};

}  // namespace battle
