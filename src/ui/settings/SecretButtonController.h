#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace ui {

// An invisible button for testers, which has to be held for a while. Passes all pointer events on to the objects that
// contain it.
class SecretButtonController final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(SecretButtonController)

  // The function is called once for each press that lasts long enough.
  void SetCallback(std::function<void()> callback) { _callback = std::move(callback); }

  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnEnable() override { _isPressed = false; }
  void OnUpdate() override;

 private:
  bool _discardWhenDrag = false;  // ends the press when the pointer moves
  float _targetPressTime = 5;     // seconds
  bool _isPressed = false;
  double _lastEvent = 0;  // when the button was pressed, in seconds since the scene was loaded
  std::function<void()> _callback;
};

}  // namespace ui
