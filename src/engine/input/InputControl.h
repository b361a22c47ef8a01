#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Types.h"

namespace engine {

// A key, button, axis or stick of a device. What is sent to it shows from the frame's input step on and stays until
// something else is sent; of a delta, such as the mouse's movement, the frame shows the sum, and the next one 0.
//
// A button that was pressed and let go within one frame is shown pressed in this frame and released in the next, so
// that nobody misses it.
class InputControl {
 public:
  static constexpr float kPressPoint = 0.5f;  // from here on it counts as pressed

  InputControl(std::string path, bool isDelta) : _path(std::move(path)), _isDelta(isDelta) {}
  InputControl(const InputControl&) = delete;
  InputControl& operator=(const InputControl&) = delete;

  const std::string& Path() const { return _path; }

  Vec2 Value() const { return _value; }  // buttons and axes have only x
  bool IsPressed() const { return IsPressed(_value); }
  bool WasPressed() const { return IsPressed() && !IsPressed(_previous); }  // in this frame
  bool WasReleased() const { return !IsPressed() && IsPressed(_previous); }
  // When it was pressed last, as a number that grows with every press of any control.
  uint32_t PressNumber() const { return _shownPress; }
  static uint32_t LastPress();  // the newest number, shown or not

  void Send(Vec2 value);
  void Send(float value) { Send(Vec2{value, 0}); }

 private:
  friend class InputDevices;

  static bool IsPressed(Vec2 value) { return value.x * value.x + value.y * value.y >= kPressPoint * kPressPoint; }
  void Show();

  std::string _path;
  bool _isDelta;
  Vec2 _value, _previous;
  Vec2 _sent;               // the last, or the sum
  Vec2 _turn;               // what comes first when it was pressed and let go, or the other way round
  uint8_t _turns = 0;       // how often it went over the press point since it was shown
  uint32_t _press = 0;      // of _sent
  uint32_t _turnPress = 0;  // of _turn
  uint32_t _shownPress = 0;
};

}  // namespace engine
