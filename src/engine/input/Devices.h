#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/input/InputControl.h"

namespace engine {

class FrameHost;
class InputActionSet;

// The devices also include a virtual gamepad and a virtual mouse, which controls on the screen use.
enum class InputDevice : uint8_t { Keyboard, Mouse, Gamepad, Touchscreen };

enum class MouseButton : uint8_t { Left, Right, Middle };

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended };

// A finger on the screen, from the frame of its first touch to the frame in which it is lifted.
struct TouchPoint {
  int id = 0;  // 0 for the first finger
  TouchPhase phase = TouchPhase::Began;
  Vec2 position;  // in pixels from the bottom left
  Vec2 delta;     // since the previous frame
};

// A press, movement or release of a finger or mouse button, for the user interface.
struct PointerChange {
  enum class Kind : uint8_t { Press, Move, Release };

  Kind kind;
  int id;  // the finger's id; -1, -2 and -3 for the left, right and middle mouse button
  Vec2 position;
};

// All input devices, whether they exist or not. Backends, on-screen controls and tests send input events; step 2 of a
// frame applies the events and then updates the input actions. There is one object, made at start-up; a dedicated
// server has none.
//
// Controls have paths: "<Keyboard>/w", "<Keyboard>/leftShift", "<Keyboard>/numpad0", "<Mouse>/leftButton",
// "<Mouse>/delta", "<VirtualMouse>/delta", "<Gamepad>/leftStick", "<Gamepad>/rightTrigger", "<Gamepad>/buttonSouth",
// "<Gamepad>/dpad/up". Devices.cpp lists all of them.
class InputDevices {
 public:
  // The newest object. Throws when there is none.
  static InputDevices& Current();

  explicit InputDevices(FrameHost& frames);
  InputDevices(const InputDevices&) = delete;
  InputDevices& operator=(const InputDevices&) = delete;

  bool IsPresent(InputDevice device) const { return _isPresent[static_cast<size_t>(device)]; }
  void SetPresent(InputDevice device, bool present) { _isPresent[static_cast<size_t>(device)] = present; }

  // Null for an unknown path. "<Gamepad>" means the real gamepad.
  InputControl* Find(std::string_view path);
  // The control to which an on-screen control sends its values: "<Gamepad>" means the virtual gamepad.
  InputControl* FindVirtual(std::string_view path);

  // Sorted by the time of the first touch.
  std::span<const TouchPoint> Touches() const { return _touches; }
  // Whether a finger or the left or right mouse button was pressed or released in this frame.
  bool WasPointerPressedOrReleased() const;

  // The changes since the input step of the previous frame, in order. A locked cursor causes none.
  std::span<const PointerChange> PointerChanges() const { return _pointerChanges; }

  // --- Input events. Positions are in pixels from the bottom left

  void MoveMouse(Vec2 position, Vec2 delta);
  void PressMouse(MouseButton button, bool isPressed, Vec2 position);
  void SendTouch(int id, TouchPhase phase, Vec2 position);

 private:
  friend class InputActionSet;

  struct TouchEvent {
    int id;
    TouchPhase phase;
    Vec2 position;
  };

  void Add(std::string_view device, std::initializer_list<std::string_view> names, bool areDeltas = false);
  void TellPointer(PointerChange::Kind kind, int id, Vec2 position) { _pointerChanges.push_back({kind, id, position}); }
  void Show();
  void ShowTouches();
  bool ShowTouch(const TouchEvent& event);

  std::deque<InputControl> _controls;
  std::array<InputControl*, 3> _mouseButtons;  // by MouseButton
  InputControl* _mousePosition;
  InputControl* _mouseDelta;
  std::array<bool, 4> _isPresent = {};
  std::vector<TouchPoint> _touches;
  std::vector<TouchEvent> _touchEvents;
  std::vector<PointerChange> _pointerChanges;
  std::array<bool, 3> _isPointing = {};      // the mouse buttons whose press was reported to the user interface
  std::vector<InputActionSet*> _actionSets;  // null for a destroyed set
  Subscription _step;
  Newest<InputDevices> _newest{this};
};

}  // namespace engine
