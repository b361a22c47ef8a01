/*
 * Carries values between the properties of view data and the widgets of a view. Most bindings
 * inherit Bind from PropertyBinding, which calls their SetValue at once with the current value and
 * again for each later one, until Clear ends the subscription. Clicks and typed text go the other
 * way, from the widget's event into the property. Those handlers hold the property by reference,
 * so it has to live until Clear is called.
 */
#include "ui/controllers/Bindings.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownTimerController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/framework/style/Switchers.h"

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
  // With _invert set, true gives true != true, which is false, and hides the view.
  if (BaseView* view = _view.Get()) view->SetVisible(value != _invert);
}

void AbstractNestedViewBinding::Describe(engine::TypeBuilder<AbstractNestedViewBinding>& t) {
  t.Field("_view", &AbstractNestedViewBinding::_view);
}

// --- Looks

void AbstractSwitcherBinding::Describe(engine::TypeBuilder<AbstractSwitcherBinding>& t) {
  t.Field("_switcher", &AbstractSwitcherBinding::_switcher);
}
void AbstractSwitcherBinding::SetState(bool normal) const {
  if (AbstractSwitcher* switcher = _switcher.Get()) switcher->SetState(normal);
}
// Separate from the flag overload, so that an enumeration's number reaches the switcher as a
// number and isn't reduced to true or false.
void AbstractSwitcherBinding::SetState(int32_t id) const {
  if (AbstractSwitcher* switcher = _switcher.Get()) switcher->SetState(id);
}

void SpriteBinding::Describe(engine::TypeBuilder<SpriteBinding>& t) {
  t.Field("_imageController", &SpriteBinding::_imageController);
}
void SpriteBinding::SetValue(const SpriteData& value) const {
  // The controller takes the atlas first. If Atlas is empty, it uses Icon alone as the address.
  if (AssetImageController* image = _imageController.Get()) image->InitializeFrom(value.Atlas, value.Icon);
}
// This hides the Clear of the base, which isn't virtual, so call it on a SpriteBinding itself;
// otherwise the sprite isn't released.
void SpriteBinding::Clear() {
  // Read before the base ends the subscription, since IsBound depends on it. A binding that isn't
  // bound leaves the image alone, for example when it shows a sprite that other code has set.
  AssetImageController* image = IsBound() ? _imageController.Get() : nullptr;
  PropertyBinding::Clear();
  if (image) image->Shutdown();
}

void AbstractResetScrollBinding::Describe(engine::TypeBuilder<AbstractResetScrollBinding>& t) {
  t.Field("_scroll", &AbstractResetScrollBinding::_scroll);
}
void AbstractResetScrollBinding::ResetScroll() const {
  if (ScrollViewAutoScrollTo* scroll = _scroll.Get()) scroll->ResetScroll();
}

void ProgressBarBinding::Describe(engine::TypeBuilder<ProgressBarBinding>& t) {
  t.Field("_progressBar", &ProgressBarBinding::_progressBar);
}
void ProgressBarBinding::SetValue(float value) const {
  if (ProgressBarController* bar = _progressBar.Get()) bar->SetProgress(value, false);
}

void TimeLeftBinding::Describe(engine::TypeBuilder<TimeLeftBinding>& t) {
  t.Field("_countdownTimerController", &TimeLeftBinding::_countdownTimerController);
}
void TimeLeftBinding::SetValue(float value) const {
  // Bind also passes the current value, so a property that still holds 30 starts a countdown from
  // 30 seconds, however long ago it was written.
  if (CountdownTimerController* timer = _countdownTimerController.Get()) timer->StartCountdown(value);
}

void TimerBinding::Describe(engine::TypeBuilder<TimerBinding>& t) {
  t.Field("_countdownTimerController", &TimerBinding::_countdownTimerController);
}
void TimerBinding::SetValue(const TimerValue& value) const {
  CountdownWithProgressController* timer = _countdownTimerController.Get();
  if (timer) timer->StartCountdown(value.FullDuration, value.TimeLeft);
}

// --- Buttons

void ButtonStyleBinding::Describe(engine::TypeBuilder<ButtonStyleBinding>& t) {
  t.Field("_view", &ButtonStyleBinding::_view);
}
void ButtonStyleBinding::SetValue(UiStyle value) const {
  if (ButtonController* button = _view.Get()) button->SetStyle(value);
}

void ButtonNameBinding::Describe(engine::TypeBuilder<ButtonNameBinding>& t) {
  t.Field("_buttonController", &ButtonNameBinding::_buttonController);
}
void ButtonNameBinding::SetValue(const ButtonName& value) const {
  ButtonController* button = _buttonController.Get();
  // IsAnimated is only a wish: the button fades only when the name replaces a different one, so
  // its first name appears at once.
  if (button) button->SetName(core::LocalizationUtils::CreateLocalizedString(value.Name), value.IsAnimated);
}

void OperationInProgressBinding::Describe(engine::TypeBuilder<OperationInProgressBinding>& t) {
  t.Field("_view", &OperationInProgressBinding::_view);
  t.Field("_invert", &OperationInProgressBinding::_invert);
}
void OperationInProgressBinding::SetValue(bool value) const {
  // With _invert set, the property means the opposite: false shows the button as busy.
  if (const ButtonController* button = _view.Get()) button->SetOperationInProgress(value != _invert);
}

void ButtonBinding::Describe(engine::TypeBuilder<ButtonBinding>& t) {
  t.Field("_buttonController", &ButtonBinding::_buttonController);
}
// Nothing is shown here, so there is no SetValue and no first call: the command is sent only by
// clicks. The button itself is the key under which Clear finds the handler again.
void ButtonBinding::Bind(Property<Unit>& command) {
  const ButtonController* button = _buttonController.Get();
  if (button) button->OnClick().Add(button, [&command] { command.OnNext(); });
}
void ButtonBinding::Clear() {
  const ButtonController* button = _buttonController.Get();
  if (button) button->OnClick().Remove(button);
}

void ButtonView::Describe(engine::TypeBuilder<ButtonView>& t) {
  t.Base<BaseView>();
  t.Field("_buttonBinding", &ButtonView::_buttonBinding);
}

// --- Input

void TextInputBinding::Describe(engine::TypeBuilder<TextInputBinding>& t) {
  t.Field("_inputField", &TextInputBinding::_inputField);
}
// Connects both directions. The base first shows the property's current value in the field and
// follows later ones; then each change of the field is written to the property.
void TextInputBinding::Bind(Property<std::string>& property) {
  PropertyBinding::Bind(property);
  engine::TextField* field = _inputField.Get();
  if (field) field->OnChanged().Add(field, [field, &property] { property.OnNext(field->Text()); });
}
// Ends both directions. The base only knows its own subscription, so the field's handler, which
// refers to the property, has to be removed here.
void TextInputBinding::Clear() {
  PropertyBinding::Clear();
  engine::TextField* field = _inputField.Get();
  if (field) field->OnChanged().Remove(field);
}
void TextInputBinding::SetValue(const std::string& value) const {
  // Typed text comes back here: typing "a" writes the property, whose subscription calls SetValue.
  // The silent setter keeps that from raising OnChanged and going round again.
  if (engine::TextField* field = _inputField.Get()) field->SetTextSilently(value);
}

}  // namespace ui
