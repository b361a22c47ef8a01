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

// The virtual gamepad and mouse, which controls on the screen drive, are always there.
enum class InputDevice : uint8_t { Keyboard, Mouse, Gamepad, Touchscreen };

enum class MouseButton : uint8_t { Left, Right, Middle };

enum class TouchPhase : uint8_t { Began, Moved, Stationary, Ended };

// A finger on the screen, from the frame of its first touch to that in which it is lifted.
struct TouchPoint {
  int id = 0;  // 0 for the first finger
  TouchPhase phase = TouchPhase::Began;
  Vec2 position;  // pixels from the bottom left
  Vec2 delta;     // since the frame before
};

// A press, movement or release of a finger or mouse button, as the user interface gets it.
struct PointerChange {
  enum class Kind : uint8_t { Press, Move, Release };

  Kind kind;
  int id;  // of the finger; -1, -2 and -3 for the left, right and middle button of the mouse
  Vec2 position;
};

// Everything that the player can touch, whether there or not. Back ends, on-screen controls and tests send what
// happens; what it comes to is shown in step 2 of a frame, and then the input actions are worked out. There is one,
// made at start-up; a dedicated server has none.
//
// Controls are named by paths: "<Keyboard>/w", "<Keyboard>/leftShift", "<Keyboard>/numpad0", "<Mouse>/leftButton",
// "<Mouse>/delta", "<VirtualMouse>/delta", "<Gamepad>/leftStick", "<Gamepad>/rightTrigger", "<Gamepad>/buttonSouth",
// "<Gamepad>/dpad/up". Devices.cpp has them all.
class InputDevices {
 public:
  // The newest one. Throws when there is none.
  static InputDevices& Current();

  explicit InputDevices(FrameHost& frames);
  InputDevices(const InputDevices&) = delete;
  InputDevices& operator=(const InputDevices&) = delete;

  bool IsPresent(InputDevice device) const { return _isPresent[static_cast<size_t>(device)]; }
  void SetPresent(InputDevice device, bool present) { _isPresent[static_cast<size_t>(device)] = present; }

  // Null for a path that names nothing. "<Gamepad>" is the real one.
  InputControl* Find(std::string_view path);
  // Where a control on the screen sends its values: "<Gamepad>" is the virtual one.
  InputControl* FindVirtual(std::string_view path);

  // In the order in which they came down.
  std::span<const TouchPoint> Touches() const { return _touches; }
  // Whether a finger or the left or right mouse button went down or up in this frame.
  bool WasPointerPressedOrReleased() const;

  // Since the last frame's input step, in order. While the cursor is locked the mouse makes none.
  std::span<const PointerChange> PointerChanges() const { return _pointerChanges; }

  // --- What happens; positions are pixels from the bottom left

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
  std::array<bool, 3> _isPointing = {};      // the mouse buttons whose press the user interface was told
  std::vector<InputActionSet*> _actionSets;  // null for one that has ended
  Subscription _step;
  Newest<InputDevices> _newest{this};
};

}  // namespace engine
