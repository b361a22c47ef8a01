#pragma once

#include <functional>
#include <memory>

#include "core/prefs/InputSettings.h"
#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class LocalizedText;
}

namespace ui {

class ButtonController;
class ChangeValueController;
class UiManager;

// The dialog with a slider, in which the player sets numbers.
struct ValueEditor {
  UiManager& Manager;
  ChangeValueController& Dialog;
};

// A button that shows a number of the settings, and opens the dialog for it.
class ValueButton {
 public:
  ENGINE_RECORD(ValueButton)

  // The callback gets the new number, before it was rounded to a step. The value has to outlive the button.
  void InitializeFrom(core::SettingsRangeValue& value, const engine::LocalizedString& header, const ValueEditor& editor,
                      std::function<void(float)> onValueChanged);

 private:
  engine::Ref<ButtonController> _button;
  engine::LocalizedString _valueString;  // gets the number as {value}
  float _shownFactor = 1;                // 100 to show a percentage
};

// A row of the settings with a number.
class SliderSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(SliderSettingsController)

  void InitializeFrom(core::SettingsRangeValue& value, const engine::LocalizedString& header, const ValueEditor& editor,
                      std::function<void(float)> onValueChanged);

 private:
  engine::Ref<engine::LocalizedText> _headerLocalizedStringEvent;
  ValueButton _value;
};

// A row of the settings with the sensitivity of the camera in both directions.
class InputSensitivitySettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InputSensitivitySettingsController)

  void InitializeFrom(core::InputSettings::CameraSensitivitySettings& settings,
                      core::InputSettings::CameraType cameraType, const ValueEditor& editor,
                      const std::function<void(float value, bool isHorizontal)>& onValueChanged);

 private:
  engine::Ref<engine::LocalizedText> _headerLocalizedStringEvent;
  ValueButton _horizontalValue;
  ValueButton _verticalValue;
};

}  // namespace ui
