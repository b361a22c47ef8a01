#pragma once

#include <memory>
#include <vector>

#include "engine/backend/gles/GlesSurface.h"

namespace engine {

// A screen in memory, for tools and tests on machines without window or graphics card.
class OffscreenSurface final : public IGlesSurface {
 public:
  // Throws when OpenGL ES 3.0 isn't available.
  OffscreenSurface(int width, int height);
  ~OffscreenSurface() override;

  // Returns four bytes per pixel, rows from the bottom up.
  std::vector<uint8_t> ReadPixels() const;

  int Width() const override { return _width; }
  int Height() const override { return _height; }
  uint32_t Framebuffer() const override { return _framebuffer; }
  void Show() override {}
  void SetVerticalSync(bool) override {}
  void SetWindowMode(WindowMode) override {}

 private:
  struct Context;

  int _width;
  int _height;
  std::unique_ptr<Context> _context;
  uint32_t _framebuffer = 0;
  uint32_t _picture = 0;
};

}  // namespace engine
