#pragma once

#include "engine/scene/Component.h"

namespace battle {

// Holds the mouse cursor while the player looks around with the mouse, and frees it for the user interface. Escape
// frees it, too, until the player clicks into the game. Without mouse and keyboard it disables itself.
class CursorStateController final : public engine::Component {
 public:
  ENGINE_TYPE(CursorStateController)
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

  bool IsCursorLocked() const { return _isLocked; }
  // Whether the pointer belongs to the user interface. Afterwards the cursor is as it was before.
  void FrontendIsActive(bool value);
  void SetLockCursorOnStart(bool value) { _lockCursorOnStart = value; }
  void SetLockCursor(bool value);  // at once

 private:
  bool _lockCursor = true;
  bool _lockCursorOnStart = true;
  bool _frontendIsActive = false;
  bool _previousState = false;  // to be locked again
  bool _isLocked = false;
};

}  // namespace battle
