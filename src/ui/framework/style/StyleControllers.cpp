/*
 * Transfers colours, fonts, materials and gradient settings from preset assets to the parts of a
 * view. Each controller has an Apply method that reads one preset; apart from the gradient's,
 * these methods write through the shared setters of the base class, which pass over null targets
 * and values that are already set. UpdateStyle is called at creation if the template asks for it,
 * and by a toggle whenever it is given a state.
 */
#include "ui/framework/style/StyleControllers.h"

#include "engine/base/Numeric.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace ui {

void AbstractUiStyleControllerBase::Describe(engine::TypeBuilder<AbstractUiStyleControllerBase>& t) {
  t.Base<BaseView>();
  t.Field("_updateStyleOnAwake", &AbstractUiStyleControllerBase::_updateStyleOnAwake);
}

// With the flag off, creation leaves the parts as the template made them.
void AbstractUiStyleControllerBase::OnCreate() {
  if (_updateStyleOnAwake) UpdateStyle();
}

void AbstractUiStyleControllerBase::SetColor(engine::Graphic* graphic, const engine::Color& color) {
  if (!graphic) return;
  const engine::Color& now = graphic->GetColor();
  const float r = now.r - color.r, g = now.g - color.g, b = now.b - color.b, a = now.a - color.a;
  // The squared difference over all four channels has to reach 1e-10. A step of 1/255 in a single
  // channel gives about 0.000015 and is written, while mere rounding noise is not.
  if (r * r + g * g + b * b + a * a >= 1e-10f) graphic->SetColor(color);
}

// A group is only given an alpha, so red, green and blue have no effect: (1, 0, 0, 0.5) sets the
// alpha to 0.5.
void AbstractUiStyleControllerBase::SetColor(engine::CanvasGroup* group, const engine::Color& color) {
  if (group && !engine::NearlyEqual(group->Alpha(), color.a)) group->SetAlpha(color.a);
}

// A preset without a material leaves the label's current one in place, and an equal material isn't
// set again.
void AbstractUiStyleControllerBase::SetTextMaterial(engine::Label* label,
                                                    const engine::AssetRef<engine::Material>& material) {
  if (label && material && label->GetMaterial() != material) label->SetMaterial(material);
}

// Follows the same rules as SetTextMaterial: a missing or equal font changes nothing.
void AbstractUiStyleControllerBase::SetTextFontAsset(engine::Label* label, const engine::AssetRef<engine::Font>& font) {
  if (label && font && label->GetFont() != font) label->SetFont(font);
}

// --- Buttons

void ButtonStyleController::Element::Describe(engine::TypeBuilder<Element>& t) {
  t.Field("Target", &Element::Target);
  t.Field("AdditionalTargets", &Element::AdditionalTargets);
}
// The target has to be a label, since Apply also gives it a material and a font.
void ButtonStyleController::TextElement::Describe(engine::TypeBuilder<TextElement>& t) {
  t.Field("Target", &TextElement::Target);
  t.Field("AdditionalTargets", &TextElement::AdditionalTargets);
}

// The base describes only the update flag. Each controller describes its preset itself, as their
// Apply methods take different preset types.
void ButtonStyleController::Describe(engine::TypeBuilder<ButtonStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &ButtonStyleController::_preset);
  t.Field("_background", &ButtonStyleController::_background);
  t.Field("_gradient", &ButtonStyleController::_gradient);
  t.Field("_border", &ButtonStyleController::_border);
  t.Field("_borderGlow", &ButtonStyleController::_borderGlow);
  t.Field("_icon", &ButtonStyleController::_icon);
  t.Field("_text", &ButtonStyleController::_text);
}

// Switches the whole objects of the targets, so anything else on or below those objects goes on or
// off with the graphic. Empty references are skipped.
void ButtonStyleController::Element::SetVisible(bool visible) const {
  const auto show = [visible](const engine::Ref<engine::Graphic>& target) {
    if (target) target->Object().SetActive(visible);
  };
  show(Target);
  for (const auto& target : AdditionalTargets) show(target);
}

void ButtonStyleController::Apply(const ColorButtonStylePresetAsset& preset) {
  // Generic, because it serves both graphic and text elements. A label is painted through the same
  // SetColor as other graphics.
  const auto paint = [](const auto& element, const engine::Color& color) {
    SetColor(element.Target.Get(), color);
    for (const auto& target : element.AdditionalTargets) SetColor(target.Get(), color);
  };
  // Fetched once, so that all parts of the button take their values from the same state.
  const ColorButtonStylePresetAsset::State& state = preset.GetStateStylePreset();
  paint(_background, state.BackgroundColor());
  paint(_gradient, state.GradientColor());
  paint(_border, state.BorderColor());
  paint(_borderGlow, state.BorderGlowColor());
  paint(_icon, state.IconColor());
  paint(_text, state.TextColor());
  // Only the main label gets the material and the font; the additional targets just take the
  // colour.
  SetTextMaterial(_text.Target.Get(), state.TextMaterial());
  SetTextFontAsset(_text.Target.Get(), state.TextFontAsset());
  // Turns the glow's objects off when its colour is fully transparent, and on again when a later
  // state has a visible glow. The comparison is exact, so even an alpha of 0.01 keeps them active.
  _borderGlow.SetVisible(state.BorderGlowColor().a != 0);
}

// --- Groups, graphics, panels, texts and toggles

void CanvasGroupStyleController::Describe(engine::TypeBuilder<CanvasGroupStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &CanvasGroupStyleController::_preset);
  t.Field("CanvasGroup", &CanvasGroupStyleController::CanvasGroup);
}
// Selects the overload of SetColor for groups, so only the alpha of the preset's colour matters.
void CanvasGroupStyleController::Apply(const ColorPresetAsset& preset) {
  SetColor(CanvasGroup.Get(), preset.Color());
}

void GradientStyleController::Describe(engine::TypeBuilder<GradientStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &GradientStyleController::_preset);
  t.Field("_target", &GradientStyleController::_target);
}
void GradientStyleController::Apply(const GradientPresetAsset& preset) {
  engine::GradientEffect* gradient = _target.Get();
  // Needs its own check, because the calls below don't go through the setters of the base class.
  // They also run without a comparison, so each update writes all the settings again.
  if (!gradient) return;
  gradient->SetDirection(preset.GradientDir());
  gradient->SetMode(preset.GradientMode());
  gradient->SetOverwritesColor(preset.OverwriteAllColor());
  gradient->SetColors(preset.Vertex1(), preset.Vertex2());
}

void GraphicArrayStyleController::Describe(engine::TypeBuilder<GraphicArrayStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &GraphicArrayStyleController::_preset);
  t.Field("TargetGraphic", &GraphicArrayStyleController::TargetGraphic);
}
// An empty entry is passed over by SetColor, and the remaining graphics still get the colour.
void GraphicArrayStyleController::Apply(const ColorPresetAsset& preset) {
  for (const auto& graphic : TargetGraphic) SetColor(graphic.Get(), preset.Color());
}

void GraphicStyleController::Describe(engine::TypeBuilder<GraphicStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &GraphicStyleController::_preset);
  t.Field("TargetGraphic", &GraphicStyleController::TargetGraphic);
}
void GraphicStyleController::Apply(const ColorPresetAsset& preset) {
  SetColor(TargetGraphic.Get(), preset.Color());
}

void PanelStyleController::Describe(engine::TypeBuilder<PanelStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &PanelStyleController::_preset);
  t.Field("_background", &PanelStyleController::_background);
  t.Field("_backgroundElement", &PanelStyleController::_backgroundElement);
  t.Field("_gradient", &PanelStyleController::_gradient);
  t.Field("_borders", &PanelStyleController::_borders);
}
void PanelStyleController::Apply(const PanelStylePresetAsset& preset) {
  SetColor(_background.Get(), preset.Background());
  SetColor(_backgroundElement.Get(), preset.BackgroundElement());
  // The gradient has no colour of its own in this method: it follows the border colour, so a
  // change of that colour in the preset affects the gradient and all borders together.
  SetColor(_gradient.Get(), preset.Border());
  for (const auto& border : _borders) SetColor(border.Get(), preset.Border());
}

void TextStyleController::Describe(engine::TypeBuilder<TextStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &TextStyleController::_preset);
  t.Field("_label", &TextStyleController::_label);
}
// The label may be null, as each of the three setters checks it. The colour is taken from the
// preset in any case, while the font and the material stay as they are if the preset has none.
void TextStyleController::Apply(const TextStylePresetAsset& preset) {
  engine::Label* label = _label.Get();
  SetColor(label, preset.Color());
  SetTextFontAsset(label, preset.FontAsset());
  SetTextMaterial(label, preset.Material());
}

void ToggleStyleController::Describe(engine::TypeBuilder<ToggleStyleController>& t) {
  t.Base<AbstractUiStyleControllerBase>();
  t.Field("_preset", &ToggleStyleController::_preset);
  t.Field("_background", &ToggleStyleController::_background);
  t.Field("_border", &ToggleStyleController::_border);
  t.Field("_borderGlow", &ToggleStyleController::_borderGlow);
  t.Field("_gradient", &ToggleStyleController::_gradient);
  t.Field("_checkMark", &ToggleStyleController::_checkMark);
  t.Field("_checkMarkGlow", &ToggleStyleController::_checkMarkGlow);
  // Makes the method known under this name in addition to the fields, so whatever refers to it by
  // name depends on this text.
  t.Method("SetState", &ToggleStyleController::SetState);
}
// Stores the state before the update, because Apply chooses the colours by it; in the opposite
// order, the toggle would be painted for its previous state. A call with the same state updates
// again, but equal colours aren't written.
void ToggleStyleController::SetState(bool state) {
  _state = state;
  UpdateStyle();
}
// Passes the same stored state to each query, so the six colours match each other. Unlike the
// button's glow, a transparent glow here only changes its colour, and its object stays active.
void ToggleStyleController::Apply(const ToggleStylePresetAsset& preset) {
  SetColor(_background.Get(), preset.GetBackgroundColor(_state));
  SetColor(_border.Get(), preset.GetBorderColor(_state));
  SetColor(_borderGlow.Get(), preset.GetBorderGlowColor(_state));
  SetColor(_gradient.Get(), preset.GetGradientColor(_state));
  SetColor(_checkMark.Get(), preset.GetCheckMarkColor(_state));
  SetColor(_checkMarkGlow.Get(), preset.GetCheckMarkGlowColor(_state));
}

}  // namespace ui
