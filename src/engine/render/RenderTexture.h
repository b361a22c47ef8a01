#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Texture.h"

namespace engine {

// A texture that cameras draw into, see Camera::SetTarget. Its content is only in the memory of the graphics card. As a
// file: {"format": 1, "width": 512, "height": 512, "depth": 24}
class RenderTexture final : public Texture {
 public:
  ENGINE_TYPE(RenderTexture)
  RenderTexture();
  RenderTexture(int width, int height, int depthBits = 24);  // 0: no depth test

  int DepthBits() const { return _depthBits; }

 protected:
  void Read(AssetFile& file) override;

 private:
  int _depthBits = 24;
};

// Copies a rectangle of the content to the lower left corner of another texture, on the graphics card. Leaves out the
// parts outside of either texture.
void CopyRect(const RenderTexture& from, const Rect& rect, Texture& to);
// Reads the pixels: four bytes each, rows from the bottom up. Slow, because the graphics card has to stop for it: for
// tests and tools. All zeros without a graphics card.
std::vector<uint8_t> ReadPixels(const Texture& texture);

}  // namespace engine
