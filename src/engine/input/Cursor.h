#pragma once

#include "engine/base/Newest.h"

namespace engine {

// The mouse cursor. Locked, it stays where it is, and only the mouse's movement counts. There is always one; this class
// itself stands for it where there is no window.
class Cursor {
 public:
  // The newest one.
  static Cursor& Current();

  Cursor() = default;
  Cursor(const Cursor&) = delete;
  Cursor& operator=(const Cursor&) = delete;
  virtual ~Cursor() = default;

  // As it really is: a window that loses the focus frees and shows the cursor by itself.
  bool IsLocked() const { return _isLocked; }
  bool IsVisible() const { return _isVisible; }
  void SetLocked(bool locked) { Set(locked, _isVisible); }
  void SetVisible(bool visible) { Set(_isLocked, visible); }

  // For the window, and for tests: the focus is lost.
  void Free() { Set(false, true); }

 protected:
  // Does so; false when the system refuses, for example without the focus.
  virtual bool Apply(bool locked, bool visible);

 private:
  void Set(bool locked, bool visible);

  bool _isLocked = false;
  bool _isVisible = true;
  Newest<Cursor> _newest{this};
};

}  // namespace engine
