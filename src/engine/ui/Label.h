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

// Shows a text. Rich text may have these tags, with end tags where necessary; unknown tags are shown as text:
//
//   <color=#RRGGBB> <size=60> <b> <i> <link="shop"> <sprite="Sheet" name="X" tint=1>
//
// A sprite is as high as the line, counts as one character, and has the text's colour if tint=1. "Sheet" is the address
// of a sprite atlas.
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
  // Whether long lines are wrapped at the rectangle's right edge.
  bool IsWrapping() const { return _wrapping; }
  void SetWrapping(bool wrapping);
  // Whether the text may have tags. Disable it for texts by players.
  bool IsRich() const { return _rich; }
  void SetRich(bool rich);

  // Shows only the first characters, without changing the layout. -1: all.
  int MaxVisibleCharacters() const { return _maxVisibleCharacters; }
  void SetMaxVisibleCharacters(int count);

  // --- Functions for the current layout of the text

  int CharacterCount() const;  // without tags
  int LineCount() const;
  // The text of the link at a point in local space; empty when there is none.
  std::string_view LinkAt(Vec2 point) const;
  // The position of the caret before a character: its lower end in local space, and its height.
  struct Caret {
    Vec2 foot;
    float height;
  };
  Caret CaretAt(int character) const;
  // The index of the character whose caret position is nearest to the point.
  int CharacterAt(Vec2 point) const;

  // The size of the text; the height depends on the current width.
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
  mutable std::unique_ptr<TextLayout> _layout;  // made on demand
  mutable bool _isLayoutStale = true;
};

// Does nothing when `label` is empty.
void SetText(const Ref<Label>& label, std::string text);

// Shows a localized text in the label on the same object, and updates it. Does nothing while disabled.
class LocalizedText final : public Component {
 public:
  ENGINE_TYPE(LocalizedText)

  LocalizedString& GetString() { return _string; }
  void SetString(const LocalizedString& string);
  // Raised with the text when the label was updated: after enabling, and for changes of string, variables or language.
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
