#pragma once

#include <cstdint>
#include <memory>

#include "engine/backend/gles/GlObject.h"

namespace engine {

// Where a picture is made before it is shown: smooth edges need several samples a pixel, which textures don't have.
class GlesTarget {
 public:
  GlesTarget(int width, int height, bool hasSmoothEdges, const std::shared_ptr<GlTrash>& trash);

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool HasSmoothEdges() const { return _hasSmoothEdges; }

  // From here on drawing goes into it.
  void Bind() const;
  // The name of a texture with what was drawn so far.
  uint32_t Resolve() const;
  // Stretches that to the size of another framebuffer.
  void CopyTo(uint32_t framebuffer, int width, int height) const;

 private:
  int _width;
  int _height;
  bool _hasSmoothEdges;
  GlObject _color;
  GlObject _depth;
  GlObject _samples;  // the framebuffer with those two
  GlObject _texture;
  GlObject _resolved;
};

}  // namespace engine
