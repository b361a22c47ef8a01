#pragma once

#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

// Tweens for the user interface. They belong to the object that they change, and end with it.

namespace engine {

ValueTween<float> FadeTo(CanvasGroup& group, float alpha, float seconds);
ValueTween<float> FadeTo(Graphic& graphic, float alpha, float seconds);
ValueTween<Color> ColorTo(Graphic& graphic, const Color& color, float seconds);
ValueTween<float> FillTo(Image& image, float amount, float seconds);
ValueTween<Vec2> MoveTo(RectTransform& rect, Vec2 anchoredPosition, float seconds);
ValueTween<Vec2> SizeTo(RectTransform& rect, Vec2 sizeDelta, float seconds);
ValueTween<Vec2> ScrollTo(ScrollView& view, Vec2 normalizedPosition, float seconds);
ValueTween<int> RevealTo(Label& label, int visibleCharacters, float seconds);
// Writes the text from its start. Characters that aren't reached yet are replaced by random ones of `scramble` (ASCII),
// or hidden if that is empty. Tags stay unchanged.
inline constexpr std::string_view kDigits = "0123456789";
Tween TextTo(Label& label, std::string text, float seconds, std::string scramble = std::string(kDigits));

}  // namespace engine
