#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/math/Types.h"
#include "engine/render/Texture.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

// A typeface for labels. What it has no glyph for is taken from its fallbacks, in their order.
//
//   { "format": 1, "type": "Font", "file": {"asset": "Fonts/Inter-Regular.otf"},
//     "fallbacks": [ {"asset": "Fonts/Symbols"} ] }
//
// All lengths here are fractions of the text size.
class Font final : public SettingsAsset {
 public:
  ENGINE_TYPE(Font)
  Font();
  ~Font() override;

  // The one of labels that name no other.
  static constexpr std::string_view kDefault = "Fonts/Default";

  // From the baseline: up, and down as a positive number; then from one baseline to the next.
  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }
  float LineHeight() const { return _lineHeight; }

  // This font, or the fallback that has the character; this one when none has.
  const Font& For(char32_t character) const;

  struct ShapedGlyph {
    uint32_t glyph;
    uint32_t character;  // the place in the text that it belongs to
    float advance;
    Vec2 offset;
  };
  // Puts letters that stand side by side into glyphs, all of this font: ligatures, accents, kerning.
  void Shape(std::u32string_view text, std::vector<ShapedGlyph>& glyphs) const;

  // How a glyph looks: a part of the atlas, which holds distances to the glyph's edge.
  struct Picture {
    Rect place;   // from the pen's position, with a margin for outlines
    Rect pixels;  // in the atlas; empty for blanks
  };
  const Picture& PictureOf(uint32_t glyph) const;
  const AssetRef<Texture>& Atlas() const;
  // Changes when any font's atlas is replaced by a larger one: places in it are other fractions then.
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
