#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/Devices.h"

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_TouchFingerEvent;
struct _SDL_GameController;

namespace engine {

class FrameHost;
class SdlDevice;
class SdlWindow;

// Passes the events of the window system on, in step 2 of each frame: to the input devices, to the screen keyboard, and
// to the process when the window is closed.
class SdlEvents {
 public:
  SdlEvents(FrameHost& frames, const SdlWindow& window, SdlDevice& device);
  SdlEvents(const SdlEvents&) = delete;
  SdlEvents& operator=(const SdlEvents&) = delete;
  ~SdlEvents();

 private:
  void Poll();
  void Handle(const SDL_Event& event);
  void HandleKey(const SDL_KeyboardEvent& event);
  bool HandleTextKey(int key, bool isControlHeld);
  void HandleFinger(const SDL_TouchFingerEvent& event, TouchPhase phase);
  void MoveAxis(int axis, float value);
  void RemoveGamepad(int32_t id);

  const SdlWindow& _window;
  SdlDevice& _device;
  InputDevices& _input;
  std::vector<InputControl*> _keys;            // by scancode
  std::vector<InputControl*> _gamepadButtons;  // by SDL's button number
  std::array<InputControl*, 2> _sticks;
  std::array<InputControl*, 2> _triggers;
  std::array<Vec2, 2> _stickValues;
  std::vector<_SDL_GameController*> _gamepads;
  std::vector<int64_t> _fingers;  // SDL's finger ids, by our touch ids
  Subscription _step;
};

}  // namespace engine
