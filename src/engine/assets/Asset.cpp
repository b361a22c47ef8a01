/*
 * Splits addresses into a file's name and the part in brackets, and fills the two plain asset
 * classes with a file's whole content.
 */
#include "engine/assets/Asset.h"

#include "engine/types/TypeBuilder.h"

namespace engine {

void Asset::Describe(TypeBuilder<Asset>& t) {
  t.Nothing();
}

void AssetAddress::Describe(TypeBuilder<AssetAddress>& t) {
  t.AsText<&AssetAddress::ToString,
           [](std::string_view text) { return std::optional(AssetAddress{std::string(text)}); }>();
  t.Field("text", &AssetAddress::text);
}

std::string_view AssetFile::Whole() const {
  return std::string_view(_address).substr(0, _address.find('['));
}

std::string_view AssetFile::Part() const {
  std::string_view part = std::string_view(_address).substr(Whole().size());
  // For "TextIcons[Weight_0]" the rest is "[Weight_0]", 10 characters, of which the middle 8 are
  // kept. Without a bracket the rest is empty, and the check keeps size() - 2 from wrapping
  // around.
  return part.size() < 2 ? std::string_view() : part.substr(1, part.size() - 2);
}

std::string AssetFile::Text() {
  const std::vector<uint8_t> bytes = Bytes();
  return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size());
}

void TextAsset::Describe(TypeBuilder<TextAsset>& t) {
  t.Base<Asset>();
}
void TextAsset::Read(AssetFile& file) {
  _text = file.Text();
}

void BytesAsset::Describe(TypeBuilder<BytesAsset>& t) {
  t.Base<Asset>();
}
void BytesAsset::Read(AssetFile& file) {
  _bytes = file.Bytes();
}

}  // namespace engine
