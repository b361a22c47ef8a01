/*
 * Covers text from its tags to its layout. The parser is tested by itself, by writing its spans
 * back as short strings, and the rest goes through labels that stand alone without a canvas. Most
 * questions about width, lines, links and carets are answered right after a change, without a
 * frame; only the tests that wait for a sprite or a tween step the app.
 */
#include "engine/locale/StringTables.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RichText.h"
#include "engine/ui/UiTweens.h"

namespace engine {
namespace {

class LabelTest : public testing::Test {
 protected:
  // The default width of 1000 keeps the short test texts on one line, so only tests that set a
  // smaller width see them wrap.
  Label& AddLabel(std::string text, Vec2 size = {1000, 100}) {
    SceneObject& object = CreateObject<RectTransform>("Label");
    RectTransform::Of(object)->SetSizeDelta(size);
    auto& label = object.AddComponent<Label>();
    label.SetText(std::move(text));
    return label;
  }

  HeadlessApp app;
};

TEST(RichText, UnderstandsItsTagsAndShowsAllOthers) {
  // Writes each span as [look text], naming only what differs from the plain look of size 20.
  // Sprites follow at the end, with a star for tinted ones.
  const auto parse = [](std::string_view text) {
    const RichText parsed = RichText::Parse(text, {20, false, false, std::nullopt, -1}, true);
    std::string shown;
    // Spans store only where they end, so each one starts where the one before it stopped.
    size_t start = 0;
    for (const RichText::Span& span : parsed.spans) {
      const TextLook& look = span.look;
      shown += '[';
      if (look.size != 20) shown += std::to_string(static_cast<int>(look.size)) + ' ';
      if (look.isBold) shown += "b ";
      if (look.isItalic) shown += "i ";
      if (look.color) shown += look.color->ToString() + ' ';
      if (look.link >= 0) shown += parsed.links[static_cast<size_t>(look.link)] + ' ';
      for (; start < span.end; ++start)
        shown += parsed.characters[start] == kSpriteCharacter ? '@' : static_cast<char>(parsed.characters[start]);
      shown += ']';
    }
    for (const TextSprite& sprite : parsed.sprites)
      shown += sprite.sheet + '/' + sprite.name + (sprite.isTinted ? "*" : "");
    return shown;
  };
  // Tags may close in a different order than they opened, and a closed colour gives way to the one
  // around it. Unknown tags and bad values stay in the text as they were written.
  const std::vector<std::array<std::string, 2>> cases = {
      {"plain", "[plain]"},
      {"", "[]"},
      {"a<b>b<i>c</b>d</i>e", "[a][b b][b i c][i d][e]"},
      {"<color=#FF0000>red</color> <size=60>big</size>", "[#FF0000FF red][ ][60 big]"},
      {"<color=#FF0000><color=#00FF00>g</color>r</color>", "[#00FF00FF g][#FF0000FF r]"},
      {"<link=\"shop\">go</link>", "[shop go]"},
      {"<sprite=\"TextIcons\" name=\"Vazar_0\" tint=1> 5", "[@ 5]TextIcons/Vazar_0*"},
      {"<sprite=\"Icons\" name=\"A\">", "[@]Icons/A"},
      {"1 < 2 <u>x</u> <color=red> <size=-1> <>", "[1 < 2 <u>x</u> <color=red> <size=-1> <>]"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(parse(text), expected) << text;
}

TEST_F(LabelTest, BreaksLinesBetweenWords) {
  Label& label = AddLabel("one two three");
  const auto width = [&](std::string text) {
    label.SetText(std::move(text));
    return label.Sizes(Axis::X).preferred;
  };
  // The order matters: the full text is measured last and stays in the label for the cases below.
  const float two = width("one two"), all = width("one two three");
  EXPECT_GT(all, two);
  struct Case {
    float width;
    int lines;
  };
  // Exact widths still fit. One unit less than the full text moves "three" to a second line, and
  // one unit less than "one two" leaves each word on its own line.
  for (const Case& c : {Case{all, 1}, Case{all - 1, 2}, Case{two, 2}, Case{two - 1, 3}}) {
    label.GetRect().SetSize(Axis::X, c.width);
    EXPECT_EQ(label.LineCount(), c.lines) << c.width;
  }
  label.SetWrapping(false);
  EXPECT_EQ(label.LineCount(), 1);
  label.SetText("a\n\nb\n");
  // The line break at the end opens an empty fourth line. Line breaks count as characters too, so
  // there are five.
  EXPECT_EQ(label.LineCount(), 4);
  EXPECT_EQ(label.CharacterCount(), 5);
  // A word that is too long for its line is broken without losing characters.
  label.SetWrapping(true);
  label.SetText("aaaaaaaaaa");
  label.GetRect().SetSize(Axis::X, label.Sizes(Axis::X).preferred / 2);
  EXPECT_EQ(label.LineCount(), 2);
}

TEST_F(LabelTest, FindsLinksAndCarets) {
  Label& label = AddLabel("go to <link=\"shop\">the shop</link>");
  label.SetAlignment(Alignment::MiddleCenter);
  // Places count only shown characters: "go to " has 6, so the link starts at 6, and 14 is the end
  // of the text.
  const Label::Caret start = label.CaretAt(0), link = label.CaretAt(6), end = label.CaretAt(14);
  EXPECT_NEAR(start.foot.x, -end.foot.x, 0.01f);
  EXPECT_NEAR(start.foot.y, -start.height / 2, 0.01f);
  // Two units to the right is inside the link, two to the left is in the space before it, and 40
  // up is off the line.
  EXPECT_EQ(label.LinkAt({link.foot.x + 2, 0}), "shop");
  EXPECT_EQ(label.LinkAt({link.foot.x - 2, 0}), "");
  EXPECT_EQ(label.LinkAt({link.foot.x + 2, 40}), "");
  EXPECT_EQ(label.CharacterAt({link.foot.x + 1, 0}), 6);
  EXPECT_EQ(label.CharacterAt({400, 0}), 14);
}

TEST_F(LabelTest, DefaultFontHasTheUsedCharacters) {
  AssetHandle<Font> font = Load<Font>(Font::kDefault);
  font.Wait();
  std::vector<Font::ShapedGlyph> glyphs;
  font.Result()->Shape(U"∞▲▼▶◀Жéß", glyphs);
  ASSERT_EQ(glyphs.size(), 8);
  // Glyph 0 is what a font gives for a character it does not have.
  for (const Font::ShapedGlyph& glyph : glyphs) EXPECT_NE(glyph.glyph, 0) << glyph.character;
}

TEST_F(LabelTest, MakesRoomForSpritesWhenTheyArrive) {
  app.Assets().AddFile("Wide", R"({"format": 1, "type": "SpriteAtlas", "texture": {"asset": "UI/TextIcons.texture"},
                                   "sprites": [{"name": "A", "rect": [0, 0, 64, 32]}]})");
  const Label& label = AddLabel("<sprite=\"Wide\" name=\"A\"> 5");
  // Measured before a frame has run. The steps below give the atlas time to load, after which the
  // sprite needs its own room.
  const float before = label.Sizes(Axis::X).preferred;
  for (int i = 0; i < 5; ++i) app.Step();
  EXPECT_GT(label.Sizes(Axis::X).preferred, before + 20);
}

TEST_F(LabelTest, WritesItselfWithScrambledDigits) {
  Label& label = AddLabel("");
  // With a linear ease, half the time sets half of the four digits. The others are already there
  // in scrambled form, so the count is 4 from then on, and the tags are not written letter by
  // letter.
  TextTo(label, "<b>1234</b>", 1).SetEase(Ease::Linear);
  app.Step(0.5);
  EXPECT_EQ(label.Text().substr(0, 5), "<b>12");
  EXPECT_EQ(label.CharacterCount(), 4);
  app.Step(0.5);
  EXPECT_EQ(label.Text(), "<b>1234</b>");
}

}  // namespace
}  // namespace engine
