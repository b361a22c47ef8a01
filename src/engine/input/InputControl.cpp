#include "engine/input/InputControl.h"

#include <utility>

namespace engine {

namespace {

uint32_t lastPress = 0;

}  // namespace

uint32_t InputControl::LastPress() {
  return lastPress;
}

void InputControl::Send(Vec2 value) {
  if (_isDelta) {
    _sent += value;
    return;
  }
  const bool isPressed = IsPressed(value);
  if (isPressed != IsPressed(_sent)) {
    // Of several presses and releases in a frame, this frame shows the first; the last value follows in the next one.
    if (_turns++ == 1) {
      _turn = _sent;
      _turnPress = _press;
    }
    if (isPressed) _press = ++lastPress;
  }
  _sent = value;
}

void InputControl::Show() {
  _previous = _value;
  if (_isDelta) {
    _value = std::exchange(_sent, {});
  } else if (_turns > 1) {
    _value = _turn;
    _shownPress = _turnPress;
    _turns = IsPressed(_sent) != IsPressed(_turn);
  } else {
    _value = _sent;
    _shownPress = _press;
    _turns = 0;
  }
}

}  // namespace engine
