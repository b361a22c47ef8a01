#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Types.h"
#include "engine/render/Texture.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

// A font for labels. Missing glyphs are taken from its fallbacks, in their order.
//
//   { "format": 1, "type": "Font", "file": {"asset": "Fonts/Inter-Regular.otf"},
//     "fallbacks": [ {"asset": "Fonts/Symbols"} ] }
//
// All lengths are fractions of the text size.
class Font final : public SettingsAsset {
 public:
  ENGINE_TYPE(Font)
  Font();
  ~Font() override;

  // The font for labels that don't set one.
  static constexpr std::string_view kDefault = "Fonts/Default";

  // Ascent and Descent: positive distances from the baseline. LineHeight: the distance from one baseline to the next.
  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }
  float LineHeight() const { return _lineHeight; }

  // The font that has the character: this one or a fallback; this one when none has it.
  const Font& For(char32_t character) const;

  struct ShapedGlyph {
    uint32_t glyph;
    uint32_t character;  // the index of the glyph's character in the text
    float advance;
    Vec2 offset;
  };
  // Converts a sequence of characters of this font to glyphs, with ligatures, accents and kerning.
  void Shape(std::u32string_view text, std::vector<ShapedGlyph>& glyphs) const;

  // The picture of a glyph: a part of the atlas, which has the distances to the glyph's edge.
  struct Picture {
    Rect place;   // relative to the pen's position, with a margin for outlines
    Rect pixels;  // in the atlas; empty for blanks
  };
  const Picture& PictureOf(uint32_t glyph) const;
  const AssetRef<Texture>& Atlas() const;
  // Changes when any font's atlas is replaced by a larger one, because this changes the texture coordinates.
  static uint32_t AtlasChanges();

 protected:
  void OnFieldsSet() override;

 private:
  struct Face;

  AssetRef<BytesAsset> _file;
  std::vector<AssetRef<Font>> _fallbacks;
  float _ascent = 0.8f;
  float _descent = 0.2f;
  float _lineHeight = 1.2f;
  std::unique_ptr<Face> _face;
};

}  // namespace engine
