/*
 * Sets up render textures from given sizes or a small JSON file, and leaves copying and reading
 * pixels to the current renderer.
 */
#include "engine/render/RenderTexture.h"

#include "engine/render/IRenderer.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void RenderTexture::Describe(TypeBuilder<RenderTexture>& t) {
  t.Base<Texture>();
}

RenderTexture::RenderTexture() {
  SetPremultiplied(true);
}
RenderTexture::RenderTexture(int width, int height, int depthBits) : RenderTexture() {
  SetSize(width, height);
  _depthBits = depthBits;
}

void RenderTexture::Read(AssetFile& file) {
  const JsonTree tree(file.Text());
  // The default is only for a missing entry; a value that isn't an integer counts as 0, and so
  // does a negative one. Without "depth" there are 24 bits, with "depth": -8 there are none.
  const auto number = [&](std::string_view name, int64_t byDefault) {
    const std::optional<JsonNode> node = tree.Root().Find(name);
    return static_cast<int>(std::clamp<int64_t>(node ? node->AsInt64().value_or(0) : byDefault, 0, INT32_MAX));
  };
  SetSize(number("width", 0), number("height", 0));
  _depthBits = number("depth", 24);
}

void CopyRect(const RenderTexture& from, const Rect& rect, Texture& to) {
  IRenderer::Current().CopyRect(from, rect, to);
  to.SetPremultiplied(true);
}

std::vector<uint8_t> ReadPixels(const Texture& texture) {
  return IRenderer::Current().ReadPixels(texture);
}

}  // namespace engine
