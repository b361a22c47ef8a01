#pragma once

#include <string>
#include <vector>

#include "engine/input/OnScreenControl.h"
#include "engine/scene/Ref.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class RectTransform;
}

// What the player steers with on a touch screen. Each sends to the control that its path names, so that the input
// actions see a gamepad and a mouse. Lengths are in units of the canvas.
namespace battle {

class TouchControl : public engine::OnScreenControl, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(TouchControl)
  const std::string& ControlPath() const override { return _controlPath; }
  engine::PointerKinds Handles() const override;

 private:
  std::string _controlPath;
};

// A stick that appears where the finger comes down.
class JoystickController final : public TouchControl {
 public:
  ENGINE_TYPE(JoystickController)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnDisable() override;

 private:
  void Show(bool isVisible);

  int32_t _movementRange = 0;  // of the stick
  engine::Ref<engine::RectTransform> _backgroundTransform;
  engine::Ref<engine::RectTransform> _stickTransform;  // inside it

  engine::Vec2 _inputCenterPosition;
  int _pointerId = 0;
  bool _isVisible = false;
};

// Beside a joystick: a button that is pressed as long as the finger is far out in some direction.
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

// Turns the view by as much as the finger moves. Of several fingers the newest counts.
class TouchAreaController final : public TouchControl {
 public:
  ENGINE_TYPE(TouchAreaController)
  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnDisable() override;

 private:
  float _defaultScreenSize = 5.8f;  // inches; on smaller screens the view turns less
  int32_t _defaultDpi = 458;        // of screens that don't tell
  float _anglePerInch = 70;

  float _anglePerPixel = 0;
  std::vector<int> _pointerIds;
};

class OnScreenButtonController final : public TouchControl {
 public:
  ENGINE_TYPE(OnScreenButtonController)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
};

}  // namespace battle
