#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/locale/LocalizedString.h"
#include "engine/scene/EventList.h"
#include "engine/ui/Font.h"
#include "engine/ui/Graphics.h"

namespace engine {

class TextLayout;
struct TextGlyph;

struct FontStyle {
  ENGINE_RECORD(FontStyle)
  bool bold = false;
  bool italic = false;

  friend bool operator==(const FontStyle&, const FontStyle&) = default;
};

// Shows a text. Rich text has tags, each with its end tag where it makes sense; others than these are shown as text:
//
//   <color=#RRGGBB> <size=60> <b> <i> <link="shop"> <sprite="Sheet" name="X" tint=1>
//
// A sprite is as high as the line, counts as one character, and takes the text's colour with tint=1. "Sheet" is the
// address of a sprite atlas.
class Label final : public Graphic, public ILayoutElement {
 public:
  ENGINE_TYPE(Label)
  Label();
  ~Label() override;

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  // None: Font::kDefault.
  const AssetRef<Font>& GetFont() const { return _font; }
  void SetFont(AssetRef<Font> font);
  float FontSize() const { return _fontSize; }
  void SetFontSize(float size);
  FontStyle Style() const { return _style; }
  void SetStyle(FontStyle style);
  Alignment GetAlignment() const { return _alignment; }
  void SetAlignment(Alignment alignment);
  // Whether lines end at the rectangle's right edge, or only where the text says so.
  bool IsWrapping() const { return _wrapping; }
  void SetWrapping(bool wrapping);
  // Off for what players wrote.
  bool IsRich() const { return _rich; }
  void SetRich(bool rich);

  // Shows only the first ones; the layout stays as it is for all. -1: all.
  int MaxVisibleCharacters() const { return _maxVisibleCharacters; }
  void SetMaxVisibleCharacters(int count);

  // --- Of the text as it is laid out now

  int CharacterCount() const;  // without tags
  int LineCount() const;
  // The text of the link at a point of its own space; empty when there is none.
  std::string_view LinkAt(Vec2 point) const;
  // Where the caret stands before that character: its foot, in its own space, and its height.
  struct Caret {
    Vec2 foot;
    float height;
  };
  Caret CaretAt(int character) const;
  // The character before which the caret is nearest to the point.
  int CharacterAt(Vec2 point) const;

  // The text's own size; heights for the present width.
  LayoutSizes Sizes(Axis axis) const override;

  void OnAnimated() override;

 protected:
  void Draw(GraphicPainter& painter) override;

 private:
  void MarkText();
  const TextLayout& Layout() const;
  Vec2 Start() const;
  float StartOf(float lineWidth) const;
  void DrawLetter(GraphicPainter& painter, const TextGlyph& glyph, Vec2 pen);
  void DrawSprite(GraphicPainter& painter, const TextGlyph& glyph, Vec2 pen);

  std::string _text;
  AssetRef<Font> _font;
  float _fontSize = 24;
  FontStyle _style;
  Alignment _alignment = Alignment::UpperLeft;
  bool _wrapping = true;
  bool _rich = true;
  int _maxVisibleCharacters = -1;
  mutable std::unique_ptr<TextLayout> _layout;  // made when it is asked for
  mutable bool _isLayoutStale = true;
};

// Nothing without a label.
void SetText(const Ref<Label>& label, std::string text);

// Keeps the label on the same object at a localized text. Disabled, it writes nothing.
class LocalizedText final : public Component {
 public:
  ENGINE_TYPE(LocalizedText)

  LocalizedString& GetString() { return _string; }
  void SetString(const LocalizedString& string);
  // When the label was written: on enabling, and when string, variables or language change. Gives the text.
  EventList& OnTextUpdated() { return _onTextUpdated; }
  void Refresh();

  void OnEnable() override;
  void OnDisable() override { _watching.End(); }

 private:
  LocalizedString _string;
  EventList _onTextUpdated;
  Subscription _watching;
};

}  // namespace engine
