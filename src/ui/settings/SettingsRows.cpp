/*
 * Creates the rows of the settings screen from templates and places them in a section. Add does
 * the shared work of instantiating a template, injecting its dependencies and finding its
 * controller, and the public methods then connect that controller to a value or handler. Rows for
 * buttons, toggles, choices, sliders and sensitivity report to the shared _onChanged, before the
 * caller's own handler where there is one. InitializeFrom has to come before those rows are added
 * or used, as it supplies the scope and that callback.
 */
#include "ui/settings/SettingsRows.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ChangeValueController.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/SettingsButtons.h"
#include "ui/settings/SettingsSliders.h"
#include "ui/settings/SettingsToggles.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;
using engine::LocalizedString;
using engine::SceneObject;

void SettingsRows::Describe(engine::TypeBuilder<SettingsRows>& t) {
  t.Field("_spaceTemplate", &SettingsRows::_spaceTemplate);
  t.Field("_inputSensitivityControllerTemplate", &SettingsRows::_inputSensitivityControllerTemplate);
  t.Field("_sliderSettingsTemplate", &SettingsRows::_sliderSettingsTemplate);
  t.Field("_distanceSettingsTemplate", &SettingsRows::_distanceSettingsTemplate);
  t.Field("_toggleControllerTemplate", &SettingsRows::_toggleControllerTemplate);
  t.Field("_buttonSettingsController", &SettingsRows::_buttonSettingsController);
  t.Field("_inputTextSettingsController", &SettingsRows::_inputTextSettingsController);
  t.Field("_toggleGroupControllerTemplate", &SettingsRows::_toggleGroupControllerTemplate);
  t.Field("_changeValueController", &SettingsRows::_changeValueController);
}

void SettingsRows::InitializeFrom(engine::Scope& container, std::function<void()> onChanged) {
  // Only the address is kept, so the scope has to outlive every later call that adds a row through
  // Add.
  _container = &container;
  _onChanged = std::move(onChanged);
}

template <class T>
T& SettingsRows::Add(const engine::AssetRef<engine::Template>& row, SceneObject& section) const {
  SceneObject& object = *engine::Instantiate(*row, &section);
  // Injection happens before the controller is returned, so a row already has its dependencies
  // when its InitializeFrom is called.
  InjectScreen(*_container, object);
  // The result isn't tested, so each template must contain a controller of the type it is used
  // with.
  return *object.Find<T>();
}

ValueEditor SettingsRows::Editor() const {
  // Sliders and sensitivity rows share this one dialog. The UiManager is searched from the
  // dialog's place in the scene, not from the row's.
  ChangeValueController& dialog = *_changeValueController;
  return {*dialog.Object().FindAbove<UiManager>(), dialog};
}

void SettingsRows::AddSpace(SceneObject& section) const {
  // A spacer has no controller to look up or set up, so it bypasses Add.
  engine::Instantiate(*_spaceTemplate, &section);
}

ButtonSettingsController& SettingsRows::AddButton(SceneObject& section, const LocalizedString& header,
                                                  const LocalizedString& buttonText,
                                                  std::function<void(ButtonSettingsController&)> onClick) const {
  auto& row = Add<ButtonSettingsController>(_buttonSettingsController, section);
  // The callback captures this object, which therefore has to outlive the rows it creates. Neither
  // function is tested before the call, so both must be set, or the click throws
  // std::bad_function_call.
  row.InitializeFrom(header, buttonText, [this, onClick = std::move(onClick)](ButtonSettingsController& clicked) {
    _onChanged();
    onClick(clicked);
  });
  return row;
}

ToggleSettingsController& SettingsRows::AddToggle(SceneObject& section, core::SettingsBoolValue& value,
                                                  std::function<void(bool)> onToggleChanged) const {
  auto& row = Add<ToggleSettingsController>(_toggleControllerTemplate, section);
  row.InitializeFrom(value, CreateLocalizedString(value.LocalizedName),
                     [this, onToggleChanged = std::move(onToggleChanged)](bool isOn) {
                       _onChanged();
                       // The handler may be left empty here, unlike in AddButton and AddChoice.
                       if (onToggleChanged) onToggleChanged(isOn);
                     });
  return row;
}

void SettingsRows::AddChoice(SceneObject& section, const core::LocalizedReference& header,
                             const std::vector<LocalizedString>& options, int32_t selectedOption,
                             std::function<void(int32_t)> onChosen) const {
  Add<ToggleGroupSettingsController>(_toggleGroupControllerTemplate, section)
      .InitializeFrom(options, selectedOption, CreateLocalizedString(header),
                      [this, onChosen = std::move(onChosen)](int32_t index) {
                        // The shared callback runs first, so whatever it does is finished before
                        // the caller reacts to the choice.
                        _onChanged();
                        onChosen(index);
                      });
}

SliderSettingsController& SettingsRows::AddSlider(SceneObject& section, core::SettingsRangeValue& value, Unit unit,
                                                  std::function<void()> onValueChanged) const {
  // Every unit other than Percent gets the distance template, so a new unit would silently use it
  // too.
  auto& row = Add<SliderSettingsController>(unit == Unit::Percent ? _sliderSettingsTemplate : _distanceSettingsTemplate,
                                            section);
  row.InitializeFrom(value, CreateLocalizedString(value.LocalizedName()), Editor(),
                     [this, onValueChanged = std::move(onValueChanged)](float) {
                       // The slider's number is dropped here, so the handler learns only that
                       // something changed.
                       _onChanged();
                       if (onValueChanged) onValueChanged();
                     });
  return row;
}

void SettingsRows::AddSensitivity(SceneObject& section, core::InputSettings::CameraSensitivitySettings& settings,
                                  core::InputSettings::CameraType cameraType) const {
  // There is no handler for a single row, so a change of sensitivity is reported only through
  // _onChanged.
  Add<InputSensitivitySettingsController>(_inputSensitivityControllerTemplate, section)
      .InitializeFrom(settings, cameraType, Editor(), [this](float, bool) { _onChanged(); });
}

InputTextSettingsController& SettingsRows::AddText(SceneObject& section) const {
  // The row is returned without texts or callbacks, and the caller has to call its InitializeFrom,
  // as NicknameSettingsController::AddRow does. Edits in it don't reach _onChanged on their own.
  return Add<InputTextSettingsController>(_inputTextSettingsController, section);
}

}  // namespace ui
