#pragma once

#include <memory>
#include <string>

#include "engine/input/Devices.h"

namespace engine {

class FrameHost;
class IAudioDevice;

// The window, the player's devices and the sound card. Made at start-up before anything that loads pictures or sounds;
// a dedicated server has none.
//
//   const auto backend = Backend::Start(frames, "Duskhaul");
class Backend {
 public:
  // Starts what the machine has. The program runs all the same without window or sound; one line of the log tells for
  // each why it is missing.
  static std::unique_ptr<Backend> Start(FrameHost& frames, const std::string& title);

  Backend(const Backend&) = delete;
  Backend& operator=(const Backend&) = delete;
  ~Backend();

  bool HasWindow() const { return _screen != nullptr; }
  bool HasSound() const { return _sound != nullptr; }

 private:
  struct Screen;

  explicit Backend(FrameHost& frames);

  InputDevices _input;  // also without a window
  std::unique_ptr<Screen> _screen;
  std::unique_ptr<IAudioDevice> _sound;
};

}  // namespace engine
