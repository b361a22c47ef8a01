/*
 * Keeps the cursor's state and hands changes to the system first.
 */
#include "engine/input/Cursor.h"

namespace engine {

Cursor& Cursor::Current() {
  if (!Newest<Cursor>::Get()) static Cursor none;  // registers itself; later cursors replace it
  return *Newest<Cursor>::Get();
}

bool Cursor::Apply(bool, bool) {
  return true;
}

void Cursor::Set(bool locked, bool visible) {
  // A refused change leaves both flags as they were.
  if ((locked == _isLocked && visible == _isVisible) || !Apply(locked, visible)) return;
  _isLocked = locked;
  _isVisible = visible;
}

}  // namespace engine
