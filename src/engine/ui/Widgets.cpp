/*
 * Implements the widgets that react to clicks and drags: button, toggle and slider. Pointer events
 * lead to the same public methods that scripts can call, and these store the new state, show it
 * and then raise the event. Handlers therefore already see the new value. Setting an unchanged
 * value raises nothing, so a handler may write the same value back without a loop.
 */
#include "engine/ui/Widgets.h"

#include <cmath>

#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Selectable::Describe(TypeBuilder<Selectable>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&RectTransform::StaticType()});
  t.Field("interactable", &Selectable::_interactable);
}

bool Selectable::IsInteractable() const {
  // The widget's own setting isn't enough: a disabled component or a canvas group that forbids
  // interaction blocks it too.
  return _interactable && IsActiveAndEnabled() && CanvasGroup::AllowsInteraction(Object());
}

// --- Buttons

void Button::Describe(TypeBuilder<Button>& t) {
  t.Base<Selectable>().Implements<IPointerHandler>();
  t.Field("onClick", &Button::_onClick);
  t.Method("Click", &Button::Click);
}

void Button::Click() {
  // The check is here and not in OnPointer, so that it holds for simulated clicks as well.
  if (IsInteractable()) _onClick.Raise();
}

void Button::OnPointer(PointerKind, PointerEvent&) {
  Click();
}

void Toggle::Describe(TypeBuilder<Toggle>& t) {
  t.Base<Selectable>().Implements<IPointerHandler>();
  t.Field("on", &Toggle::_isOn);
  t.Field("checkMark", &Toggle::_checkMark);
  t.Field("onChanged", &Toggle::_onChanged);
  t.Method("SetOn", &Toggle::SetOn);
}

void Toggle::SetOn(bool on) {
  if (on == _isOn) return;
  _isOn = on;
  ShowState();
  _onChanged.Raise(AnyValue(on));
}

void Toggle::OnPointer(PointerKind, PointerEvent&) {
  // Only the player's clicks need an interactable toggle; code may call SetOn at any time.
  if (IsInteractable()) SetOn(!_isOn);
}

void Toggle::ShowState() const {
  if (Graphic* mark = _checkMark.Get()) mark->SetRendererAlpha(_isOn ? 1 : 0);
}

// --- Sliders

void Slider::Describe(TypeBuilder<Slider>& t) {
  t.Base<Selectable>().Implements<IPointerHandler>();
  t.Field("min", &Slider::_min);
  t.Field("max", &Slider::_max);
  t.Field("step", &Slider::_step);
  t.Field("value", &Slider::_value);
  t.Field("fill", &Slider::_fill);
  t.Field("handle", &Slider::_handle);
  t.Field("onChanged", &Slider::_onChanged);
  t.Method("SetValue", &Slider::SetValue);
}

float Slider::Clamped(float value) const {
  // Steps count from 0, not from the minimum: with step 0.25, 0.6 becomes round(2.4) * 0.25 = 0.5.
  // The limits are applied last, so rounding can't lead out of the range.
  if (_step > 0) value = std::round(value / _step) * _step;
  return value > _max ? _max : value < _min ? _min : value;
}

void Slider::SetValue(float value) {
  value = Clamped(value);
  // Shows the value even if it is the same, because SetMin and SetMax come here after a change of
  // the range, which moves the handle.
  if (value == _value) return ShowValue();
  _value = value;
  ShowValue();
  _onChanged.Raise(AnyValue(static_cast<double>(value)));
}
void Slider::SetMin(float min) {
  _min = min;
  SetValue(_value);
}
void Slider::SetMax(float max) {
  _max = max;
  SetValue(_value);
}
void Slider::SetStep(float step) {
  _step = step;
  SetValue(_value);
}

float Slider::NormalizedValue() const {
  // An empty range gives 0 instead of a division by zero.
  return _max > _min ? (_value - _min) / (_max - _min) : 0;
}

void Slider::ShowValue() const {
  const float part = NormalizedValue();
  // For the value 4 between 0 and 10, the fill reaches from 0 to 0.4 of its parent's width, and
  // both horizontal anchors of the handle are at 0.4. The vertical anchors stay as they are.
  if (RectTransform* fill = _fill.Get()) fill->SetAnchors({0, fill->AnchorMin().y}, {part, fill->AnchorMax().y});
  if (RectTransform* handle = _handle.Get())
    handle->SetAnchors({part, handle->AnchorMin().y}, {part, handle->AnchorMax().y});
}

PointerKinds Slider::Handles() const {
  return Pointer::Press | Pointer::AnyDrag;
}

void Slider::OnPointer(PointerKind kind, PointerEvent& e) {
  if (kind == Pointer::PossibleDrag) e.useThreshold = false;
  if ((kind != Pointer::Press && kind != Pointer::Drag) || !IsInteractable()) return;
  // The handle moves along its parent's rectangle. Without a handle, the fill moves along its own parent's.
  const RectTransform* moved = _handle ? _handle.Get() : _fill.Get();
  const RectTransform* way = moved && moved->ParentRect() ? moved->ParentRect() : RectTransform::Of(Object());
  const std::optional<Vec2> point = way->ScreenToLocal(e.position, e.pressCamera.Get());
  const Rect rect = way->LocalRect();
  // In a rectangle from -100 with width 200, a point at 50 is at 0.75, which gives 7.5 between 0
  // and 10; SetValue then applies the step. Points outside the rectangle give the nearer limit.
  // Without a width there is no position, so the event is ignored.
  if (point && rect.width > 0) SetValue(Lerp(_min, _max, std::clamp((point->x - rect.x) / rect.width, 0.0f, 1.0f)));
}

}  // namespace engine
