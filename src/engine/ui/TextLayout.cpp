/*
 * Turns a text into positioned glyphs and lines. The constructor parses the text, looks up its
 * pictures, shapes the glyphs once and breaks them without a limit to learn the natural width.
 * Later calls of Break reuse these glyphs: they rewrite only the pen positions and the list of
 * lines. Glyphs, spans, characters and pictures refer to each other by index, so their order must
 * stay as the parse and Shape made it.
 */
#include "engine/ui/TextLayout.h"

namespace engine {

namespace {

constexpr float kBoldAdvance = 0.02f;  // bold letters need more room

bool IsBlank(char32_t c) {
  return c == ' ' || c == '\t' || c == 0x200B;
}

// Returns whether a line may break after the character anywhere, as in Chinese and its neighbours.
bool IsIdeograph(char32_t c) {
  return (c >= 0x2E80 && c < 0xA000) || (c >= 0xAC00 && c < 0xD7A4) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFF00 && c < 0xFFEF) || (c >= 0x20000 && c < 0x40000);
}

bool CanBreakAfter(char32_t c) {
  return IsBlank(c) || c == '-' || IsIdeograph(c);
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextLook& look, bool hasTags, AssetRef<Font> font,
                       std::function<void()> onSpritesLoaded)
    : _text(RichText::Parse(text, look, hasTags)),
      _font(std::move(font)),
      _onSpritesLoaded(std::move(onSpritesLoaded)) {
  // The pictures come first, because Shape reads their sizes. The unlimited break comes before the
  // loop, which takes the widest of its lines.
  if (!_text.sprites.empty()) FindSprites();
  Shape();
  Break(INFINITY);
  for (const Line& line : _lines) _unbrokenWidth = std::max(_unbrokenWidth, line.width);
}

void TextLayout::FindSprites() {
  for (const TextSprite& sprite : _text.sprites) {
    // The entry is added before anything can fail, so that the index of a picture equals that of
    // its sprite in the text. A picture that isn't found keeps the size 1 x 1 and takes a square
    // place.
    SpritePicture& picture = _sprites.emplace_back();
    AssetHandle<SpriteAtlas>& sheet = _sheets.emplace_back(Load<SpriteAtlas>(sprite.sheet));
    // Only sheets that are still loading get the callback; the pictures of finished ones are
    // already used below.
    if (!sheet.IsDone()) _loading.push_back(sheet.OnDone(_onSpritesLoaded));
    const AssetRef<SpriteAtlas> atlas = sheet.Result();
    const AtlasSprite* found = atlas ? atlas->Find(sprite.name) : nullptr;
    if (!found || !atlas->Texture()) continue;
    const Sprite whole(atlas->Texture(), found->rect);
    picture = {whole.Texture(), whole.TextureRect(), found->rect.Size()};
  }
}

void TextLayout::Shape() {
  const std::u32string_view all = _text.characters;
  std::vector<Font::ShapedGlyph> shaped;
  _glyphs.reserve(all.size());
  uint32_t sprite = 0;
  size_t start = 0;
  for (uint32_t span = 0; span < _text.spans.size(); ++span) {
    const TextLook& look = _text.spans[span].look;
    while (start < _text.spans[span].end) {
      if (all[start] == kSpriteCharacter && sprite < _sprites.size()) {
        const Vec2 size = _sprites[sprite].size;
        // The picture is as high as a line and keeps its proportions: at size 20, with a line
        // height of 1.2 and 64 x 32 pixels, it is 20 * 1.2 * 64 / 32 = 48 wide. The lower limit of
        // 1 prevents a division by zero.
        const float width = look.size * _font->LineHeight() * size.x / std::max(size.y, 1.0f);
        _glyphs.push_back({nullptr, sprite++, static_cast<uint32_t>(start++), span, {}, width});
        continue;
      }
      // Shapes as many letters together as one font can show.
      const Font& font = _font->For(all[start]);
      // A run has at least one character, so the loop always advances. It also ends at the span,
      // because the look changes there.
      size_t end = start + 1;
      while (end < _text.spans[span].end && all[end] != kSpriteCharacter && &_font->For(all[end]) == &font) ++end;
      shaped.clear();
      font.Shape(all.substr(start, end - start), shaped);
      for (const Font::ShapedGlyph& glyph : shaped) {
        const char32_t character = all[start + glyph.character];
        // A font's measures are for size 1, so the extra for bold letters grows with the size:
        // 0.02 * 20 = 0.4. A line break takes no room.
        const float advance = character == '\n' ? 0 : glyph.advance + (look.isBold ? kBoldAdvance : 0);
        _glyphs.push_back({&font, glyph.glyph, static_cast<uint32_t>(start) + glyph.character, span,
                           glyph.offset * look.size, advance * look.size});
      }
      start = end;
    }
  }
}

void TextLayout::Break(float width) {
  // Rounding must not break a line that was given exactly its own width.
  width += 0.01f;
  // Each width that holds the longest line gives the same result. Treating them all as infinite
  // lets the next check skip the work when a wide box is resized.
  if (width >= _unbrokenWidth && !_lines.empty()) width = INFINITY;
  if (width == _brokenAt) return;
  _brokenAt = width;
  _lines.clear();
  const std::u32string& all = _text.characters;
  const auto count = static_cast<uint32_t>(_glyphs.size());
  Line line = {0, 0, 0, 0};
  float pen = 0;
  uint32_t next = 0;      // the glyph that a new line may begin with
  float widthAtNext = 0;  // width of the line if it ends before that glyph
  const auto begin = [&](uint32_t glyph) {
    line = {glyph, glyph, glyph < count ? _glyphs[glyph].character : static_cast<uint32_t>(all.size()), 0};
    pen = 0;
    next = glyph;
  };
  const auto end = [&](uint32_t glyph, uint32_t character, float lineWidth) {
    line.endGlyph = glyph;
    line.endCharacter = character;
    line.width = lineWidth;
    AddLine(line);
  };
  for (uint32_t i = 0; i < count; ++i) {
    TextGlyph& glyph = _glyphs[i];
    const char32_t character = all[glyph.character];
    if (character == '\n') {
      end(i, glyph.character, line.width);
      begin(i + 1);
      continue;
    }
    const bool isBlank = IsBlank(character);
    // A blank may stand beyond the limit. The first glyph of a line stays even if it is too wide,
    // otherwise the loop would never get past it.
    if (!isBlank && pen + glyph.advance > width && i > line.firstGlyph) {
      const bool hasPlace = next > line.firstGlyph;
      // With a width of 10 and advances of 3, "ab cd" overflows at c (9 + 3). The line ends before
      // c with width 6, without the blank, and c begins the next line. Without such a place, the
      // word is cut at the current glyph.
      const uint32_t from = hasPlace ? next : i;
      end(from, _glyphs[from].character, hasPlace ? widthAtNext : line.width);
      begin(from);
      // The loop's increment leads back to `from`, whose position is then set anew. `from` is
      // greater than the line's first glyph, so this can't go below 0.
      i = from - 1;
      continue;
    }
    glyph.x = pen;
    pen += glyph.advance;
    if (!isBlank) line.width = pen;
    if (CanBreakAfter(character)) {
      next = i + 1;
      widthAtNext = line.width;
    }
  }
  // Adds the last line even if it is empty, so there is always at least one. Height relies on
  // that.
  end(count, static_cast<uint32_t>(all.size()), line.width);
}

void TextLayout::AddLine(Line line) {
  float ascent = 0;
  const auto fit = [&](float size) {
    line.height = std::max(line.height, _font->LineHeight() * size);
    // Half of the font's gap lies above the letters, half below.
    const float gap = _font->LineHeight() - _font->Ascent() - _font->Descent();
    ascent = std::max(ascent, (_font->Ascent() + gap / 2) * size);
  };
  for (uint32_t i = line.firstGlyph; i < line.endGlyph; ++i) fit(LookOf(_glyphs[i]).size);
  if (line.firstGlyph == line.endGlyph) {
    // An empty line is as high as the text before it.
    const uint32_t span = line.firstGlyph > 0 ? _glyphs[line.firstGlyph - 1].span : 0;
    // Reads span 0 for an empty text too, so the parsed text needs at least one span.
    fit(_text.spans[span].look.size);
  }
  line.top = _lines.empty() ? 0 : _lines.back().top + _lines.back().height;
  line.baseline = line.top + ascent;
  _lines.push_back(line);
}

}  // namespace engine
