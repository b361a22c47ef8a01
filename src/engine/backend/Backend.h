#pragma once

#include <memory>
#include <string>

#include "engine/input/Devices.h"

namespace engine {

class FrameHost;
class IAudioDevice;

// The window, the input devices and the sound card. Make it at start-up, before pictures or sounds are loaded; a
// dedicated server has none.
//
//   const auto backend = Backend::Start(frames, "Duskhaul");
class Backend {
 public:
  // Starts the available devices. The program also runs without a window or sound; for each missing device, the log has
  // a line with the reason.
  static std::unique_ptr<Backend> Start(FrameHost& frames, const std::string& title);

  Backend(const Backend&) = delete;
  Backend& operator=(const Backend&) = delete;
  ~Backend();

  bool HasWindow() const { return _screen != nullptr; }

 private:
  struct Screen;

  explicit Backend(FrameHost& frames);

  InputDevices _input;  // exists even without a window
  std::unique_ptr<Screen> _screen;
  std::unique_ptr<IAudioDevice> _sound;
};

}  // namespace engine
