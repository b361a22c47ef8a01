#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/math/Types.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Font.h"
#include "engine/ui/RichText.h"

namespace engine {

struct TextGlyph {
  const Font* font;    // null for sprites
  uint32_t glyph;      // in the font; for a sprite its index in the text
  uint32_t character;  // the index of the glyph's character in the text
  uint32_t span;
  Vec2 offset;  // relative to the pen
  float advance;
  float x = 0;  // the pen's position in the line
};

// The glyphs and lines of a text. Positions are relative to the upper left corner; y is negative downwards.
class TextLayout {
 public:
  struct Line {
    uint32_t firstGlyph;
    uint32_t endGlyph;
    uint32_t firstCharacter;
    uint32_t endCharacter;  // excludes the line break itself
    float width = 0;        // excludes trailing blanks
    float top = 0;
    float height = 0;
    float baseline = 0;
  };

  // `onSpritesLoaded` is called when pictures in the text were loaded: then make the layout again.
  TextLayout(std::string_view text, const TextLook& look, bool hasTags, AssetRef<Font> font,
             std::function<void()> onSpritesLoaded);

  // Breaks the text into lines of that width; use infinity for no limit.
  void Break(float width);

  const RichText& Text() const { return _text; }
  const std::vector<TextGlyph>& Glyphs() const { return _glyphs; }
  const std::vector<Line>& Lines() const { return _lines; }
  const TextLook& LookOf(const TextGlyph& glyph) const { return _text.spans[glyph.span].look; }
  float UnbrokenWidth() const { return _unbrokenWidth; }
  float Height() const { return _lines.back().top + _lines.back().height; }

  struct SpritePicture {
    AssetRef<Texture> texture;
    Rect uv;
    Vec2 size = {1, 1};
  };
  // Has no texture until the picture is loaded.
  const SpritePicture& SpriteOf(const TextGlyph& glyph) const { return _sprites[glyph.glyph]; }

 private:
  void FindSprites();
  void Shape();
  void AddLine(Line line);

  RichText _text;
  AssetRef<Font> _font;
  std::function<void()> _onSpritesLoaded;
  std::vector<TextGlyph> _glyphs;
  std::vector<Line> _lines;
  float _unbrokenWidth = 0;
  float _brokenAt = -1;
  std::vector<SpritePicture> _sprites;
  std::vector<AssetHandle<SpriteAtlas>> _sheets;
  std::vector<Subscription> _loading;
};

}  // namespace engine
