/*
 * Drains SDL's event queue once per frame and translates each event into the engine's terms: named
 * input controls, pixels counted from the bottom left, and small touch ids. The constructor looks
 * up the controls once, so that handlers find keys and buttons by SDL's numbers. Poll first
 * switches text input on or off, then Handle sorts the events by type. Key presses are offered to
 * the screen keyboard and the active text field before the game sees them.
 */
#include "engine/backend/sdl/SdlEvents.h"

#include <utility>

#include <SDL.h>

#include "engine/backend/sdl/SdlDevice.h"
#include "engine/backend/sdl/SdlWindow.h"
#include "engine/input/Cursor.h"
#include "engine/input/InputBinding.h"
#include "engine/math/Vector.h"
#include "engine/process/Process.h"
#include "engine/ui/Widgets.h"

namespace engine {

namespace {

// Marks a free place in _fingers.
constexpr int64_t kNoFinger = -1;

// Scancodes stand for places on the keyboard, not for letters, so a binding keeps its place in
// other layouts. Letters, F keys and the digits 1 to 9 are missing here because FindKeys adds them
// in loops.
constexpr std::pair<SDL_Scancode, const char*> kKeys[] = {
    {SDL_SCANCODE_SPACE, "space"},
    {SDL_SCANCODE_RETURN, "enter"},
    {SDL_SCANCODE_TAB, "tab"},
    {SDL_SCANCODE_ESCAPE, "escape"},
    {SDL_SCANCODE_BACKSPACE, "backspace"},
    {SDL_SCANCODE_DELETE, "delete"},
    {SDL_SCANCODE_INSERT, "insert"},
    {SDL_SCANCODE_HOME, "home"},
    {SDL_SCANCODE_END, "end"},
    {SDL_SCANCODE_PAGEUP, "pageUp"},
    {SDL_SCANCODE_PAGEDOWN, "pageDown"},
    {SDL_SCANCODE_UP, "upArrow"},
    {SDL_SCANCODE_DOWN, "downArrow"},
    {SDL_SCANCODE_LEFT, "leftArrow"},
    {SDL_SCANCODE_RIGHT, "rightArrow"},
    {SDL_SCANCODE_LSHIFT, "leftShift"},
    {SDL_SCANCODE_RSHIFT, "rightShift"},
    {SDL_SCANCODE_LCTRL, "leftCtrl"},
    {SDL_SCANCODE_RCTRL, "rightCtrl"},
    {SDL_SCANCODE_LALT, "leftAlt"},
    {SDL_SCANCODE_RALT, "rightAlt"},
    {SDL_SCANCODE_CAPSLOCK, "capsLock"},
    {SDL_SCANCODE_GRAVE, "backquote"},
    {SDL_SCANCODE_MINUS, "minus"},
    {SDL_SCANCODE_EQUALS, "equals"},
    {SDL_SCANCODE_LEFTBRACKET, "leftBracket"},
    {SDL_SCANCODE_RIGHTBRACKET, "rightBracket"},
    {SDL_SCANCODE_BACKSLASH, "backslash"},
    {SDL_SCANCODE_SEMICOLON, "semicolon"},
    {SDL_SCANCODE_APOSTROPHE, "quote"},
    {SDL_SCANCODE_COMMA, "comma"},
    {SDL_SCANCODE_PERIOD, "period"},
    {SDL_SCANCODE_SLASH, "slash"},
    {SDL_SCANCODE_KP_ENTER, "numpadEnter"},
    {SDL_SCANCODE_KP_PLUS, "numpadPlus"},
    {SDL_SCANCODE_KP_MINUS, "numpadMinus"},
    {SDL_SCANCODE_KP_MULTIPLY, "numpadMultiply"},
    {SDL_SCANCODE_KP_DIVIDE, "numpadDivide"},
    {SDL_SCANCODE_KP_PERIOD, "numpadPeriod"},
    {SDL_SCANCODE_0, "0"},
    {SDL_SCANCODE_KP_0, "numpad0"},
};

constexpr std::pair<SDL_GameControllerButton, const char*> kGamepadButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, "buttonSouth"},
    {SDL_CONTROLLER_BUTTON_B, "buttonEast"},
    {SDL_CONTROLLER_BUTTON_X, "buttonWest"},
    {SDL_CONTROLLER_BUTTON_Y, "buttonNorth"},
    {SDL_CONTROLLER_BUTTON_BACK, "select"},
    {SDL_CONTROLLER_BUTTON_START, "start"},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, "leftStickPress"},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, "rightStickPress"},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, "leftShoulder"},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, "rightShoulder"},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, "dpad/up"},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "dpad/down"},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "dpad/left"},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "dpad/right"},
};

// Builds a table with a place for each scancode. Keys without a name here stay null, and HandleKey
// skips them.
std::vector<InputControl*> FindKeys(InputDevices& devices) {
  std::vector<InputControl*> keys(SDL_NUM_SCANCODES);
  const auto add = [&](int scancode, const std::string& name) {
    keys[static_cast<size_t>(scancode)] = devices.Find("<Keyboard>/" + name);
  };
  for (const auto& [scancode, name] : kKeys) add(scancode, name);
  // SDL numbers these keys in unbroken runs, so an offset is enough: i = 3 joins SDL_SCANCODE_D to
  // "d".
  for (int i = 0; i < 26; ++i) add(SDL_SCANCODE_A + i, std::string(1, static_cast<char>('a' + i)));
  for (int i = 0; i < 12; ++i) add(SDL_SCANCODE_F1 + i, 'f' + std::to_string(i + 1));
  // SDL puts 0 behind 9, so the run starts at 1 and kKeys lists both zeros.
  for (int i = 0; i < 9; ++i) {
    add(SDL_SCANCODE_1 + i, std::to_string(i + 1));
    add(SDL_SCANCODE_KP_1 + i, "numpad" + std::to_string(i + 1));
  }
  return keys;
}

// Like FindKeys, leaves null for buttons that kGamepadButtons doesn't list.
std::vector<InputControl*> FindGamepadButtons(InputDevices& devices) {
  std::vector<InputControl*> buttons(SDL_CONTROLLER_BUTTON_MAX);
  for (const auto& [button, name] : kGamepadButtons)
    buttons[static_cast<size_t>(button)] = devices.Find("<Gamepad>/" + std::string(name));
  return buttons;
}

}  // namespace

// The order of the members matters: _input must be set before the lookups use it, and _step comes
// last, so that Poll can't run before the tables exist.
SdlEvents::SdlEvents(FrameHost& frames, const SdlWindow& window, SdlDevice& device)
    : _window(window),
      _device(device),
      _input(InputDevices::Current()),
      _keys(FindKeys(_input)),
      _gamepadButtons(FindGamepadButtons(_input)),
      _sticks{_input.Find("<Gamepad>/leftStick"), _input.Find("<Gamepad>/rightStick")},
      _triggers{_input.Find("<Gamepad>/leftTrigger"), _input.Find("<Gamepad>/rightTrigger")},
      _step(frames.Attach(FrameStep::SystemEvents, "system events", [this] { Poll(); })) {
  // SDL also reports gamepads that are already connected as added, so they need no search here.
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
  // Phones start without keyboard and mouse, and the system doesn't tell when one is connected.
  const bool isPhone = SDL_HasScreenKeyboardSupport();
  _input.SetPresent(InputDevice::Keyboard, !isPhone);
  _input.SetPresent(InputDevice::Mouse, !isPhone);
  _input.SetPresent(InputDevice::Touchscreen, SDL_GetNumTouchDevices() > 0);
}

SdlEvents::~SdlEvents() {
  // Gamepads must be closed while their subsystem still runs.
  for (SDL_GameController* gamepad : _gamepads) SDL_GameControllerClose(gamepad);
  for (InputDevice device : {InputDevice::Keyboard, InputDevice::Mouse, InputDevice::Touchscreen, InputDevice::Gamepad})
    _input.SetPresent(device, false);
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

void SdlEvents::Poll() {
  // Text input is on only while the player types: else some systems compose letters out of the game's keys.
  const bool isTyping = TextField::Active() || _device.IsTyping();
  // Calls SDL only on a change. If SdlDevice::Finish stops text input while a text field is
  // active, the next frame turns it on again.
  if (isTyping != (SDL_IsTextInputActive() == SDL_TRUE)) isTyping ? SDL_StartTextInput() : SDL_StopTextInput();
  SDL_Event event;
  while (SDL_PollEvent(&event)) Handle(event);
}

void SdlEvents::Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      Process::RequestQuit();
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Cursor::Current().Free();
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      HandleKey(event.key);
      break;
    case SDL_TEXTINPUT:
      // A text goes to one receiver only: the screen keyboard if it is open, else the active
      // field.
      if (!_device.Type(event.text.text) && TextField::Active()) TextField::Active()->Type(event.text.text);
      break;
    case SDL_MOUSEMOTION: {
      const auto x = static_cast<float>(event.motion.x), y = static_cast<float>(event.motion.y);
      const auto dx = static_cast<float>(event.motion.xrel), dy = static_cast<float>(event.motion.yrel);
      const Vec2 place = _window.ToPixels(x, y);
      // The movement is the difference of two converted places, which gives it the same scale and
      // upward y as the place. With two pixels per window unit, a motion of 3 right and 4 down
      // becomes (6, -8).
      _input.MoveMouse(place, place - _window.ToPixels(x - dx, y - dy));
      break;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const Vec2 place = _window.ToPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
      const bool isPressed = event.type == SDL_MOUSEBUTTONDOWN;
      if (event.button.button == SDL_BUTTON_LEFT) _input.PressMouse(MouseButton::Left, isPressed, place);
      if (event.button.button == SDL_BUTTON_RIGHT) _input.PressMouse(MouseButton::Right, isPressed, place);
      if (event.button.button == SDL_BUTTON_MIDDLE) _input.PressMouse(MouseButton::Middle, isPressed, place);
      break;
    }
    case SDL_MOUSEWHEEL:
      // The precise values keep the fractions that touchpads and smooth wheels report.
      _input.Find("<Mouse>/scroll")->Send(Vec2{event.wheel.preciseX, event.wheel.preciseY});
      break;
    case SDL_FINGERDOWN:
      HandleFinger(event.tfinger, TouchPhase::Began);
      break;
    case SDL_FINGERMOTION:
      HandleFinger(event.tfinger, TouchPhase::Moved);
      break;
    case SDL_FINGERUP:
      HandleFinger(event.tfinger, TouchPhase::Ended);
      break;
    case SDL_CONTROLLERDEVICEADDED:
      // For an added gamepad, "which" is a device index; for a removed one it is an instance id.
      // That is why RemoveGamepad has to look the gamepad up.
      if (SDL_GameController* gamepad = SDL_GameControllerOpen(event.cdevice.which)) _gamepads.push_back(gamepad);
      _input.SetPresent(InputDevice::Gamepad, !_gamepads.empty());
      break;
    case SDL_CONTROLLERDEVICEREMOVED:
      RemoveGamepad(event.cdevice.which);
      break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      // The button may lie beyond the table or have no control.
      if (event.cbutton.button < _gamepadButtons.size() && _gamepadButtons[event.cbutton.button])
        _gamepadButtons[event.cbutton.button]->Send(event.type == SDL_CONTROLLERBUTTONDOWN ? 1.0f : 0.0f);
      break;
    case SDL_CONTROLLERAXISMOTION:
      // The axis runs from -32768 to 32767, so dividing by 32767 takes the lowest value slightly
      // below -1; the limit corrects that.
      MoveAxis(event.caxis.axis, std::max(static_cast<float>(event.caxis.value) / SDL_JOYSTICK_AXIS_MAX, -1.0f));
      break;
    default:
      break;
  }
}

// Only presses can be taken by a text. Releases go through, so that a key held while a text field
// opens doesn't stay pressed in the game.
void SdlEvents::HandleKey(const SDL_KeyboardEvent& event) {
  const bool isPressed = event.type == SDL_KEYDOWN;
  // Keys that are typed into a text don't control the character.
  if (isPressed && HandleTextKey(event.keysym.sym, (event.keysym.mod & KMOD_CTRL) != 0)) return;
  InputControl* key = _keys[static_cast<size_t>(event.keysym.scancode)];
  // Repeats of a held key stop here, but have passed HandleTextKey before: holding Backspace goes
  // on erasing, while the game gets a single press.
  if (key && event.repeat == 0) key->Send(isPressed ? 1.0f : 0.0f);
}

// Returns whether a text took the key. Erase and Finish return false while the screen keyboard is
// closed, which leaves the key to the active field.
bool SdlEvents::HandleTextKey(int key, bool isControlHeld) {
  if (key == SDLK_BACKSPACE && _device.Erase()) return true;
  if ((key == SDLK_RETURN || key == SDLK_AC_BACK) && _device.Finish()) return true;
  TextField* field = TextField::Active();
  if (!field) return false;
  constexpr std::pair<int, TextKey> kTextKeys[] = {
      {SDLK_BACKSPACE, TextKey::Backspace}, {SDLK_DELETE, TextKey::Delete},  {SDLK_LEFT, TextKey::Left},
      {SDLK_RIGHT, TextKey::Right},         {SDLK_HOME, TextKey::Home},      {SDLK_END, TextKey::End},
      {SDLK_RETURN, TextKey::Enter},        {SDLK_KP_ENTER, TextKey::Enter}, {SDLK_ESCAPE, TextKey::Escape}};
  if (key == SDLK_v && isControlHeld) field->Press(TextKey::Paste);
  for (const auto& [code, textKey] : kTextKeys)
    if (code == key) field->Press(textKey);
  // An active field takes every press, also of keys without a TextKey: letters reach it as
  // SDL_TEXTINPUT instead.
  return true;
}

// Turns SDL's finger ids into small touch ids, which are places in _fingers. If fingers 70 and 71
// come down first, they get 0 and 1. When 70 is lifted, 71 keeps 1 and the next finger gets 0.
// Places are freed but not removed, because removing one would shift the ids of fingers still
// down.
void SdlEvents::HandleFinger(const SDL_TouchFingerEvent& event, TouchPhase phase) {
  // Some systems report a touchscreen only once it is used, so the constructor may have missed it.
  _input.SetPresent(InputDevice::Touchscreen, true);
  auto finger = std::ranges::find(_fingers, event.fingerId);
  if (finger == _fingers.end()) {
    // A finger whose start wasn't seen has no touch id, so its moves and its end are dropped.
    if (phase != TouchPhase::Began) return;
    finger = std::ranges::find(_fingers, kNoFinger);
    if (finger == _fingers.end()) finger = _fingers.insert(finger, kNoFinger);
  }
  *finger = phase == TouchPhase::Ended ? kNoFinger : event.fingerId;
  // SDL gives fractions of the window with y from the top: on a height of 1000 pixels, 0.25
  // becomes 750.
  const Vec2 place = {event.x * static_cast<float>(_window.Width()),
                      (1 - event.y) * static_cast<float>(_window.Height())};
  _input.SendTouch(static_cast<int>(finger - _fingers.begin()), phase, place);
}

void SdlEvents::MoveAxis(int axis, float value) {
  // Triggers have one axis each and skip the deadzone below.
  if (axis == SDL_CONTROLLER_AXIS_TRIGGERLEFT) return _triggers[0]->Send(value);
  if (axis == SDL_CONTROLLER_AXIS_TRIGGERRIGHT) return _triggers[1]->Send(value);
  const bool isRight = axis == SDL_CONTROLLER_AXIS_RIGHTX || axis == SDL_CONTROLLER_AXIS_RIGHTY;
  const bool isUpright = axis == SDL_CONTROLLER_AXIS_LEFTY || axis == SDL_CONTROLLER_AXIS_RIGHTY;
  // An event carries one axis, so the other is remembered from before. SDL's y grows downward,
  // hence the changed sign.
  Vec2& stick = _stickValues[isRight];
  (isUpright ? stick.y : stick.x) = isUpright ? -value : value;
  // The deadzone works on the length of both axes together, which keeps the stick's direction. A
  // centered stick has no direction and gives zero.
  _sticks[isRight]->Send(NormalizeOrZero(stick) * ApplyDeadzone(Length(stick)));
}

void SdlEvents::RemoveGamepad(int32_t id) {
  SDL_GameController* gamepad = SDL_GameControllerFromInstanceID(id);
  // An id that was never opened gives null, which isn't in the list.
  if (std::erase(_gamepads, gamepad) == 0) return;
  SDL_GameControllerClose(gamepad);
  _input.SetPresent(InputDevice::Gamepad, !_gamepads.empty());
  // Whatever was held at this moment would otherwise stay pressed. The controls are shared, so
  // those of a gamepad that is still connected go to zero too, until its next event.
  for (InputControl* button : _gamepadButtons)
    if (button) button->Send(0);
  for (size_t i = 0; i < 2; ++i) {
    // Without this, the next event of one axis would be joined with the old value of the other.
    _stickValues[i] = {};
    _sticks[i]->Send(0);
    _triggers[i]->Send(0);
  }
}

}  // namespace engine
