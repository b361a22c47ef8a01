/*
 * Carries values from the properties of view data to widgets, and clicks and typed text back. The
 * shared base calls SetValue once on Bind and again with each change until Clear, so the SetValue
 * methods here only pass the value on. The button binding has no value to show and works in the
 * other direction alone; the text input works in both.
 */
#include "ui/framework/Bindings.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void TextBinding::Describe(engine::TypeBuilder<TextBinding>& t) {
  t.Field("_label", &TextBinding::_label);
}
void TextBinding::SetValue(const std::string& value) const {
  engine::SetText(_label, value);
}

void LocalizedTextBinding::Describe(engine::TypeBuilder<LocalizedTextBinding>& t) {
  t.Field("_text", &LocalizedTextBinding::_text);
}
void LocalizedTextBinding::SetValue(const engine::LocalizedString& value) const {
  if (engine::LocalizedText* text = _text.Get()) text->SetString(value);
}

void ColorBinding::Describe(engine::TypeBuilder<ColorBinding>& t) {
  t.Field("_image", &ColorBinding::_image);
}
void ColorBinding::SetValue(const engine::Color& value) const {
  if (engine::Image* image = _image.Get()) image->SetColor(value);
}

void BaseViewBinding::Describe(engine::TypeBuilder<BaseViewBinding>& t) {
  t.Field("_view", &BaseViewBinding::_view);
  t.Field("_invert", &BaseViewBinding::_invert);
}
void BaseViewBinding::SetValue(bool value) const {
  // The flag turns the meaning round: true shows the view when _invert is false and hides it when
  // _invert is true.
  if (BaseView* view = _view.Get()) view->SetVisible(value != _invert);
}

// --- Buttons

void ButtonNameBinding::Describe(engine::TypeBuilder<ButtonNameBinding>& t) {
  t.Field("_buttonController", &ButtonNameBinding::_buttonController);
}
void ButtonNameBinding::SetValue(const engine::LocalizedString& value) const {
  if (ButtonController* button = _buttonController.Get()) button->SetName(value, true);
}

void OperationInProgressBinding::Describe(engine::TypeBuilder<OperationInProgressBinding>& t) {
  t.Field("_view", &OperationInProgressBinding::_view);
  t.Field("_invert", &OperationInProgressBinding::_invert);
}
void OperationInProgressBinding::SetValue(bool value) const {
  if (const ButtonController* button = _view.Get()) button->SetOperationInProgress(value != _invert);
}

void ButtonBinding::Describe(engine::TypeBuilder<ButtonBinding>& t) {
  t.Field("_buttonController", &ButtonBinding::_buttonController);
}
void ButtonBinding::Bind(Property<Unit>& command) {
  const ButtonController* button = _buttonController.Get();
  // The button is also the key under which Clear finds the handler. The handler keeps a reference
  // to the command, which therefore has to live until then.
  if (button) button->OnClick().Add(button, [&command] { command.OnNext(); });
}
void ButtonBinding::Clear() {
  const ButtonController* button = _buttonController.Get();
  if (button) button->OnClick().Remove(button);
}

// --- Input

void TextInputBinding::Describe(engine::TypeBuilder<TextInputBinding>& t) {
  t.Field("_inputField", &TextInputBinding::_inputField);
}
void TextInputBinding::Bind(Property<std::string>& property) {
  // The field receives the present value before its handler is attached, so this first text isn't
  // sent back to the property.
  PropertyBinding::Bind(property);
  engine::TextField* field = _inputField.Get();
  if (field) field->OnChanged().Add(field, [field, &property] { property.OnNext(field->Text()); });
}
void TextInputBinding::Clear() {
  PropertyBinding::Clear();
  engine::TextField* field = _inputField.Get();
  if (field) field->OnChanged().Remove(field);
}
void TextInputBinding::SetValue(const std::string& value) const {
  // Typed text comes back here through the property. If setting it raised OnChanged, the handler
  // would send the same text to the property once more.
  if (engine::TextField* field = _inputField.Get()) field->SetTextSilently(value);
}

}  // namespace ui
