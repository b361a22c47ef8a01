/*
 * Collects the input that is sent during a frame and makes it visible at one point of the frame.
 * Values go to a fixed set of controls and touches to a queue, while presses, moves and releases
 * are also recorded as pointer changes. The step attached to the frame host first shows the
 * controls and touches and drops the old pointer changes, then updates the action sets, so that
 * actions read values already shown.
 */
#include "engine/input/Devices.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/input/Cursor.h"
#include "engine/input/InputActions.h"
#include "engine/process/FrameHost.h"

namespace engine {

namespace {

// Negative, so that a button can't be taken for a finger, whose ids start at 0: index 2 gives -3.
int PointerId(size_t mouseButton) {
  return -1 - static_cast<int>(mouseButton);
}

}  // namespace

InputDevices& InputDevices::Current() {
  if (InputDevices* newest = Newest<InputDevices>::Get()) return *newest;
  throw InvalidOperation("there are no input devices");
}

InputDevices::InputDevices(FrameHost& frames) {
  // A view of the loop variable is enough, because Add copies the name into the path.
  for (char key = 'a'; key <= 'z'; ++key) Add("<Keyboard>", {std::string_view(&key, 1)});
  for (char digit = '0'; digit <= '9'; ++digit) {
    Add("<Keyboard>", {std::string_view(&digit, 1)});
    Add("<Keyboard>", {"numpad" + std::string(1, digit)});
  }
  for (int i = 1; i <= 12; ++i) Add("<Keyboard>", {"f" + std::to_string(i)});
  Add("<Keyboard>", {"space",          "enter",        "tab",          "escape",      "backspace",  "delete",
                     "insert",         "home",         "end",          "pageUp",      "pageDown",   "upArrow",
                     "downArrow",      "leftArrow",    "rightArrow",   "leftShift",   "rightShift", "leftCtrl",
                     "rightCtrl",      "leftAlt",      "rightAlt",     "capsLock",    "backquote",  "minus",
                     "equals",         "leftBracket",  "rightBracket", "backslash",   "semicolon",  "quote",
                     "comma",          "period",       "slash",        "numpadEnter", "numpadPlus", "numpadMinus",
                     "numpadMultiply", "numpadDivide", "numpadPeriod"});
  Add("<Mouse>", {"leftButton", "rightButton", "middleButton", "position"});
  Add("<Mouse>", {"delta", "scroll"}, true);
  Add("<VirtualMouse>", {"leftButton", "rightButton", "middleButton", "position"});
  Add("<VirtualMouse>", {"delta", "scroll"}, true);
  for (const char* pad : {"<Gamepad>", "<VirtualGamepad>"})
    Add(pad, {"leftStick", "rightStick", "leftTrigger", "rightTrigger", "leftShoulder", "rightShoulder",
              "leftStickPress", "rightStickPress", "buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "dpad/up",
              "dpad/down", "dpad/left", "dpad/right", "start", "select"});
  // The order has to be that of MouseButton, which PressMouse uses as the index. The pointers stay
  // valid because a deque doesn't move its elements when it grows at the end.
  _mouseButtons = {Find("<Mouse>/leftButton"), Find("<Mouse>/rightButton"), Find("<Mouse>/middleButton")};
  _mousePosition = Find("<Mouse>/position");
  _mouseDelta = Find("<Mouse>/delta");

  _step = frames.Attach(FrameStep::InputActions, "input", [this] {
    Show();
    // Destroyed sets leave a null, which is removed only here, before the loop, so that no index
    // shifts while handlers run.
    std::erase(_actionSets, nullptr);
    // By index: handlers of actions may make and end sets.
    for (size_t i = 0; i < _actionSets.size(); ++i)
      if (_actionSets[i]) _actionSets[i]->Update();
  });
}

void InputDevices::Add(std::string_view device, std::initializer_list<std::string_view> names, bool areDeltas) {
  for (std::string_view name : names) _controls.emplace_back(std::string(device) + '/' + std::string(name), areDeltas);
}

InputControl* InputDevices::Find(std::string_view path) {
  const auto control = std::ranges::find(_controls, path, &InputControl::Path);
  return control == _controls.end() ? nullptr : &*control;
}

InputControl* InputDevices::FindVirtual(std::string_view path) {
  constexpr std::string_view kGamepad = "<Gamepad>";
  if (!path.starts_with(kGamepad)) return Find(path);
  // "<Gamepad>/start" becomes "<VirtualGamepad>/start".
  return Find("<VirtualGamepad>" + std::string(path.substr(kGamepad.size())));
}

bool InputDevices::WasPointerPressedOrReleased() const {
  const auto changed = [](const InputControl* button) { return button->WasPressed() || button->WasReleased(); };
  if (changed(_mouseButtons[0]) || changed(_mouseButtons[1])) return true;
  return !_touches.empty() &&
         (_touches.front().phase == TouchPhase::Began || _touches.front().phase == TouchPhase::Ended);
}

void InputDevices::MoveMouse(Vec2 position, Vec2 delta) {
  _mousePosition->Send(position);
  _mouseDelta->Send(delta);
  // The controls have their values by now, so actions still follow the mouse while the cursor is
  // locked.
  if (Cursor::Current().IsLocked()) return;
  // The left button's pointer also moves without a press, as needed for hovering; the others move
  // only while held.
  for (size_t i = 0; i < _isPointing.size(); ++i)
    if (i == 0 || _isPointing[i]) TellPointer(PointerChange::Kind::Move, PointerId(i), position);
}

void InputDevices::PressMouse(MouseButton button, bool isPressed, Vec2 position) {
  const auto i = static_cast<size_t>(button);
  _mouseButtons[i]->Send(isPressed ? 1.0f : 0.0f);
  // Skips repeated states and presses with a locked cursor. A release still passes if its press
  // was reported, so a lock in the middle of a click doesn't leave the user interface with a
  // button held.
  if (_isPointing[i] == isPressed || (isPressed && Cursor::Current().IsLocked())) return;
  _isPointing[i] = isPressed;
  TellPointer(isPressed ? PointerChange::Kind::Press : PointerChange::Kind::Release, PointerId(i), position);
}

void InputDevices::SendTouch(int id, TouchPhase phase, Vec2 position) {
  _touchEvents.push_back({id, phase, position});
  const auto kind = phase == TouchPhase::Began   ? PointerChange::Kind::Press
                    : phase == TouchPhase::Ended ? PointerChange::Kind::Release
                                                 : PointerChange::Kind::Move;
  TellPointer(kind, id, position);
}

void InputDevices::Show() {
  for (InputControl& control : _controls) control.Show();
  ShowTouches();
  // The user interface has to read the changes before this step of the frame, or they are lost.
  _pointerChanges.clear();
}

void InputDevices::ShowTouches() {
  // A lifted finger has been visible for one frame by now.
  std::erase_if(_touches, [](const TouchPoint& touch) { return touch.phase == TouchPhase::Ended; });
  for (TouchPoint& touch : _touches) {
    touch.phase = TouchPhase::Stationary;
    touch.delta = {};
  }
  // Events that have to wait stay in the queue for the next frame.
  std::erase_if(_touchEvents, [this](const TouchEvent& event) { return ShowTouch(event); });
}

// Returns false when the event has to wait for the next frame, because this one shows something of the finger that must
// be seen first: a finger that comes and goes within a frame is lifted in the next.
bool InputDevices::ShowTouch(const TouchEvent& event) {
  const auto touch = std::ranges::find(_touches, event.id, &TouchPoint::id);
  if (touch == _touches.end()) {
    // Only a first touch makes a finger; other events of an unknown id are dropped.
    if (event.phase == TouchPhase::Began) _touches.push_back({event.id, event.phase, event.position, {}});
    return true;
  }
  // A new touch that reuses the id waits until the lifted finger has been removed.
  if (touch->phase == TouchPhase::Ended) return false;
  if (touch->phase == TouchPhase::Began) {
    // A move changes only the position, so that the finger still shows as Began in this frame.
    if (event.phase != TouchPhase::Moved) return false;
  } else {
    // Several moves add up: x from 10 to 12 to 15 gives a delta of 5.
    touch->delta += event.position - touch->position;
    touch->phase = event.phase;
  }
  touch->position = event.position;
  return true;
}

}  // namespace engine
