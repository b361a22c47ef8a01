/*
 * Decides in each update whether the mouse cursor is locked, from the keyboard, the mouse and the
 * flag set through FrontendIsActive. That call only records the change; the next OnUpdate locks or
 * frees the cursor. SetLockCursor is the one place that touches the engine's cursor, which keeps
 * _isLocked in step with what was last asked for.
 */
#include "battle/rules/input/CursorStateController.h"

#include <utility>

#include "engine/input/Cursor.h"
#include "engine/input/Devices.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CursorStateController::Describe(engine::TypeBuilder<CursorStateController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_lockCursor", &CursorStateController::_lockCursor);
  t.Field("_lockCursorOnStart", &CursorStateController::_lockCursorOnStart);
}

void CursorStateController::OnStart() {
  if (_lockCursorOnStart) SetLockCursor(true);
}

void CursorStateController::OnDestroy() {
  SetLockCursor(false);
}

void CursorStateController::OnUpdate() {
  engine::InputDevices& devices = engine::InputDevices::Current();
  if (!devices.IsPresent(engine::InputDevice::Mouse) || !devices.IsPresent(engine::InputDevice::Keyboard)) {
    SetEnabled(false);
    return;
  }
  if (!_lockCursor) {
    SetEnabled(false);
    SetLockCursor(false);
    return;
  }
  // A click that began on a screen isn't meant for the world when the screen closes, which can be in the same frame.
  const bool isHeld = devices.Find("<Mouse>/leftButton")->IsPressed();
  const bool wasFrontendActive = std::exchange(_wasFrontendActive, _frontendIsActive);
  // Stays true until the button is released: pressed on a screen that then closes, a held button
  // doesn't lock the cursor, but the next press does.
  _isScreensClick = isHeld && (_isScreensClick || wasFrontendActive || _frontendIsActive);
  if (!_frontendIsActive) {
    const engine::Cursor& cursor = engine::Cursor::Current();
    // The cursor was freed or shown by something other than this class, so it is locked again.
    const bool hasLostFocus = _isLocked && (!cursor.IsLocked() || cursor.IsVisible());
    const bool isClicked =
        isHeld && !_isScreensClick && !devices.Find("<Keyboard>/leftCtrl")->IsPressed() && !_isLocked;
    if (_previousState || hasLostFocus || isClicked) SetLockCursor(true);
    _previousState = false;
    // Without Escape the lock stays; with it, control falls through to the unlocking below.
    if (!devices.Find("<Keyboard>/escape")->WasPressed()) return;
  }
  if (_isLocked) SetLockCursor(false);
}

void CursorStateController::FrontendIsActive(bool value) {
  // Saves the state only on the change to true. A repeated true after OnUpdate has freed the
  // cursor would otherwise overwrite a saved lock with false.
  if (value && !_frontendIsActive) _previousState = _isLocked;
  _frontendIsActive = value;
}

void CursorStateController::SetLockCursor(bool value) {
  _isLocked = value;
  engine::Cursor::Current().SetLocked(value);
  engine::Cursor::Current().SetVisible(!value);
}

}  // namespace battle
