/*
 * Ties the members of the style presets to the field names under which asset files store them, and
 * supplies the lookups that need a fallback. Panel, toggle and button styles mostly hold
 * references to shared colour presets instead of colours; a button state also refers to a text
 * style, which has a colour reference of its own. Their colour getters follow these references at
 * the time of the call, and a missing one ends in transparent black. The field names are part of
 * the file format, so renaming one here means changing the assets too.
 */
#include "ui/framework/style/StylePresets.h"

#include "engine/render/Material.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Font.h"

namespace ui {

// Pairs each enumerator with its name as text. A new enumerator needs an entry here as well.
void Describe(engine::TypeBuilder<UiStyle>& t) {
  t.Value("Default", UiStyle::Default).Value("Green", UiStyle::Green).Value("Yellow", UiStyle::Yellow);
  t.Value("Red", UiStyle::Red).Value("White", UiStyle::White);
}

void AbstractStylePresetAsset::Describe(engine::TypeBuilder<AbstractStylePresetAsset>& t) {
  t.Base<engine::SettingsAsset>();
}

void ColorPresetAsset::Describe(engine::TypeBuilder<ColorPresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_color", &ColorPresetAsset::_color);
}

// Returns a copy, so the result doesn't depend on the preset staying loaded. The fallback has
// opacity 0: a part without a colour preset is drawn invisible, not black.
engine::Color ColorOf(const engine::AssetRef<ColorPresetAsset>& preset) {
  return preset ? preset->Color() : engine::Color(0, 0, 0, 0);
}

void TextStylePresetAsset::Describe(engine::TypeBuilder<TextStylePresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_color", &TextStylePresetAsset::_color);
  t.Field("_material", &TextStylePresetAsset::_material);
  t.Field("_fontAsset", &TextStylePresetAsset::_fontAsset);
}

void PanelStylePresetAsset::Describe(engine::TypeBuilder<PanelStylePresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_backgroundColor", &PanelStylePresetAsset::_backgroundColor);
  t.Field("_backgroundElementColor", &PanelStylePresetAsset::_backgroundElementColor);
  t.Field("_borderColor", &PanelStylePresetAsset::_borderColor);
}

// Both vertex colours are stored in the preset itself, not as references to colour presets. Until
// the fields are filled, the gradient is global and vertical, and its second colour is opaque
// black.
void GradientPresetAsset::Describe(engine::TypeBuilder<GradientPresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_gradientMode", &GradientPresetAsset::_gradientMode);
  t.Field("_gradientDir", &GradientPresetAsset::_gradientDir);
  t.Field("_overwriteAllColor", &GradientPresetAsset::_overwriteAllColor);
  t.Field("_vertex1", &GradientPresetAsset::_vertex1);
  t.Field("_vertex2", &GradientPresetAsset::_vertex2);
}

void ToggleStylePresetAsset::Element::Describe(engine::TypeBuilder<Element>& t) {
  t.Field("_onState", &Element::_onState);
  t.Field("_offState", &Element::_offState);
}

void ToggleStylePresetAsset::Describe(engine::TypeBuilder<ToggleStylePresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_background", &ToggleStylePresetAsset::_background);
  t.Field("_border", &ToggleStylePresetAsset::_border);
  t.Field("_borderGlow", &ToggleStylePresetAsset::_borderGlow);
  t.Field("_gradient", &ToggleStylePresetAsset::_gradient);
  t.Field("_checkMark", &ToggleStylePresetAsset::_checkMark);
  t.Field("_checkMarkGlow", &ToggleStylePresetAsset::_checkMarkGlow);
}

// The first five fields refer to colour presets, but _text refers to a whole text style, which
// brings a material and a font along with its colour.
void ColorButtonStylePresetAsset::State::Describe(engine::TypeBuilder<State>& t) {
  t.Field("_background", &State::_background);
  t.Field("_gradient", &State::_gradient);
  t.Field("_border", &State::_border);
  t.Field("_borderGlow", &State::_borderGlow);
  t.Field("_icon", &State::_icon);
  t.Field("_text", &State::_text);
}

void ColorButtonStylePresetAsset::Describe(engine::TypeBuilder<ColorButtonStylePresetAsset>& t) {
  t.Base<AbstractStylePresetAsset>();
  t.Field("_normalState", &ColorButtonStylePresetAsset::_normalState);
  t.Field("_pressedState", &ColorButtonStylePresetAsset::_pressedState);
}

// Two references can be missing here. Without a text style the fallback below applies; with a text
// style that has no colour, ColorOf gives the same transparent black.
engine::Color ColorButtonStylePresetAsset::State::TextColor() const {
  return _text ? _text->Color() : engine::Color(0, 0, 0, 0);
}
// Returns by value, because the empty reference for a missing text style is a temporary.
engine::AssetRef<engine::Material> ColorButtonStylePresetAsset::State::TextMaterial() const {
  return _text ? _text->Material() : engine::AssetRef<engine::Material>();
}
engine::AssetRef<engine::Font> ColorButtonStylePresetAsset::State::TextFontAsset() const {
  return _text ? _text->FontAsset() : engine::AssetRef<engine::Font>();
}

}  // namespace ui
