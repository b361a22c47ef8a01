#include "ui/settings/GamePreferencesController.h"

#include "battle/client/settings/GraphicsQuality.h"
#include "battle/client/settings/SoundVolumes.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/control/FiringAids.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/weapons/AutoShoot.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/DebugOverlay.h"

namespace ui {

core::GamePreferences::Appliers MakeAppliers(battle::GraphicsQuality& graphicsQuality) {
  return {.Graphics = [&graphicsQuality](const auto&) { graphicsQuality.Apply(); },
          .Sound = [](const auto& preferences) { battle::ApplySoundVolumes(preferences.SoundSettings); },
          .DebugOverlay = &DebugOverlay::SetDebugOverlayVisible,
          .HudLayout = {}};
}

void GamePreferencesController::Describe(engine::TypeBuilder<GamePreferencesController>& t) {
  using Self = GamePreferencesController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_closeButton", &Self::_closeButton);
  t.Field("_autoShoot", &Self::_autoShoot);
  t.Field("_sprintStopsAiming", &Self::_sprintStopsAiming);
  t.Field("_aimOnRightFireButton", &Self::_aimOnRightFireButton);
  t.Field("_aimAssist", &Self::_aimAssist);
  t.Field("_aimAssistName", &Self::_aimAssistName);
  t.Field("_displayDebugInfo", &Self::_displayDebugInfo);
  t.Field("_shadowDistance", &Self::_shadowDistance);
  t.Field("_musicVolume", &Self::_musicVolume);
  t.Field("_soundsVolume", &Self::_soundsVolume);
}

void GamePreferencesController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _gamePreferences = &scope.Get<core::GamePreferences>();
  _graphicsQuality = &scope.Get<battle::GraphicsQuality>();
  _eventManager = &scope.Get<core::EventManager>();
  core::GameplaySettings& gameplay = _gamePreferences->GameplaySettings;
  Connect(_autoShoot, gameplay.AutoShoot,
          [this](bool value) { _eventManager->Publish(battle::AutoShootToggleEventArgs(value)); });
  Connect(_sprintStopsAiming, gameplay.SprintStopsAiming,
          [this](bool value) { _eventManager->Publish(battle::SprintStopsAimingToggleEventArgs(value)); });
  Connect(_aimOnRightFireButton, gameplay.AimOnRightFireButton,
          [this](bool value) { _eventManager->Publish(battle::AimOnFireButtonToggleEventArgs(value)); });
  Connect(_aimAssist, gameplay.AimAssist);
  Connect(_displayDebugInfo, gameplay.DisplayDebugInfo);
  Connect(_shadowDistance, _gamePreferences->GraphicsQualitySettings.ShadowDistance);
  const auto applySounds = [this] { battle::ApplySoundVolumes(_gamePreferences->SoundSettings); };
  Connect(_musicVolume, _gamePreferences->SoundSettings.MusicVolume, applySounds);
  Connect(_soundsVolume, _gamePreferences->SoundSettings.SoundsVolume, applySounds);
  _closeButton->OnClick().Add(this, [this] { Close(); });
}

void GamePreferencesController::Connect(const engine::Ref<engine::Toggle>& toggle, core::SettingsBoolValue& value,
                                        std::function<void(bool)> onChanged) {
  engine::Toggle& control = *toggle;
  control.SetOn(value.Value);
  control.OnChanged().Add(this, [this, &control, &value, onChanged = std::move(onChanged)] {
    value.Value = control.IsOn();
    _isDirty = true;
    if (onChanged) onChanged(value.Value);
  });
}

void GamePreferencesController::Connect(const engine::Ref<engine::Slider>& slider, core::SettingsRangeValue& value,
                                        std::function<void()> onChanged) {
  engine::Slider& control = *slider;
  control.SetMax(value.MaxValue());
  control.SetMin(value.MinValue());
  control.SetValue(value.Value());
  control.OnChanged().Add(this, [this, &control, &value, onChanged = std::move(onChanged)] {
    value.SetValue(control.Value());
    _isDirty = true;
    if (onChanged) onChanged();
  });
}

void GamePreferencesController::Open() {
  Object().FindAbove<UiManager>()->ShowModalWithFade(*this);
}

void GamePreferencesController::OnAfterOpen() {
  const bool canAssist = battle::AimAssistController::AimAssistConfigEnabled();
  _aimAssist->Object().SetActive(canAssist);
  _aimAssistName->SetActive(canAssist);
  if (_eventManager) _eventManager->Publish(GamePreferencesViewVisibleChangedEventArgs(true));
}

void GamePreferencesController::OnAfterClose() {
  if (_eventManager) _eventManager->Publish(GamePreferencesViewVisibleChangedEventArgs(false));
}

void GamePreferencesController::Close() {
  if (std::exchange(_isDirty, false)) {
    _gamePreferences->Apply(MakeAppliers(*_graphicsQuality), nullptr);
    core::GamePreferences::Save(*_gamePreferences);
  }
  SetVisible(false);
}

}  // namespace ui
