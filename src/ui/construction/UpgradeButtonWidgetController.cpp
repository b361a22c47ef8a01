/*
 * Drives a button that shows either a name or the countdown of a running build. The setters for
 * the build's end and for the upgrade store their value and call UpdateView, which works out the
 * whole look from both, so their order doesn't matter. A press goes to the callback if one is set,
 * and otherwise becomes an event with the stored tab and module.
 */
#include "ui/construction/UpgradeButtonWidgetController.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"

namespace ui {

void UpgradeButtonClickedEventArgs::Describe(engine::TypeBuilder<UpgradeButtonClickedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void Describe(engine::TypeBuilder<UpgradeButtonWidgetController::State>& t) {
  using State = UpgradeButtonWidgetController::State;
  t.Value("Default", State::Default).Value("CanBeUpgraded", State::CanBeUpgraded).Value("Building", State::Building);
}

void UpgradeButtonWidgetController::Describe(engine::TypeBuilder<UpgradeButtonWidgetController>& t) {
  using Self = UpgradeButtonWidgetController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_upgradeButton", &Self::_upgradeButton);
  t.Field("_timerController", &Self::_timerController);
  t.Field("_upgradeLocalizedString", &Self::_upgradeLocalizedString);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
}

void UpgradeButtonWidgetController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventPublisher = &scope.Get<core::EventManager>();
}

void UpgradeButtonWidgetController::OnCreate() {
  // The string shares this variable with SetupModuleLevel, so a new level is written without
  // building the string again.
  _upgradeLocalizedString.Variables().Set("module-level", _moduleUpgradeToVariable);
  SetName(_upgradeLocalizedString);
  _upgradeButton->OnClick().Add(this, [this] { OnUpgradeButtonClicked(); });
  UpdateView();
}

void UpgradeButtonWidgetController::SetName(const engine::LocalizedString& buttonsName) const {
  _upgradeButton->SetName(buttonsName);
}

void UpgradeButtonWidgetController::SetModuleCanBeUpgraded(bool value) {
  _moduleCanBeUpgraded = value;
  UpdateView();
}

void UpgradeButtonWidgetController::SetWillBeReadyAtUtc(std::optional<engine::UtcTime> dateTime) {
  _willBeReadyAtUtc = dateTime;
  UpdateView();
}

// Holds only until the next UpdateView, which starts the countdown again from the stored end.
void UpgradeButtonWidgetController::SetTime(float duration, float timeLeft) const {
  _timerController->StartCountdown(duration, timeLeft);
}

// With an end 90 seconds ahead, the state is Building and the countdown starts at 90. An end 5
// seconds ago gives -5, which is raised to 0 and counts as no build. The state is worked out only
// at this call, not as time passes.
void UpgradeButtonWidgetController::UpdateView() const {
  const double secondsLeft = _willBeReadyAtUtc ? (*_willBeReadyAtUtc - core::DateTimeUtils::UtcNow()).Seconds() : 0;
  const auto timeLeft = static_cast<float>(std::max(secondsLeft, 0.0));
  const bool isBuilding = timeLeft > 0;
  // A running build takes precedence over this state, even if an upgrade is possible.
  const State idle = _moduleCanBeUpgraded ? State::CanBeUpgraded : State::Default;
  _uiStyleGroupConfig.SetValue(isBuilding ? State::Building : idle);
  _upgradeButton->SetNameVisible(!isBuilding);
  _timerController->SetVisible(isBuilding);
  SetTime(timeLeft, timeLeft);
}

void UpgradeButtonWidgetController::OnUpgradeButtonClicked() {
  const auto callback = _clickedCallback;  // a copy: the call may set another one
  if (callback) return callback();
  // Without earlier calls of SetCurrentTab and SetModuleFoundationId, the event carries NullTab
  // and an empty id.
  _eventPublisher->Publish(UpgradeButtonClickedEventArgs(_currentTabName, _currentModuleFoundationId));
}

}  // namespace ui
