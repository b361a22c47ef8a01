#pragma once

#include <cstdint>

#include "engine/render/IRenderer.h"

namespace engine {

// The screen for the renderer: a window, or a picture in memory. It owns the OpenGL ES 3.0 context, which stays current
// on the main thread.
class IGlesSurface {
 public:
  virtual ~IGlesSurface() = default;

  virtual int Width() const = 0;  // in pixels
  virtual int Height() const = 0;
  virtual uint32_t Framebuffer() const { return 0; }
  // False while nobody can see the screen: then nothing is drawn on it.
  virtual bool IsVisible() const { return true; }
  // Shows the drawn frame.
  virtual void Show() = 0;
  virtual void SetVerticalSync(bool on) = 0;
  virtual void SetWindowMode(WindowMode mode) = 0;
};

}  // namespace engine
