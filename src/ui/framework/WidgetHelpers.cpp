/*
 * Two small helpers: one puts the text of a label on the clipboard, the other moves a slider by a
 * fixed step through a method that is registered by name.
 */
#include "ui/framework/WidgetHelpers.h"

#include "engine/device/IDevice.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"

namespace ui {

void CopyToClipboardFromText::Describe(engine::TypeBuilder<CopyToClipboardFromText>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_label", &CopyToClipboardFromText::_label);
}

void CopyToClipboardFromText::OnPointer(engine::PointerKind, engine::PointerEvent&) {
  // An assigned label goes before one on the object itself; with neither, the clipboard isn't
  // touched.
  const engine::Label* label = _label ? _label.Get() : Find<engine::Label>();
  if (label) engine::IDevice::Current().SetClipboard(label->Text());
}

void SliderAddValue::Describe(engine::TypeBuilder<SliderAddValue>& t) {
  t.Base<engine::Component>();
  t.Field("_valueToAdd", &SliderAddValue::_valueToAdd);
  t.Field("_slider", &SliderAddValue::_slider);
  t.Method("AddValue", &SliderAddValue::AddValue);
}

void SliderAddValue::AddValue() {
  engine::Slider& slider = *_slider;
  // Steps add up from the present value, and a negative one moves the slider back.
  slider.SetValue(slider.Value() + _valueToAdd);
}

}  // namespace ui
