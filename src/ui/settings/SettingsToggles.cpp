/*
 * Runs the switches of the settings and the groups in which one option is chosen. A click on a
 * toggle writes the bool it points to, then updates its style and button text, then calls its
 * callback. The toggles of a group point into the group's own `_values`; one that is switched on
 * makes the group switch the others off silently, and the group's callback turns it into an index.
 */
#include "ui/settings/SettingsToggles.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// --- ToggleSettingsController

void Describe(engine::TypeBuilder<ToggleSettingsController::State>& t) {
  using State = ToggleSettingsController::State;
  t.Value("Disabled", State::Disabled).Value("Enabled", State::Enabled);
}

void ToggleSettingsController::Describe(engine::TypeBuilder<ToggleSettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ToggleSettingsController::_view);
  t.Field("_headerLocalizeStringEvent", &ToggleSettingsController::_headerLocalizeStringEvent);
  t.Field("_toggleButton", &ToggleSettingsController::_toggleButton);
  t.Field("_enabledStateLocalizedString", &ToggleSettingsController::_enabledStateLocalizedString);
  t.Field("_disabledStateLocalizedString", &ToggleSettingsController::_disabledStateLocalizedString);
  t.Field("_styleGroup", &ToggleSettingsController::_styleGroup);
}

void ToggleSettingsController::OnCreate() {
  _toggleButton->OnClick().Add(this, [this] { OnClick(); });
}

void ToggleSettingsController::InitializeFrom(core::SettingsBoolValue& value, const engine::LocalizedString& header,
                                              std::function<void(bool)> onToggleChanged) {
  _value = &value;
  _headerLocalizeStringEvent->SetString(header);
  _onToggleChanged = std::move(onToggleChanged);
  // Shows the stored value without calling the callback, so building the screen doesn't count as a
  // change.
  SetState(value.Value ? State::Enabled : State::Disabled);
}

// Changes only what is shown. Callers write the settings value first.
void ToggleSettingsController::SetState(State state) {
  _state = state;
  _styleGroup.SetValue(state);
  _toggleButton->SetName(state == State::Enabled ? _enabledStateLocalizedString : _disabledStateLocalizedString);
}

// The group uses this on the options that lose the choice; as the callback is skipped, one click
// reports one option.
void ToggleSettingsController::SetValueWithoutNotification(bool value) {
  if (_value) _value->Value = value;
  SetState(IsOn() ? State::Enabled : State::Disabled);
}

void ToggleSettingsController::OnClick() {
  // Before InitializeFrom has given a value, a click only flips the look: no setting, group or
  // callback is involved.
  if (!_value) return SetState(_state == State::Enabled ? State::Disabled : State::Enabled);
  // Has to be written before the group is asked, because IsAnyToggleIsOn reads the values through
  // IsOn.
  _value->Value = _state == State::Disabled;
  // Keeps one option on. With {off, on, off}, a click on the second makes all three off for a
  // moment; the group finds none on, so the second is set to true again.
  if (_toggleGroup && (_value->Value || !_toggleGroup->IsAnyToggleIsOn())) {
    _value->Value = true;
    _toggleGroup->NotifyToggleIsOn(*this);
  }
  SetState(_value->Value ? State::Enabled : State::Disabled);
  if (_onToggleChanged) _onToggleChanged(_value->Value);
}

// --- ToggleGroupSettingsController

void ToggleGroupSettingsController::Describe(engine::TypeBuilder<ToggleGroupSettingsController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ToggleGroupSettingsController::_view);
  t.Field("_headerLocalizedStringEvent", &ToggleGroupSettingsController::_headerLocalizedStringEvent);
  t.Field("_togglesPool", &ToggleGroupSettingsController::_togglesPool);
  t.Field("_togglesRoot", &ToggleGroupSettingsController::_togglesRoot);
}

void ToggleGroupSettingsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _togglesPool.SetContainer(scope);
}

void ToggleGroupSettingsController::InitializeFrom(const std::vector<engine::LocalizedString>& options,
                                                   int32_t selectedOption, const engine::LocalizedString& header,
                                                   std::function<void(int32_t)> onToggleChanged) {
  _headerLocalizedStringEvent->SetString(header);
  _onToggleChanged = std::move(onToggleChanged);
  // Can be called again with other options. The old toggles go back to the pool before `_values`
  // changes, since they point into it.
  for (ToggleSettingsController* toggle : _toggles) _togglesPool.Destroy(toggle->Object());
  _toggles.clear();
  // Gets its full size before any toggle takes an address. Adding values one by one could move the
  // earlier ones and leave their toggles with dangling pointers.
  _values.assign(options.size(), {});
  for (size_t i = 0; i < options.size(); ++i) {
    const auto index = static_cast<int32_t>(i);
    auto& toggle = _togglesPool.Instantiate<ToggleSettingsController>(*_togglesRoot);
    // An index outside the options, such as -1, leaves all of them off until the first click.
    _values[i].Value = index == selectedOption;
    toggle.InitializeFrom(_values[i], options[i], [this, index](bool isOn) {
      if (isOn) _onToggleChanged(index);
    });
    toggle.SetGroup(*this);
    _toggles.push_back(&toggle);
  }
}

bool ToggleGroupSettingsController::IsAnyToggleIsOn() const {
  return std::ranges::any_of(_toggles, &ToggleSettingsController::IsOn);
}

void ToggleGroupSettingsController::NotifyToggleIsOn(const ToggleSettingsController& toggle) const {
  for (ToggleSettingsController* other : _toggles)
    if (other != &toggle) other->SetValueWithoutNotification(false);
}

}  // namespace ui
