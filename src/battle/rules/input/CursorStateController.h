#pragma once

#include "engine/scene/Component.h"

namespace battle {

// Locks the mouse cursor while the player looks around with the mouse, and frees it for the user interface. Escape also
// frees the cursor, until the player clicks into the game. Disables itself on devices without mouse and keyboard.
class CursorStateController final : public engine::Component {
 public:
  ENGINE_TYPE(CursorStateController)
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  bool IsCursorLocked() const { return _isLocked; }
  // Whether the user interface uses the cursor. With false the cursor returns to the state that it had before.
  void FrontendIsActive(bool value);
  // Whether the cursor gets locked as soon as the user interface no longer uses it.
  bool ReturnsToLock() const { return _previousState; }
  void SetLockCursorOnStart(bool value) { _lockCursorOnStart = value; }
  void SetLockCursor(bool value);  // changes the cursor at once

 private:
  bool _lockCursor = true;
  bool _lockCursorOnStart = true;
  bool _frontendIsActive = false;
  bool _wasFrontendActive = false;  // in the frame before
  bool _previousState = false;      // see ReturnsToLock
  bool _isLocked = false;
  bool _isScreensClick = false;  // the left button was pressed while the user interface used the cursor
};

}  // namespace battle
