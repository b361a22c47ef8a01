/*
 * Owns SDL's video subsystem, a resizable window and its OpenGL ES 3.0 context. The constructor
 * keeps a strict order: driver and hints, video subsystem, context attributes, window, context.
 * SDL measures the window in its own units from the top, while the engine gets drawable pixels
 * from the bottom, and ToPixels converts between them.
 */
#include "engine/backend/sdl/SdlWindow.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string_view>

#include <SDL.h>

namespace engine {

namespace {

// Picks the video driver: left to itself, the library may draw to a screen that nobody sees.
void ChooseDisplay() {
  // A driver chosen through the environment wins.
  if (std::string_view(SDL_GetPlatform()) != "Linux" || std::getenv("SDL_VIDEODRIVER")) return;
  // If both variables are set, as on Wayland desktops that also run X11 programs, X11 is taken.
  const char* driver = std::getenv("DISPLAY") ? "x11" : std::getenv("WAYLAND_DISPLAY") ? "wayland" : nullptr;
  if (!driver) throw std::runtime_error("the system has no display");
  SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
}

// Shrinks the window's size to the room on the display, because pixels outside of the screen can't be read. Without a
// screen any size will do.
void FitIntoDisplay(int& width, int& height) {
  SDL_Rect room;
  if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") || SDL_GetDisplayUsableBounds(0, &room) != 0) return;
  width = std::min(width, room.w);
  height = std::min(height, room.h);
}

}  // namespace

SdlWindow::SdlWindow(const std::string& title, int width, int height) {
  ChooseDisplay();
  // Keeps SDL from turning interrupt and terminate signals into quit events.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  // Keeps the library from reporting fingers as a mouse, too, and the mouse as a finger.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
  FitIntoDisplay(width, height);
  // These must be set before the window is created, because they influence its pixel format.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  constexpr uint32_t kFlags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, kFlags);
  if (_window) _context = SDL_GL_CreateContext(_window);
  if (!_context) {
    // Copied first, because the calls in End may replace SDL's message.
    const std::string reason = SDL_GetError();
    End();
    throw std::runtime_error(reason);
  }
  // The swap interval belongs to the current context, so this has to follow its creation.
  SetVerticalSync(true);
}

SdlWindow::~SdlWindow() {
  End();
}

// Goes backward through the constructor's steps and skips what wasn't created, so it also serves a
// failed start.
void SdlWindow::End() {
  if (_context) SDL_GL_DeleteContext(_context);
  if (_window) SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// Returns 0 when the display doesn't tell, as RefreshRate does.
float SdlWindow::Dpi() const {
  float dpi = 0;
  return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(_window), &dpi, nullptr, nullptr) == 0 ? dpi : 0;
}

float SdlWindow::RefreshRate() const {
  SDL_DisplayMode mode;
  if (SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode) != 0) return 0;
  return static_cast<float>(mode.refresh_rate);
}

// For a window of 800 x 600 units with 1600 x 1200 pixels, the scale is 2 and (100, 50) becomes
// (200, 1100). Both axes share the scale of the width.
Vec2 SdlWindow::ToPixels(float x, float y) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(_window, &width, &height);
  const float scale = static_cast<float>(Width()) / static_cast<float>(width);
  return {x * scale, (static_cast<float>(height) - y) * scale};
}

int SdlWindow::Width() const {
  int width = 0;
  SDL_GL_GetDrawableSize(_window, &width, nullptr);
  return width;
}

int SdlWindow::Height() const {
  int height = 0;
  SDL_GL_GetDrawableSize(_window, nullptr, &height);
  return height;
}

bool SdlWindow::IsVisible() const {
  return !(SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED);
}

void SdlWindow::Show() {
  SDL_GL_SwapWindow(_window);
}

void SdlWindow::SetVerticalSync(bool on) {
  SDL_GL_SetSwapInterval(on ? 1 : 0);
}

void SdlWindow::SetWindowMode(WindowMode mode) {
  // The desktop variant keeps the display's resolution, while the exclusive one may change it.
  const uint32_t flags = mode == WindowMode::ExclusiveFullScreen ? SDL_WINDOW_FULLSCREEN
                         : mode == WindowMode::FullScreenWindow  ? SDL_WINDOW_FULLSCREEN_DESKTOP
                                                                 : 0;
  // Flags of 0 leave full screen, which must happen before the window is maximized or restored.
  SDL_SetWindowFullscreen(_window, flags);
  if (mode == WindowMode::MaximizedWindow) SDL_MaximizeWindow(_window);
  if (mode == WindowMode::Windowed) SDL_RestoreWindow(_window);
}

}  // namespace engine
