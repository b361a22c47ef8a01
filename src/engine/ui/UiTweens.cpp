/*
 * Makes tweens that change properties of user interface objects. Most of them only pass a getter,
 * a setter, the target value and the duration to TweenTo. TextTo has its own target instead, which
 * builds the shown string anew at each step from the full text, the tags and random characters.
 */
#include "engine/ui/UiTweens.h"

#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace engine {

// Both functions capture the group by reference, so the tween must not outlive it. The address
// given first names the object that the tween belongs to. The other tweens here follow the same
// pattern.
ValueTween<float> FadeTo(CanvasGroup& group, float alpha, float seconds) {
  return TweenTo<float>(
      &group, [&group] { return group.Alpha(); }, [&group](float value) { group.SetAlpha(value); }, alpha, seconds);
}
ValueTween<float> FadeTo(Graphic& graphic, float alpha, float seconds) {
  return TweenTo<float>(
      &graphic, [&graphic] { return graphic.Alpha(); }, [&graphic](float value) { graphic.SetAlpha(value); }, alpha,
      seconds);
}
ValueTween<Color> ColorTo(Graphic& graphic, const Color& color, float seconds) {
  return TweenTo<Color>(
      &graphic, [&graphic] { return graphic.GetColor(); }, [&graphic](Color value) { graphic.SetColor(value); }, color,
      seconds);
}
ValueTween<float> FillTo(Image& image, float amount, float seconds) {
  return TweenTo<float>(
      &image, [&image] { return image.FillAmount(); }, [&image](float value) { image.SetFillAmount(value); }, amount,
      seconds);
}
ValueTween<Vec2> MoveTo(RectTransform& rect, Vec2 anchoredPosition, float seconds) {
  return TweenTo<Vec2>(
      &rect, [&rect] { return rect.AnchoredPosition(); }, [&rect](Vec2 value) { rect.SetAnchoredPosition(value); },
      anchoredPosition, seconds);
}
ValueTween<Vec2> SizeTo(RectTransform& rect, Vec2 sizeDelta, float seconds) {
  return TweenTo<Vec2>(
      &rect, [&rect] { return rect.SizeDelta(); }, [&rect](Vec2 value) { rect.SetSizeDelta(value); }, sizeDelta,
      seconds);
}
ValueTween<Vec2> ScrollTo(ScrollView& view, Vec2 normalizedPosition, float seconds) {
  return TweenTo<Vec2>(
      &view, [&view] { return view.NormalizedPosition(); }, [&view](Vec2 value) { view.SetNormalizedPosition(value); },
      normalizedPosition, seconds);
}
ValueTween<int> RevealTo(Label& label, int visibleCharacters, float seconds) {
  return TweenTo<int>(
      &label, [&label] { return label.MaxVisibleCharacters(); },
      [&label](int value) { label.SetMaxVisibleCharacters(value); }, visibleCharacters, seconds);
}

namespace {

// Calls `f` with each visible character and each tag of a text.
template <class F>
void ForPieces(std::string_view text, bool isRich, F f) {
  // For rich text, "<b>Hi</b>" gives four pieces: a tag, H, i and a tag. Each turn must take at
  // least one byte, or the loop wouldn't end.
  while (!text.empty()) {
    // A '<' without a later '>' counts as a normal character. Otherwise all up to the next '>' is
    // a tag, whatever it contains.
    const size_t close = isRich && text[0] == '<' ? text.find('>') : std::string_view::npos;
    const bool isTag = close != std::string_view::npos;
    std::string_view rest = text;
    if (isTag) {
      rest.remove_prefix(close + 1);
    } else {
      TakeCharacter(rest);
    }
    f(text.substr(0, text.size() - rest.size()), isTag);
    text = rest;
  }
}

// Holds its own copies of the strings, but only a reference to the label, which therefore has to
// live as long as the tween.
struct TextWriting final : TweenTarget {
  TextWriting(Label& l, std::string t, std::string s) : label(l), text(std::move(t)), scramble(std::move(s)) {}

  void Start() override {
    length = 0;
    // Counts characters without tags, the same way as Set does, so that both agree on the places.
    ForPieces(text, label.IsRich(), [this](std::string_view, bool isTag) { length += !isTag; });
  }

  void Set(float factor) override {
    // The end writes the exact text, independent of rounding and random characters.
    if (factor == 1) return label.SetText(text);
    // Rounds down: for "<b>Hello</b>" at factor 0.5, 2 of 5 characters are reached. The label gets
    // both tags, "He" and three random characters.
    const auto reached = static_cast<int>(factor * static_cast<float>(length));
    std::string shown;
    int place = 0;
    ForPieces(text, label.IsRich(), [&](std::string_view piece, bool isTag) {
      // The place advances only for characters, because the test for a tag comes first and ends
      // the condition.
      if (isTag || place++ < reached) {
        shown += piece;
      } else if (!scramble.empty()) {
        // Spaces stay, so that the gaps between words are in place from the start. The choice is
        // by byte, so a longer character in `scramble` would be torn apart.
        shown += piece == " "
                     ? ' '
                     : scramble[static_cast<size_t>(PresentationRandom::Int(0, static_cast<int>(scramble.size())))];
      }
    });
    label.SetText(std::move(shown));
  }

  Label& label;
  std::string text;
  std::string scramble;
  int length = 0;
};

}  // namespace

Tween TextTo(Label& label, std::string text, float seconds, std::string scramble) {
  return Tween(&label, std::make_unique<TextWriting>(label, std::move(text), std::move(scramble)), seconds);
}

}  // namespace engine
