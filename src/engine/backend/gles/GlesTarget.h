#pragma once

#include <cstdint>
#include <memory>

#include "engine/backend/gles/GlObject.h"

namespace engine {

// A framebuffer for drawing a picture before it is shown: smooth edges need several samples per pixel.
class GlesTarget {
 public:
  GlesTarget(int width, int height, bool hasSmoothEdges, const std::shared_ptr<GlTrash>& trash);

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool HasSmoothEdges() const { return _hasSmoothEdges; }

  // Makes the target the current framebuffer.
  void Bind() const;
  // The name of a texture with the current content.
  uint32_t Resolve() const;
  // Copies the content to another framebuffer, scaled to its size.
  void CopyTo(uint32_t framebuffer, int width, int height) const;

 private:
  int _width;
  int _height;
  bool _hasSmoothEdges;
  GlObject _color;
  GlObject _depth;
  GlObject _samples;  // the framebuffer with several samples per pixel
  GlObject _texture;
  GlObject _resolved;
};

}  // namespace engine
