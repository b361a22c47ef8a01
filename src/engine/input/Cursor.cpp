#include "engine/input/Cursor.h"

#include <utility>

namespace engine {

namespace {

Cursor* current = nullptr;

}  // namespace

Cursor& Cursor::Current() {
  if (!current) static Cursor none;  // enters itself, below all that come
  return *current;
}

Cursor::Cursor() : _previous(std::exchange(current, this)) {}
Cursor::~Cursor() {
  current = _previous;
}

bool Cursor::Apply(bool, bool) {
  return true;
}

void Cursor::Set(bool locked, bool visible) {
  if ((locked == _isLocked && visible == _isVisible) || !Apply(locked, visible)) return;
  _isLocked = locked;
  _isVisible = visible;
}

}  // namespace engine
