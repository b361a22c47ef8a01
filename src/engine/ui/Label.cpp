/*
 * Keeps a text with its look, turns it into glyphs on demand, and draws them as textured quads.
 * Changes that affect the glyphs pass through MarkText, which makes the cached layout stale; the
 * next call of Layout builds a new one. Queries, measuring and drawing go through Layout first, so
 * they see the same lines. The layout counts distances downwards from the top of the text, while
 * local space has y upwards, which explains the minus signs. LocalizedText feeds its label through
 * SetText when it is enabled or its string changes.
 */
#include "engine/ui/Label.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/GraphicPainter.h"
#include "engine/ui/TextLayout.h"
#include "engine/ui/UiHost.h"

namespace engine {

namespace {

constexpr float kBoldness = 0.08f;  // of the font's distance field
// Sideways shift per unit of height: with 0.2, a point 10 above the baseline moves 2 to the right.
constexpr float kSlant = 0.2f;

}  // namespace

void FontStyle::Describe(TypeBuilder<FontStyle>& t) {
  t.Field("bold", &FontStyle::bold);
  t.Field("italic", &FontStyle::italic);
}

void Label::Describe(TypeBuilder<Label>& t) {
  t.Base<Graphic>().Implements<ILayoutElement>();
  t.Field("text", &Label::_text);
  t.Field("font", &Label::_font);
  t.Field("fontSize", &Label::_fontSize);
  t.Field("style", &Label::_style);
  t.Field("alignment", &Label::_alignment);
  t.Field("wrapping", &Label::_wrapping);
  t.Field("rich", &Label::_rich);
  t.Field("maxVisibleCharacters", &Label::_maxVisibleCharacters);
}

Label::Label() = default;
Label::~Label() = default;

// --- Text

void Label::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  MarkText();
}
void Label::SetFont(AssetRef<Font> font) {
  if (font == _font) return;
  _font = std::move(font);
  MarkText();
}
void Label::SetFontSize(float size) {
  // The exchange stores the new value and returns the old one, so setting an equal value costs no
  // new layout.
  if (std::exchange(_fontSize, size) != size) MarkText();
}
void Label::SetStyle(FontStyle style) {
  if (std::exchange(_style, style) != style) MarkText();
}
void Label::SetRich(bool rich) {
  if (std::exchange(_rich, rich) != rich) MarkText();
}
void Label::SetWrapping(bool wrapping) {
  if (std::exchange(_wrapping, wrapping) != wrapping) MarkText();
}
void Label::SetAlignment(Alignment alignment) {
  // Alignment only moves finished lines, and their places are computed while drawing, so the
  // layout stays valid.
  if (std::exchange(_alignment, alignment) != alignment) MarkChanged();
}
void Label::SetMaxVisibleCharacters(int count) {
  if (std::exchange(_maxVisibleCharacters, count) != count) MarkChanged();
}

// The layout is only flagged here, so several changes in a row cost one rebuild. Groups above are
// marked too, because the text may now need another size.
void Label::MarkText() {
  _isLayoutStale = true;
  MarkChanged();
  MarkLayout(Object());
}

// Which field was changed isn't known here, so the glyphs are assumed to be affected.
void Label::OnAnimated() {
  MarkText();
}

const TextLayout& Label::Layout() const {
  if (_isLayoutStale) {
    // Without a colour, letters take the label's colour while drawing, so a new colour needs no
    // new layout. A link of -1 means none; LinkAt tests for that.
    const TextLook look = {_fontSize, _style.bold, _style.italic, std::nullopt, -1};
    // The old layout goes after the new one is made, because the sprites that it loaded are mostly needed again.
    _layout = std::make_unique<TextLayout>(_text, look, _rich, _font ? _font : UiHost::Current().DefaultFont(),
                                           [this] { const_cast<Label*>(this)->MarkText(); });
    _isLayoutStale = false;
  }
  // Done at each call, because the rectangle's width can change without making the glyphs stale.
  _layout->Break(_wrapping ? GetRect().Size().x : INFINITY);
  return *_layout;
}

// --- Places of lines and characters

// Returns the upper left corner of the text, if its lines were as wide as the rectangle.
Vec2 Label::Start() const {
  const Rect rect = GetRect().LocalRect();
  // Negative when the text is higher than the rectangle; centred text then sticks out equally
  // above and below. With a height of 100, a text of 40 and middle alignment, the text starts 30
  // below the top.
  const float room = rect.height - Layout().Height();
  return {rect.x, rect.Max().y - room * (1 - AlignedAt(_alignment, Axis::Y))};
}

// Offset of a line from the left edge: a centred line of 120 in a width of 200 starts at 40.
float Label::StartOf(float lineWidth) const {
  return (GetRect().Size().x - lineWidth) * AlignedAt(_alignment, Axis::X);
}

int Label::CharacterCount() const {
  return static_cast<int>(Layout().Text().characters.size());
}
int Label::LineCount() const {
  return static_cast<int>(Layout().Lines().size());
}

std::string_view Label::LinkAt(Vec2 point) const {
  const TextLayout& layout = Layout();
  const Vec2 place = point - Start();
  for (const TextLayout::Line& line : layout.Lines()) {
    // The lower bound belongs to the line and the upper one doesn't, so a point on the border of
    // two adjoining lines hits just one.
    if (-place.y < line.top || -place.y >= line.top + line.height) continue;
    const float x = place.x - StartOf(line.width);
    for (uint32_t i = line.firstGlyph; i < line.endGlyph; ++i) {
      const TextGlyph& glyph = layout.Glyphs()[i];
      const int link = layout.LookOf(glyph).link;
      if (link >= 0 && x >= glyph.x && x < glyph.x + glyph.advance)
        return layout.Text().links[static_cast<size_t>(link)];
    }
  }
  return {};
}

// Takes the last line that starts at or before the character. Negative indices count as 0, and an
// index past the end gives the end of the last line. The layout must have at least one line.
Label::Caret Label::CaretAt(int character) const {
  const TextLayout& layout = Layout();
  const auto wanted = static_cast<uint32_t>(std::max(character, 0));
  const auto& lines = layout.Lines();
  const TextLayout::Line* line = &lines.front();
  for (const TextLayout::Line& each : lines)
    if (each.firstCharacter <= wanted) line = &each;
  float x = 0;
  // Ends with the right edge of the last glyph before the character, or 0 at the start of a line.
  for (uint32_t i = line->firstGlyph; i < line->endGlyph && layout.Glyphs()[i].character < wanted; ++i)
    x = layout.Glyphs()[i].x + layout.Glyphs()[i].advance;
  return {Start() + Vec2{StartOf(line->width) + x, -line->top - line->height}, line->height};
}

int Label::CharacterAt(Vec2 point) const {
  const TextLayout& layout = Layout();
  const Vec2 place = point - Start();
  const auto& lines = layout.Lines();
  const TextLayout::Line* line = &lines.front();
  for (const TextLayout::Line& each : lines)
    if (each.top <= -place.y) line = &each;
  const float x = place.x - StartOf(line->width);
  for (uint32_t i = line->firstGlyph; i < line->endGlyph; ++i) {
    const TextGlyph& glyph = layout.Glyphs()[i];
    // The middle of a glyph decides: with x = 10 and an advance of 8, a point at 13 gives this
    // character, and one at 15 goes on to the next.
    if (x < glyph.x + glyph.advance / 2) return static_cast<int>(glyph.character);
  }
  return static_cast<int>(line->endCharacter);
}

LayoutSizes Label::Sizes(Axis axis) const {
  // The width is that of unbroken lines, so it doesn't depend on the width that the layout sets
  // afterwards. The minimum of 0 lets groups shrink the label.
  return {0, axis == Axis::X ? Layout().UnbrokenWidth() : Layout().Height(), -1};
}

// --- Drawing

void Label::Draw(GraphicPainter& painter) {
  const TextLayout& layout = Layout();
  const Vec2 start = Start();
  // A negative limit becomes the largest number, so one comparison serves both cases.
  const size_t visible = _maxVisibleCharacters < 0 ? SIZE_MAX : static_cast<size_t>(_maxVisibleCharacters);
  for (const TextLayout::Line& line : layout.Lines()) {
    const Vec2 lineStart = start + Vec2{StartOf(line.width), -line.baseline};
    for (uint32_t i = line.firstGlyph; i < line.endGlyph; ++i) {
      const TextGlyph& glyph = layout.Glyphs()[i];
      if (glyph.character >= visible) continue;
      const Vec2 pen = lineStart + Vec2{glyph.x, 0} + glyph.offset;
      if (glyph.font) {
        DrawLetter(painter, glyph, pen);
      } else {
        DrawSprite(painter, glyph, pen);
      }
    }
  }
}

// Reads `_layout` directly, so Draw has to call Layout before.
void Label::DrawLetter(GraphicPainter& painter, const TextGlyph& glyph, Vec2 pen) {
  const Font::Picture& picture = glyph.font->PictureOf(glyph.glyph);
  if (picture.pixels.width == 0) return;
  const TextLook& look = _layout->LookOf(glyph);
  Color color = look.color.value_or(GetColor());
  // A colour from a tag still fades with the label. Without one, the label's alpha is already
  // included and must not be applied twice.
  if (look.color) color.a *= GetColor().a;
  const Color32 shown = ToColor32(color);

  const AssetRef<Texture>& atlas = glyph.font->Atlas();
  const Vec2 texel = {1 / static_cast<float>(atlas->Width()), 1 / static_cast<float>(atlas->Height())};
  const Vec2 from = picture.pixels.Min() * texel, to = picture.pixels.Max() * texel;
  const Vec2 min = picture.place.Min() * look.size, max = picture.place.Max() * look.size;
  const float slant = look.isItalic ? kSlant : 0;
  const float boldness = look.isBold ? kBoldness : 0;
  const auto corner = [&](float x, float y, float u, float v) {
    // The shift grows with the height above the baseline and is negative below it, so slanted
    // letters stay in place on the baseline.
    return CanvasVertex{{pen.x + x + y * slant, pen.y + y, 0}, {u, v}, shown, boldness};
  };
  painter.Add(atlas, {corner(min.x, min.y, from.x, from.y), corner(min.x, max.y, from.x, to.y),
                      corner(max.x, max.y, to.x, to.y), corner(max.x, min.y, to.x, from.y)});
}

// Draws a sprite as high as the line, from the descent up.
void Label::DrawSprite(GraphicPainter& painter, const TextGlyph& glyph, Vec2 pen) {
  const TextLayout::SpritePicture& sprite = _layout->SpriteOf(glyph);
  if (!sprite.texture) return;
  // Sprite glyphs have no font of their own, so the label's font gives the height.
  const Font& font = _font ? *_font : *UiHost::Current().DefaultFont();
  const float size = _layout->LookOf(glyph).size;
  // White keeps the sprite's own colours; only the label's alpha is applied.
  const Color white = {1, 1, 1, GetColor().a};
  painter.AddRect(sprite.texture, {pen.x, pen.y - font.Descent() * size, glyph.advance, font.LineHeight() * size},
                  sprite.uv, ToColor32(_layout->Text().sprites[glyph.glyph].isTinted ? GetColor() : white));
}

// --- Localized texts

void SetText(const Ref<Label>& label, std::string text) {
  if (Label* target = label.Get()) target->SetText(std::move(text));
}

void LocalizedText::Describe(TypeBuilder<LocalizedText>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&Label::StaticType()});
  t.Field("string", &LocalizedText::_string);
  t.Field("onTextUpdated", &LocalizedText::_onTextUpdated);
}

void LocalizedText::SetString(const LocalizedString& string) {
  // Ends the old subscription first, so that the former string can't refresh the label any more. A
  // disabled component subscribes later, in OnEnable.
  _watching.End();
  _string = string;
  if (IsActiveAndEnabled()) OnEnable();
}

void LocalizedText::OnEnable() {
  _watching = _string.OnChanged([this] { Refresh(); });
  // The string may have changed while nobody was watching it.
  Refresh();
}

void LocalizedText::Refresh() {
  if (!IsActiveAndEnabled()) return;
  const std::string text = _string.Text();
  // The label is set before the event, so listeners already find the new text in it.
  if (auto* label = Find<Label>()) label->SetText(text);
  _onTextUpdated.Raise(AnyValue(text));
}

}  // namespace engine
