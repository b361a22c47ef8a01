/*
 * Opens the window with its renderer and input, then the sound device, each in its own try block.
 * A failure is logged and leaves that pointer null, and the other device is still tried.
 */
#include "engine/backend/Backend.h"

#include "engine/backend/gles/GlesRenderer.h"
#include "engine/backend/openal/OpenAlDevice.h"
#include "engine/backend/sdl/SdlCursor.h"
#include "engine/backend/sdl/SdlDevice.h"
#include "engine/backend/sdl/SdlEvents.h"
#include "engine/backend/sdl/SdlWindow.h"
#include "engine/log/Log.h"
#include "engine/process/FrameHost.h"

namespace engine {

namespace {

constexpr int kWidth = 1280, kHeight = 720;

const Logger kLog = Logger::Get("Backend");

}  // namespace

// The order of the members matters: the reference is taken before the renderer receives the
// window, and the device, cursor and events that use the window are destroyed before the renderer.
struct Backend::Screen {
  Screen(FrameHost& frames, std::unique_ptr<SdlWindow> w)
      : window(*w), renderer(std::move(w)), device(window), cursor(window), events(frames, window, device) {
    // Sets the frame rate a little above the display's: where showing a picture waits for the display, that sets the
    // pace.
    if (const float rate = window.RefreshRate(); rate > 0) frames.SetDisplayRate(rate * 1.1);
  }

  const SdlWindow& window;
  GlesRenderer renderer;
  SdlDevice device;
  SdlCursor cursor;
  SdlEvents events;
};

Backend::Backend(FrameHost& frames) : _input(frames) {}
// Defined here because the header knows Screen and IAudioDevice only by name, and deleting them
// needs the full types.
Backend::~Backend() = default;

std::unique_ptr<Backend> Backend::Start(FrameHost& frames, const std::string& title) {
  // The constructor is private, so std::make_unique can't call it.
  std::unique_ptr<Backend> backend(new Backend(frames));
  try {
    backend->_screen = std::make_unique<Screen>(frames, std::make_unique<SdlWindow>(title, kWidth, kHeight));
    kLog.Info("The window is drawn by {Device}", backend->_screen->renderer.DeviceName());
  } catch (const std::exception& error) {
    kLog.Warn("There is no window: {Reason}", error.what());
  }
  try {
    backend->_sound = std::make_unique<OpenAlDevice>();
    kLog.Info("Sounds are played by {Device}", backend->_sound->DeviceName());
  } catch (const std::exception& error) {
    kLog.Warn("There is no sound: {Reason}", error.what());
  }
  return backend;
}

}  // namespace engine
