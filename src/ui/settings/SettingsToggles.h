#pragma once

#include <functional>
#include <vector>

#include "core/prefs/SettingsValues.h"
#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}

namespace ui {

class ButtonController;
class ToggleGroupSettingsController;

// A row of the settings with a switch, or one option of a ToggleGroupSettingsController.
class ToggleSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ToggleSettingsController)

  enum class State { Disabled = 0, Enabled = 1 };

  // The value has to outlive the row.
  void InitializeFrom(core::SettingsBoolValue& value, const engine::LocalizedString& header,
                      std::function<void(bool)> onToggleChanged);
  // Options of a group are never switched off by a click.
  void SetGroup(ToggleGroupSettingsController& group) { _toggleGroup = &group; }

  bool IsOn() const { return _value && _value->Value; }
  void SetValueWithoutNotification(bool value);

  void OnCreate() override;

 private:
  void SetState(State state);
  void OnClick();

  engine::Ref<engine::LocalizedText> _headerLocalizeStringEvent;
  engine::Ref<ButtonController> _toggleButton;
  engine::LocalizedString _enabledStateLocalizedString;  // without these texts, the button keeps its own name
  engine::LocalizedString _disabledStateLocalizedString;
  UiStyleGroupConfig<State> _styleGroup;

  State _state = State::Disabled;
  core::SettingsBoolValue* _value = nullptr;
  std::function<void(bool)> _onToggleChanged;
  ToggleGroupSettingsController* _toggleGroup = nullptr;
};
void Describe(engine::TypeBuilder<ToggleSettingsController::State>& t);

// A row of the settings with several options, of which the player chooses one.
class ToggleGroupSettingsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ToggleGroupSettingsController)

  void InjectFrom(engine::Scope& scope) override;
  // The callback gets the index of the chosen option, also when that option was chosen already.
  void InitializeFrom(const std::vector<engine::LocalizedString>& options, int32_t selectedOption,
                      const engine::LocalizedString& header, std::function<void(int32_t)> onToggleChanged);

  bool IsAnyToggleIsOn() const;
  // Switches all other options off.
  void NotifyToggleIsOn(const ToggleSettingsController& toggle) const;

 private:
  engine::Ref<engine::LocalizedText> _headerLocalizedStringEvent;
  GrowOnlyBehaviourPool _togglesPool;
  engine::Ref<engine::SceneObject> _togglesRoot;

  std::vector<core::SettingsBoolValue> _values;  // the toggles refer to these
  std::vector<ToggleSettingsController*> _toggles;
  std::function<void(int32_t)> _onToggleChanged;
};

}  // namespace ui
