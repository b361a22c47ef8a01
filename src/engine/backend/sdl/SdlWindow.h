#pragma once

#include <memory>
#include <string>

#include "engine/backend/gles/GlesSurface.h"
#include "engine/math/Types.h"

struct SDL_Window;

namespace engine {

// The program's window, with its OpenGL ES 3.0 context.
class SdlWindow final : public IGlesSurface {
 public:
  // Throws when the machine has no display, or no OpenGL ES 3.0.
  SdlWindow(const std::string& title, int width, int height);
  SdlWindow(const SdlWindow&) = delete;
  SdlWindow& operator=(const SdlWindow&) = delete;
  ~SdlWindow() override;

  SDL_Window* Handle() const { return _window; }
  float Dpi() const;          // 0 when unknown
  float RefreshRate() const;  // 0 when unknown
  // Converts window coordinates, which start at the top, to pixels from the bottom left.
  Vec2 ToPixels(float x, float y) const;

  int Width() const override;
  int Height() const override;
  bool IsVisible() const override;
  void Show() override;
  void SetVerticalSync(bool on) override;
  void SetWindowMode(WindowMode mode) override;

 private:
  void End();

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
};

}  // namespace engine
