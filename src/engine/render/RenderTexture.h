#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Texture.h"

namespace engine {

// A texture that cameras draw into, see Camera::SetTarget. Its content lives on the graphics card only. As a file:
// {"format": 1, "width": 512, "height": 512, "depth": 24}
class RenderTexture final : public Texture {
 public:
  ENGINE_TYPE(RenderTexture)
  RenderTexture();
  RenderTexture(int width, int height, int depthBits = 24);  // 0: no depth, things cover each other as they are drawn

  int DepthBits() const { return _depthBits; }

 protected:
  void Read(AssetFile& file) override;

 private:
  int _depthBits = 24;
};

// Copies a rectangle of what was drawn to the lower left corner of another texture, on the graphics card. What lies
// outside of either is left out.
void CopyRect(const RenderTexture& from, const Rect& rect, Texture& to);
// Brings pixels to memory, four bytes each, rows from the bottom up. For tests and tools: the card has to stop for it.
// All zeros without a graphics card.
std::vector<uint8_t> ReadPixels(const Texture& texture);

}  // namespace engine
