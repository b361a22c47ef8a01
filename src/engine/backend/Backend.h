#pragma once

#include <memory>
#include <string>

namespace engine {

class Cursor;
class FrameHost;
class IAudioDevice;
class IDevice;
class IRenderer;
class SdlWindow;

// The window, the player's devices and the sound card. Made at start-up after InputDevices and before anything that
// loads pictures or sounds; a dedicated server has none.
//
//   const auto backend = Backend::Start(frames, {.title = "Duskhaul"});
class Backend {
 public:
  struct Options {
    std::string title;
    int width = 1280;
    int height = 720;
  };

  // Starts what the machine has. The program runs all the same without window or sound; one line of the log tells for
  // each why it is missing.
  static std::unique_ptr<Backend> Start(FrameHost& frames, const Options& options);

  Backend(const Backend&) = delete;
  Backend& operator=(const Backend&) = delete;
  ~Backend();

  bool HasWindow() const { return _window != nullptr; }
  bool HasSound() const { return _audio != nullptr; }

 private:
  Backend() = default;

  std::unique_ptr<IAudioDevice> _audio;
  std::unique_ptr<SdlWindow> _window;
};

}  // namespace engine
