#pragma once

#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

// Tweens of the user interface. They belong to what they change, and end with it.

namespace engine {

ValueTween<float> FadeTo(CanvasGroup& group, float alpha, float seconds);
ValueTween<float> FadeTo(Graphic& graphic, float alpha, float seconds);
ValueTween<Color> ColorTo(Graphic& graphic, const Color& color, float seconds);
ValueTween<float> FillTo(Image& image, float amount, float seconds);
ValueTween<Vec2> MoveTo(RectTransform& rect, Vec2 anchoredPosition, float seconds);
ValueTween<Vec2> SizeTo(RectTransform& rect, Vec2 sizeDelta, float seconds);
ValueTween<Vec2> ScrollTo(ScrollView& view, Vec2 normalizedPosition, float seconds);
ValueTween<int> RevealTo(Label& label, int visibleCharacters, float seconds);
// The text is written from its start; what isn't reached yet shows random ones of these ASCII characters, or nothing
// when there are none. Tags stay whole.
inline constexpr std::string_view kDigits = "0123456789";
Tween TextTo(Label& label, std::string text, float seconds, std::string scramble = std::string(kDigits));

}  // namespace engine
