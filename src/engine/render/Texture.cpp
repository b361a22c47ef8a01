/*
 * Holds a picture's size, settings and pixels, which come either from a packed file or from calls
 * of Write. For a file, Read fills the members and Finish waits until the current renderer has
 * prepared the texture. Write notes the changed rows and raises the version, from which a renderer
 * can tell what to upload.
 */
#include "engine/render/Texture.h"

#include "engine/assets/PackedContent.h"
#include "engine/base/Error.h"
#include "engine/render/IRenderer.h"
#include "engine/serial/Bytes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Texture::Describe(TypeBuilder<Texture>& t) {
  t.Base<Asset>();
}

Texture::Texture(int width, int height, TextureFormat format) : _format(format) {
  SetSize(width, height);
}
Texture::~Texture() = default;

void Texture::SetSize(int width, int height) {
  constexpr int kMost = TextureHeader::kMostPixels;
  if (width < 1 || height < 1 || width > kMost || height > kMost) throw Argument("the texture's size is out of range");
  _width = width;
  _height = height;
}

void Texture::Write(int x, int y, int width, int height, std::span<const uint8_t> pixels) {
  const size_t row = static_cast<size_t>(width) * static_cast<size_t>(BytesPerPixel());
  // Subtracting the size instead of adding it to x or y avoids an integer overflow for large
  // positions.
  if (x < 0 || y < 0 || width < 0 || height < 0 || x > _width - width || y > _height - height ||
      pixels.size() != row * static_cast<size_t>(height))
    throw Argument("the pixels don't fit into the texture");
  const size_t wholeRow = static_cast<size_t>(_width) * static_cast<size_t>(BytesPerPixel());
  // The first write allocates the whole picture; the bytes outside the rectangle are zero, which
  // is transparent.
  _pixels.resize(wholeRow * static_cast<size_t>(_height));
  for (int i = 0; i < height; ++i)
    std::copy_n(pixels.data() + static_cast<size_t>(i) * row, row,
                _pixels.data() + static_cast<size_t>(y + i) * wholeRow + static_cast<size_t>(x * BytesPerPixel()));
  auto& [first, last] = _changedRows;
  // An empty range is replaced, any other is widened to cover both. Rows {2, 5} and a write of two
  // rows at 10 give {2, 12}, including the unchanged rows between them.
  first = first == last ? y : std::min(first, y);
  last = std::max(last, y + height);
  ++_version;
}

void Texture::DropPixels() const {
  if (!Address().empty()) _pixels = {};
}

void Texture::Read(AssetFile& file) {
  // Without drawing, the header suffices for size and settings, and the pixels stay empty.
  const bool isDrawing = IRenderer::IsAnyDrawing();
  const std::vector<uint8_t> bytes = isDrawing ? file.Bytes() : file.First(TextureHeader::kBytes);
  ByteReader r(bytes);
  const TextureHeader header = TextureHeader::Read(r);
  _width = static_cast<int>(header.width);
  _height = static_cast<int>(header.height);
  _isRepeated = header.isRepeated;
  _isSmooth = header.isSmooth;
  if (!isDrawing) return;
  // Pixels in a file have four bytes each, so 256 x 128 pixels need 131072 bytes. Beginning with
  // size_t makes the whole product use that type.
  const std::span<const uint8_t> pixels = r.Raw(size_t{header.width} * header.height * 4);
  if (r.Failed()) throw std::runtime_error("the picture is cut off");
  _pixels.assign(pixels.begin(), pixels.end());
}

void Texture::Finish(AssetNeeds& needs) {
  // Postpones the end of loading for as long as the renderer isn't ready with the texture.
  if (!IRenderer::Current().Prepare(*this)) needs.Postpone();
}

}  // namespace engine
