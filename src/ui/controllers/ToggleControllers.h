#pragma once

#include <functional>
#include <string>

#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine

namespace ui {

class AbstractSwitcher;
class ButtonController;

// A button that is on or off.
class ToggleController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ToggleController)
  using OnValueChange = std::function<void(bool value)>;

  bool IsOn() const { return _isOn; }
  void SetValue(bool value, bool skipCallback);
  // The callback is also called when the player switches the toggle.
  void SetOnValueChangeCallback(OnValueChange callback) { _onValueChangeCallback = std::move(callback); }

  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowValue() const;

  engine::Ref<ButtonController> _buttonController;
  bool _isOn = false;
  engine::Ref<AbstractSwitcher> _switcher;
  UiStyleGroupConfig<bool> _uiStyleGroupConfig;
  OnValueChange _onValueChangeCallback;
};

// A row of the settings with a toggle. The screen subscribes to the toggle itself.
class PreferenceToggleController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PreferenceToggleController)

  void InitializeFrom(std::string localizedFieldName) const;
  engine::Toggle& Toggle() const { return *_toggleInput; }

 private:
  engine::Ref<engine::Label> _header;
  engine::Ref<engine::Toggle> _toggleInput;
};

}  // namespace ui
