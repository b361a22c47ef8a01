#pragma once

#include "engine/base/Newest.h"

namespace engine {

// The mouse cursor. A locked cursor doesn't move, and only the movement of the mouse is reported. There is always one
// cursor; without a window it is an object of this base class.
class Cursor {
 public:
  // The newest cursor.
  static Cursor& Current();

  Cursor() = default;
  Cursor(const Cursor&) = delete;
  Cursor& operator=(const Cursor&) = delete;
  virtual ~Cursor() = default;

  // The actual state: when the window loses the focus, the cursor is unlocked and shown.
  bool IsLocked() const { return _isLocked; }
  bool IsVisible() const { return _isVisible; }
  void SetLocked(bool locked) { Set(locked, _isVisible); }
  void SetVisible(bool visible) { Set(_isLocked, visible); }

  // Called when the window loses the focus, and by tests.
  void Free() { Set(false, true); }

 protected:
  // Changes the system's cursor; false when the system refuses, for example without the focus.
  virtual bool Apply(bool locked, bool visible);

 private:
  void Set(bool locked, bool visible);

  bool _isLocked = false;
  bool _isVisible = true;
  Newest<Cursor> _newest{this};
};

}  // namespace engine
