#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Types.h"

namespace engine {

// A key, button, axis or stick of a device. A sent value is visible from the frame's input step on, until another one
// is sent. For deltas, such as the mouse's movement, a frame has the sum of its values, and the next starts at 0.
//
// A button that was pressed and released within one frame counts as pressed in this frame and as released in the next,
// so that no press is missed.
class InputControl {
 public:
  static constexpr float kPressPoint = 0.5f;  // buttons with at least this value are pressed

  InputControl(std::string path, bool isDelta) : _path(std::move(path)), _isDelta(isDelta) {}
  InputControl(const InputControl&) = delete;
  InputControl& operator=(const InputControl&) = delete;

  const std::string& Path() const { return _path; }

  Vec2 Value() const { return _value; }  // buttons and axes only use x
  bool IsPressed() const { return IsPressed(_value); }
  bool WasPressed() const { return IsPressed() && !IsPressed(_previous); }  // in this frame
  bool WasReleased() const { return !IsPressed() && IsPressed(_previous); }
  // The number of the last press. It increases with every press of any control.
  uint32_t PressNumber() const { return _shownPress; }
  static uint32_t LastPress();  // the newest number, even if the press isn't visible yet

  void Send(Vec2 value);
  void Send(float value) { Send(Vec2{value, 0}); }

 private:
  friend class InputDevices;

  static bool IsPressed(Vec2 value) { return value.x * value.x + value.y * value.y >= kPressPoint * kPressPoint; }
  void Show();

  std::string _path;
  bool _isDelta;
  Vec2 _value, _previous;
  Vec2 _sent;               // the last value; the sum for deltas
  Vec2 _turn;               // shown before _sent, when a button was pressed and released in one frame
  uint8_t _turns = 0;       // how often the value has crossed the press point in this frame
  uint32_t _press = 0;      // the press number of _sent
  uint32_t _turnPress = 0;  // the press number of _turn
  uint32_t _shownPress = 0;
};

}  // namespace engine
