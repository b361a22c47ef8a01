#pragma once

#include <functional>
#include <vector>

#include "core/prefs/InputSettings.h"
#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace engine {
class Scope;
}

namespace ui {

class ButtonSettingsController;
class ChangeValueController;
class InputTextSettingsController;
class SliderSettingsController;
class ToggleSettingsController;
struct ValueEditor;

// Adds rows to the sections of the settings screen. Each row edits a value of the preferences, which has to outlive the
// screen. Rows last as long as their section.
class SettingsRows {
 public:
  ENGINE_RECORD(SettingsRows)

  // Call it first. `onChanged` is called after each change of a value, and after each click on a button.
  void InitializeFrom(engine::Scope& container, std::function<void()> onChanged);

  void AddSpace(engine::SceneObject& section) const;
  ButtonSettingsController& AddButton(engine::SceneObject& section, const engine::LocalizedString& header,
                                      const engine::LocalizedString& buttonText,
                                      std::function<void(ButtonSettingsController&)> onClick) const;
  ToggleSettingsController& AddToggle(engine::SceneObject& section, core::SettingsBoolValue& value,
                                      std::function<void(bool)> onToggleChanged = {}) const;
  // One of the options, by its index.
  void AddChoice(engine::SceneObject& section, const core::LocalizedReference& header,
                 const std::vector<engine::LocalizedString>& options, int32_t selectedOption,
                 std::function<void(int32_t)> onChosen) const;

  enum class Unit { Percent, Metre };
  SliderSettingsController& AddSlider(engine::SceneObject& section, core::SettingsRangeValue& value, Unit unit,
                                      std::function<void()> onValueChanged = {}) const;
  void AddSensitivity(engine::SceneObject& section, core::InputSettings::CameraSensitivitySettings& settings,
                      core::InputSettings::CameraType cameraType) const;
  // An edited text doesn't count as a change: it may be refused.
  InputTextSettingsController& AddText(engine::SceneObject& section) const;

 private:
  template <class T>
  T& Add(const engine::AssetRef<engine::Template>& row, engine::SceneObject& section) const;
  ValueEditor Editor() const;

  engine::AssetRef<engine::Template> _spaceTemplate;
  engine::AssetRef<engine::Template> _inputSensitivityControllerTemplate;
  engine::AssetRef<engine::Template> _sliderSettingsTemplate;
  engine::AssetRef<engine::Template> _distanceSettingsTemplate;
  engine::AssetRef<engine::Template> _toggleControllerTemplate;
  engine::AssetRef<engine::Template> _buttonSettingsController;
  engine::AssetRef<engine::Template> _inputTextSettingsController;
  engine::AssetRef<engine::Template> _toggleGroupControllerTemplate;
  engine::Ref<ChangeValueController> _changeValueController;

  engine::Scope* _container = nullptr;
  std::function<void()> _onChanged;
};

}  // namespace ui
