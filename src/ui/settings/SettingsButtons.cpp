/*
 * Implements two kinds of settings row, one with a plain button and one with an editable text. In
 * the text row, FocusInputField starts an edit and OnEndEdit finishes it, either accepting the new
 * text and reporting it or restoring _previousText. Both ask the same optional check before they
 * go on.
 */
#include "ui/settings/SettingsButtons.h"

#include "engine/platform/Platform.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

// --- ButtonSettingsController

void ButtonSettingsController::Describe(engine::TypeBuilder<ButtonSettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ButtonSettingsController::_view);
  t.Field("_headerLocalizedStringEvent", &ButtonSettingsController::_headerLocalizedStringEvent);
  t.Field("_button", &ButtonSettingsController::_button);
}

void ButtonSettingsController::OnCreate() {
  _button->OnClick().Add(this, [this] {
    // The callback is looked up at the time of the click, so InitializeFrom can replace it, and a
    // click before that does nothing.
    if (_onButtonClick) _onButtonClick(*this);
  });
}

void ButtonSettingsController::InitializeFrom(const engine::LocalizedString& header,
                                              const engine::LocalizedString& buttonText,
                                              std::function<void(ButtonSettingsController&)> onButtonClick) {
  _headerLocalizedStringEvent->SetString(header);
  _button->SetName(buttonText);
  _onButtonClick = std::move(onButtonClick);
}

ButtonController& ButtonSettingsController::Button() const {
  return *_button;
}

// --- InputTextSettingsController

void InputTextSettingsController::Describe(engine::TypeBuilder<InputTextSettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &InputTextSettingsController::_view);
  t.Field("_headerLocalizedStringEvent", &InputTextSettingsController::_headerLocalizedStringEvent);
  t.Field("_inputField", &InputTextSettingsController::_inputField);
  t.Field("_button", &InputTextSettingsController::_button);
}

void InputTextSettingsController::OnCreate() {
  _button->OnClick().Add(this, [this] { FocusInputField(); });
  _inputField->OnEndEdit().Add(this, [this] { OnEndEdit(); });
}

void InputTextSettingsController::InitializeFrom(std::string text, const engine::LocalizedString& header,
                                                 const engine::LocalizedString& buttonText,
                                                 OnValueChanged onValueChanged, std::function<bool()> canChangeCheck) {
  _headerLocalizedStringEvent->SetString(header);
  _button->SetName(buttonText);
  _onValueChanged = std::move(onValueChanged);
  _canChangeCheck = std::move(canChangeCheck);
  SetText(std::move(text));
}

void InputTextSettingsController::SetText(std::string text) {
  // Texts set by code become the new basis for comparison, so OnEndEdit doesn't report them as
  // edits.
  _previousText = text;
  _inputField->SetText(std::move(text));
}

void InputTextSettingsController::FocusInputField() {
  if (_canChangeCheck && !_canChangeCheck()) return;
  const bool hasJustEnded = engine::FrameClock::Get().SinceSceneLoad() <= _nextActivationTime;
  // If editing ended at 10.00, a click at 10.10 is ignored except on phones, and one at 10.30
  // works everywhere.
  if (engine::IsMobile() || !hasJustEnded) _inputField->Activate();  // on phones, this also opens the keyboard
}

void InputTextSettingsController::OnEndEdit() {
  // Set before the comparison, so the delay also applies when the text wasn't changed.
  _nextActivationTime = engine::FrameClock::Get().SinceSceneLoad() + kDelayBeforeNextActivation;
  const std::string text = _inputField->Text();
  if (text == _previousText) return;
  if (_canChangeCheck && !_canChangeCheck()) return SetText(_previousText);  // not asked yet after a click on the text
  // The text is accepted before the callback runs, so that the callback can still replace it with
  // SetText, as the nickname row does for an empty name.
  SetText(text);
  if (_onValueChanged) _onValueChanged(text);
}

}  // namespace ui
