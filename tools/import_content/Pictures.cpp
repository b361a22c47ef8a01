/*
 * Decodes a picture with stb_image, lowest row first, and packs its pixels behind a header with
 * its size.
 */
#include <stdexcept>

#include <stb/stb_image.h>

#include "Import.h"
#include "engine/assets/PackedContent.h"
#include "engine/serial/Bytes.h"

namespace importer {

Bytes ImportPicture(std::span<const uint8_t> png, bool isRepeated) {
  int width = 0, height = 0, channels = 0;
  // Files have the upper row first.
  stbi_set_flip_vertically_on_load(1);
  stbi_uc* pixels =
      stbi_load_from_memory(png.data(), static_cast<int>(png.size()), &width, &height, &channels, STBI_rgb_alpha);
  if (!pixels) throw std::runtime_error(stbi_failure_reason());
  engine::ByteWriter w;
  engine::TextureHeader{static_cast<uint32_t>(width), static_cast<uint32_t>(height), isRepeated, true}.Write(w);
  // Four bytes a pixel whatever the file holds, since STBI_rgb_alpha asks for them: 2 by 3 pixels
  // make 24 bytes.
  w.Raw({pixels, static_cast<size_t>(width) * static_cast<size_t>(height) * 4});
  stbi_image_free(pixels);
  return w.Take();
}

}  // namespace importer
