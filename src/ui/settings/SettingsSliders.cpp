/*
 * Fills the settings rows that hold numbers: one button for a plain row, two for the horizontal
 * and vertical camera sensitivity. A ValueButton shows its number through a variable in its text,
 * and a click sets up the dialog of the ValueEditor and shows it. The dialog gets a setter that
 * writes the settings value, refreshes the text and reports the change. The rows hold references
 * to the values, not copies.
 */
#include "ui/settings/SettingsSliders.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/screens/UiManager.h"

namespace ui {

// --- ValueButton and SliderSettingsController

void ValueButton::Describe(engine::TypeBuilder<ValueButton>& t) {
  t.Field("_button", &ValueButton::_button);
  t.Field("_valueString", &ValueButton::_valueString);
  t.Field("_shownFactor", &ValueButton::_shownFactor);
}

void ValueButton::InitializeFrom(core::SettingsRangeValue& value, const engine::LocalizedString& header,
                                 const ValueEditor& editor, std::function<void(float)> onValueChanged) {
  // The value keeps its own unit and is multiplied only for display: with a factor of 100, a
  // stored 0.5 is shown as 50. The variable is shared, so the setter can refresh the text long
  // after this method has returned.
  const auto shown = std::make_shared<engine::FloatVariable>(value.Value() * _shownFactor);
  _valueString.Variables().Set("value", shown);
  _button->SetName(_valueString);
  // Text, comparison and callback read the value back after SetValue, so they use the stored
  // number, not the one the dialog passed. Setting the number that is stored already doesn't call
  // the callback.
  const auto setValue = [this, shown, &value, onValueChanged = std::move(onValueChanged)](float newValue) {
    const float oldValue = value.Value();
    value.SetValue(newValue);
    shown->Set(value.Value() * _shownFactor);
    if (value.Value() != oldValue) onValueChanged(value.Value());
  };
  // Copying `editor` copies its two references, so the struct itself may be a temporary, but the
  // manager and the dialog must outlive the button.
  _button->OnClick().Add(_button.Get(), [this, header, &value, editor, setValue] {
    // Several buttons can share the dialog, as the two of the camera sensitivity do, so each click
    // sets the step, the range and the texts anew.
    editor.Dialog.SetStep(value.Step());
    editor.Dialog.InitializeFrom(value.Value(), value.MinValue(), value.MaxValue(), setValue);
    // The range above is in stored units; the dialog gets the factor apart from it.
    editor.Dialog.SetTexts(header, _valueString, _shownFactor);
    editor.Manager.ShowModal(editor.Dialog);
  });
}

void SliderSettingsController::Describe(engine::TypeBuilder<SliderSettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &SliderSettingsController::_view);
  t.Field("_headerLocalizedStringEvent", &SliderSettingsController::_headerLocalizedStringEvent);
  t.Field("_value", &SliderSettingsController::_value);
}

void SliderSettingsController::InitializeFrom(core::SettingsRangeValue& value, const engine::LocalizedString& header,
                                              const ValueEditor& editor, std::function<void(float)> onValueChanged) {
  _headerLocalizedStringEvent->SetString(header);
  _value.InitializeFrom(value, header, editor, std::move(onValueChanged));
}

// --- InputSensitivitySettingsController

void InputSensitivitySettingsController::Describe(engine::TypeBuilder<InputSensitivitySettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &InputSensitivitySettingsController::_view);
  t.Field("_headerLocalizedStringEvent", &InputSensitivitySettingsController::_headerLocalizedStringEvent);
  t.Field("_horizontalValue", &InputSensitivitySettingsController::_horizontalValue);
  t.Field("_verticalValue", &InputSensitivitySettingsController::_verticalValue);
}

void InputSensitivitySettingsController::InitializeFrom(
    core::InputSettings::CameraSensitivitySettings& settings, core::InputSettings::CameraType cameraType,
    const ValueEditor& editor, const std::function<void(float value, bool isHorizontal)>& onValueChanged) {
  // A name in the settings wins over the general name of the camera type.
  engine::LocalizedString header =
      settings.LocalizedName.IsEmpty()
          ? battle::LocalizationConstantsAsset::Instance()->GetEnumName("CameraType", static_cast<int32_t>(cameraType))
          : core::LocalizationUtils::CreateLocalizedString(settings.LocalizedName);
  // Set before the header is passed on, because both buttons copy the header for their dialog.
  header.Variables().Set("value",
                         std::make_shared<engine::StringVariable>("X" + std::to_string(settings.Magnification)));
  _headerLocalizedStringEvent->SetString(header);
  _horizontalValue.InitializeFrom(settings.Horizontal, header, editor,
                                  [onValueChanged](float value) { onValueChanged(value, true); });
  _verticalValue.InitializeFrom(settings.Vertical, header, editor,
                                [onValueChanged](float value) { onValueChanged(value, false); });
}

}  // namespace ui
