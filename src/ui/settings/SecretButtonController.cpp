/*
 * Turns a long press into a single callback. OnPointer notes when the press began, and OnUpdate
 * compares that time with the clock until the press has lasted long enough or was ended.
 */
#include "ui/settings/SecretButtonController.h"

#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void SecretButtonController::Describe(engine::TypeBuilder<SecretButtonController>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>().Mark(engine::Steps::kUpdate);
  t.Field("_discardWhenDrag", &SecretButtonController::_discardWhenDrag);
  t.Field("_targetPressTime", &SecretButtonController::_targetPressTime);
}

engine::PointerKinds SecretButtonController::Handles() const {
  // Drags are requested even when they don't end the press, so that OnPointer can pass them on.
  return engine::Pointer::Press | engine::Pointer::Release | engine::Pointer::AnyDrag;
}

void SecretButtonController::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  if (engine::SceneObject* parent = Parent()) engine::SendUp(*parent, kind, e);
  if (kind == engine::Pointer::Press) {
    _isPressed = true;
    _lastEvent = engine::FrameClock::Get().SinceSceneLoad();
  } else if (kind == engine::Pointer::Release || (kind == engine::Pointer::Drag && _discardWhenDrag)) {
    _isPressed = false;
  }
}

void SecretButtonController::OnUpdate() {
  if (!_isPressed || engine::FrameClock::Get().SinceSceneLoad() - _lastEvent < _targetPressTime) return;
  // Clearing the flag first makes a press fire once: begun at 12.0 with a target of 5, it fires in
  // the first update from 17.0 on, then waits for a new press.
  _isPressed = false;
  if (_callback) _callback();
}

}  // namespace ui
