/*
 * Flips a flag when its button is clicked, and shows it through an optional switcher and a group
 * of styles; a second controller fills in the header of a settings row. Clicks and calls from
 * outside meet in SetValue, which stores the value, updates the looks and then tells the callback.
 * The click handler lives from OnEnable to OnDisable.
 */
#include "ui/controllers/ToggleControllers.h"

#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

void ToggleController::Describe(engine::TypeBuilder<ToggleController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ToggleController::_view);
  t.Field("_buttonController", &ToggleController::_buttonController);
  t.Field("_isOn", &ToggleController::_isOn);
  t.Field("_switcher", &ToggleController::_switcher);
  t.Field("_uiStyleGroupConfig", &ToggleController::_uiStyleGroupConfig);
}

void ToggleController::OnEnable() {
  ShowValue();
  _buttonController->OnClick().Add(this, [this] { SetValue(!_isOn, false); });
}

void ToggleController::OnDisable() {
  if (const ButtonController* button = _buttonController.Get()) button->OnClick().Remove(this);
}

// The value isn't compared with the old one, so setting the same value again also calls the
// callback.
void ToggleController::SetValue(bool value, bool skipCallback) {
  _isOn = value;
  ShowValue();
  // Calls a copy, so the callback may replace itself without destroying the function that is
  // running.
  if (const auto callback = _onValueChangeCallback; callback && !skipCallback) callback(value);
}

void ToggleController::ShowValue() const {
  if (AbstractSwitcher* switcher = _switcher.Get()) switcher->SetState(_isOn);
  _uiStyleGroupConfig.SetValue(_isOn);
}

void PreferenceToggleController::Describe(engine::TypeBuilder<PreferenceToggleController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PreferenceToggleController::_view);
  t.Field("_header", &PreferenceToggleController::_header);
  t.Field("_toggleInput", &PreferenceToggleController::_toggleInput);
}

void PreferenceToggleController::InitializeFrom(std::string localizedFieldName) const {
  _header->SetText(std::move(localizedFieldName));
}

}  // namespace ui
