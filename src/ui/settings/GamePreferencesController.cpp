/*
 * Builds the settings screen from the player's preferences and writes the changes back. The rows
 * hold references to the preferences and change them directly, setting a dirty flag on the way;
 * closing the screen applies and saves them if that flag is set. The layout of the HUD takes
 * another path, from its editor straight to saving and applying. InjectFrom has to come first,
 * then InitializeFrom, and only then can the screen be opened, because opening uses the input
 * manager and rows that InitializeFrom provides.
 */
#include "ui/settings/GamePreferencesController.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/client/settings/SoundVolumes.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/control/FiringAids.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/input/SprintSettings.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/input/Devices.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/tabs/TabBarController.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/layout/CustomLayoutEditorController.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/AccountSettingsController.h"
#include "ui/settings/CheatHubController.h"
#include "ui/settings/DebugOverlay.h"
#include "ui/settings/SecretButtonController.h"
#include "ui/settings/SettingsSliders.h"
#include "ui/settings/SettingsToggles.h"

namespace ui {

core::GamePreferences::Appliers MakeAppliers(battle::GraphicsQuality& graphicsQuality) {
  // The quality object is captured by reference, so it has to outlive the returned functions. The
  // layout function stays empty here; SaveLayout fills it in when there is a HUD to change.
  return {.Graphics = [&graphicsQuality](const auto&) { graphicsQuality.Apply(); },
          .Sound = [](const auto& preferences) { battle::ApplySoundVolumes(preferences.SoundSettings); },
          .DebugOverlay = &DebugOverlay::SetDebugOverlayVisibleFromGamePreferences,
          .HudLayout = {}};
}

void GamePreferencesController::Describe(engine::TypeBuilder<GamePreferencesController>& t) {
  using Self = GamePreferencesController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &Self::_view);
  t.Field("_rows", &Self::_rows);
  t.Field("_inputSettingsToConfigure", &Self::_inputSettingsToConfigure);
  t.Field("_tabBarController", &Self::_tabBarController);
  t.Field("_tabBarCloseButton", &Self::_tabBarCloseButton);
  t.Field("_controlsPreferenceController", &Self::_controlsPreferenceController);
  t.Field("_controlsPreferenceContainer", &Self::_controlsPreferenceContainer);
  t.Field("_graphicsPreferenceController", &Self::_graphicsPreferenceController);
  t.Field("_graphicsPreferenceContainer", &Self::_graphicsPreferenceContainer);
  t.Field("_soundsPreferenceController", &Self::_soundsPreferenceController);
  t.Field("_soundsPreferenceContainer", &Self::_soundsPreferenceContainer);
  t.Field("_localePreferenceController", &Self::_localePreferenceController);
  t.Field("_localePreferenceContainer", &Self::_localePreferenceContainer);
  t.Field("_customLayoutEditorController", &Self::_customLayoutEditorController);
  t.Field("_accountPreferenceController", &Self::_accountPreferenceController);
  t.Field("_cheatHubController", &Self::_cheatHubController);
  t.Field("_enableDebugInfoSecretButton", &Self::_enableDebugInfoSecretButton);
}

void GamePreferencesController::OnCreate() {
  _tabBarCloseButton->OnClick().Add(this, [this] { SetVisible(false); });
  // This doesn't ask whether the player's settings may change the overlay, unlike the function in
  // MakeAppliers. The secret button therefore works even where that is forbidden.
  _enableDebugInfoSecretButton->SetCallback([] { DebugOverlay::SetDebugOverlayVisible(true); });
}

void GamePreferencesController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  // Kept for InitializeFrom and AddRows, which run later, so the scope has to outlive this
  // screen's use of it.
  _container = &scope;
  scope.Get(_gamePreferences, _graphicsQuality, _eventManager, _layoutPresetRepository);
}

void GamePreferencesController::InitializeFrom(bool showLeaveButton, bool isSession,
                                               CustomLayoutController* hudLayoutController) {
  _hudLayoutController = hudLayoutController;
  _input = &_container->Get<battle::InputManager>();
  InitializeTabs();
  // The exchange returns the old flag, so the rows are added in the first call and not again. A
  // later call with another value for the leave button therefore doesn't change the rows.
  if (!std::exchange(_initialized, true)) AddRows(showLeaveButton, isSession);
  // Needed for later calls, in which AddRows is skipped and the account section would keep the
  // session flag of the first place.
  _accountPreferenceController->SetIsSession(isSession);
}

void GamePreferencesController::InitializeCheats(cheats::CheatingManager& cheatingManager) const {
  _cheatHubController->SetCheatingManager(cheatingManager);
}

// --- Opening and closing

void GamePreferencesController::InitializeTabs() {
  TabBarController& tabs = *_tabBarController;
  tabs.InitializeFrom(false);
  tabs.AddTab(*_controlsPreferenceController);
  tabs.AddTab(*_graphicsPreferenceController);
  tabs.AddTab(*_soundsPreferenceController);
  // This tab is optional, which moves the ones after it: the layout editor is the fifth tab with
  // languages and the fourth without. That is why its callback is given the tab's number instead
  // of relying on a fixed one.
  if (core::LanguageSettings::CanSwitchLocalization()) tabs.AddTab(*_localePreferenceController);
  tabs.AddTab(*_customLayoutEditorController, [this](int32_t tab) { OpenLayoutEditor(tab); });
  tabs.AddTab(*_accountPreferenceController);
  const AccountSettingsController* account = _accountPreferenceController.Get();
  // Compares addresses, so an alert of the account marks the account's own tab and no other.
  tabs.SetCheckers({}, {}, [account](const AbstractController& tab) { return &tab == account && account->HasAlert(); },
                   {});
}

void GamePreferencesController::SetVisible(bool value) {
  if (value) Object().SetLastSibling();  // in front of the screen that has opened it
  AbstractController::SetVisible(value);
  _tabBarController->SetVisible(value);
  if (!value) return;
  // The layout editor hides this button while it is open, so opening the screen has to bring it
  // back.
  _tabBarCloseButton->SetVisible(true);
  _tabBarController->SetSelected(0);
  // The rows outlive a closing of the screen, so their account state may be out of date by now.
  _accountPreferenceController->UpdateAccountSettings();
  // Players with a mouse aim alone.
  const bool hasStickOrFingers =
      !_input->IsDesktopSchemeEnabled() || engine::InputDevices::Current().IsPresent(engine::InputDevice::Gamepad);
  _aimAssistToggle->SetVisible(battle::AimAssistController::AimAssistConfigEnabled() && hasStickOrFingers);
  _aimOnFireToggle->SetVisible(!_input->IsDesktopSchemeEnabled());  // only touch screens have a second fire button
}

void GamePreferencesController::OnAfterOpen() {
  if (_eventManager) _eventManager->Publish(GamePreferencesViewVisibleChangedEventArgs(true));
}

void GamePreferencesController::OnAfterClose() {
  // Comes before the event, so that its listeners find the new preferences applied and saved.
  SaveChanges();
  if (_eventManager) _eventManager->Publish(GamePreferencesViewVisibleChangedEventArgs(false));
}

// Closes on Escape. The screens behind have handled their keys earlier in the frame, and have left Escape to this one.
void GamePreferencesController::OnUpdate() {
  if (!_input->InputActions().GameplayUI.Close.TriggeredThisFrame()) return;
  // A message box in front has to be answered first, and the key must not close the screen beneath
  // it.
  if (Object().FindAbove<UiManager>()->HasModal()) return;
  // One press closes one layer. With the form of a cheat open, the presses lead to the list, then
  // to the settings, and then out of the screen.
  if (_cheatHubController->IsVisible()) return _cheatHubController->HideCurrentView();
  if (_customLayoutEditorController->IsVisible()) return _customLayoutEditorController->Close();
  SetVisible(false);
}

void GamePreferencesController::SaveChanges() {
  // Resets the flag while reading it. Without changes, nothing is applied or written.
  if (!std::exchange(_isDirty, false)) return;
  // No layout repository is passed, because these functions have no HUD layout to apply.
  _gamePreferences->Apply(MakeAppliers(*_graphicsQuality), nullptr);
  core::GamePreferences::Save(*_gamePreferences);
}

// --- The layout of the HUD

void GamePreferencesController::OpenLayoutEditor(int32_t tab) {
  _tabBarCloseButton->SetVisible(false);
  // The editor gets one function for saving and one for leaving. Leaving goes to the first tab,
  // since the editor's own tab would have nothing to show once it is closed.
  _customLayoutEditorController->Initialize(
      _gamePreferences->LayoutSettings, [this](const core::LayoutSettings& layout) { SaveLayout(layout); },
      [this] {
        _tabBarCloseButton->SetVisible(true);
        _tabBarController->SetSelected(0);
      });
  _tabBarController->SetSelected(tab);
}

void GamePreferencesController::SaveLayout(const core::LayoutSettings& layout) {
  _gamePreferences->LayoutSettings = layout;
  // Saves the whole preferences, including changes still pending from other tabs. The dirty flag
  // is left as it is, so closing the screen still applies and saves those.
  core::GamePreferences::Save(*_gamePreferences);
  core::GamePreferences::Appliers appliers = MakeAppliers(*_graphicsQuality);
  // Without a running raid there is no HUD, and the layout function stays empty.
  if (_hudLayoutController) appliers.HudLayout = [this](const auto& shown) { _hudLayoutController->Apply(shown); };
  _gamePreferences->Apply(appliers, _layoutPresetRepository);
}

// --- The rows

void GamePreferencesController::AddRows(bool showLeaveButton, bool isSession) {
  const auto setDirty = [this] { _isDirty = true; };
  // Has to come before the sections, which add their rows through this object. The callback marks
  // the preferences as changed, so that closing the screen saves them.
  _rows.InitializeFrom(*_container, setDirty);
  AddControls();
  AddGraphics();
  AddSounds();
  if (core::LanguageSettings::CanSwitchLocalization()) AddLanguages();
  _accountPreferenceController->InitializeFrom(*_container, {.Rows = _rows,
                                                             .ShowLeaveButton = showLeaveButton,
                                                             .IsSession = isSession,
                                                             .OnChanged = setDirty,
                                                             .CloseScreen = [this] { SetVisible(false); }});
}

void GamePreferencesController::AddControls() {
  engine::SceneObject& section = *_controlsPreferenceContainer;
  core::GameplaySettings& gameplay = _gamePreferences->GameplaySettings;
  const auto publishAutoShoot = [this](bool value) {
    _eventManager->Publish(battle::AutoShootToggleEventArgs(value, false));
  };
  _rows.AddToggle(section, gameplay.AutoShoot, publishAutoShoot);
  // Announces the stored value once, so listeners know it before the player touches the toggle.
  publishAutoShoot(gameplay.AutoShoot.Value);
  // There is no row for this preference, so it is switched off here whatever was stored.
  gameplay.AutoShootLimitRangeInHipFire.Value = false;
  // The pointers to this toggle and the next are kept, because SetVisible shows or hides them at
  // each opening.
  _aimOnFireToggle = &_rows.AddToggle(section, gameplay.AimOnRightFireButton, [this](bool value) {
    _eventManager->Publish(battle::AimOnFireButtonToggleEventArgs(value));
  });
  _aimAssistToggle = &_rows.AddToggle(section, gameplay.AimAssist);
  _rows.AddToggle(section, gameplay.SprintStopsAiming,
                  [this](bool value) { _eventManager->Publish(battle::SprintStopsAimingToggleEventArgs(value)); });

  core::InputSettings& input = _gamePreferences->InputSettings;
  for (const core::InputSettings::CameraType camera : _inputSettingsToConfigure)
    for (int32_t magnification = 1; input.HasSensitivitySettingsForMagnification(camera, magnification);
         ++magnification) {
      _rows.AddSpace(section);
      _rows.AddSensitivity(section, input.GetCameraSensitivitySettings(camera, static_cast<float>(magnification)),
                           camera);
    }
}

void GamePreferencesController::AddGraphics() {
  using Settings = core::GraphicsQualitySettings;
  engine::SceneObject& section = *_graphicsPreferenceContainer;
  Settings& graphics = _gamePreferences->GraphicsQualitySettings;
  // The index of the chosen name becomes the value of the enum, so the names have to be in the
  // order of the values, starting at 0: choosing the third name stores the value 2. The row keeps
  // a reference to the preference, which has to outlive it.
  const auto addChoice = [&]<class T>(core::SettingsGenericValue<T>& value, std::string_view enumName,
                                      std::function<void()> onChosen = {}) {
    const auto& constants = *battle::LocalizationConstantsAsset::Instance();
    _rows.AddChoice(section, value.LocalizedName, constants.GetAllEnumNames(engine::TypeOf<T>(), enumName),
                    static_cast<int32_t>(value.Value), [&value, onChosen = std::move(onChosen)](int32_t index) {
                      value.Value = static_cast<T>(index);
                      if (onChosen) onChosen();
                    });
  };
  // The space is added together with the row, so a missing row leaves no gap.
  const bool hasFrameRate = battle::GraphicsQuality::AllowFrameRateModeChange();
  if (hasFrameRate) {
    addChoice(graphics.FrameRate, "FrameRateMode");
    _rows.AddSpace(section);
  }
  if (battle::GraphicsQuality::AllowFullScreenModeChange()) {
    addChoice(graphics.FullScreenMode, "FullScreenMode");
    _rows.AddSpace(section);
  }
  const auto showRenderScale = [this, &graphics] {
    _renderScaleController->SetVisible(graphics.CurrentRenderScaleMode.Value == Settings::RenderScaleMode::Custom);
  };
  // The slider doesn't exist yet at this point. That works because the function is called when the
  // player chooses a mode, and by then the pointer below is set.
  addChoice(graphics.CurrentRenderScaleMode, "RenderScaleMode", showRenderScale);
  _renderScaleController = &_rows.AddSlider(section, graphics.RenderScale, SettingsRows::Unit::Percent);
  // Sets the first visibility by hand, since no choice has been made yet: the slider shows only in
  // the custom mode.
  showRenderScale();
  if (_graphicsQuality->IsSupportShadows())
    _rows.AddSlider(section, graphics.ShadowDistance, SettingsRows::Unit::Metre);
}

void GamePreferencesController::AddSounds() {
  core::SoundSettings& sounds = _gamePreferences->SoundSettings;
  // Called while the player moves a slider, so the new volume can be heard at once instead of
  // after closing.
  const auto apply = [&sounds] { battle::ApplySoundVolumes(sounds); };
  _rows.AddSlider(*_soundsPreferenceContainer, sounds.MusicVolume, SettingsRows::Unit::Percent, [apply] {
    apply();
    battle::SetMusicOff(false);  // who sets its volume wants to hear it
  });
  _rows.AddSlider(*_soundsPreferenceContainer, sounds.SoundsVolume, SettingsRows::Unit::Percent, apply);
}

void GamePreferencesController::AddLanguages() {
  core::LanguageSettings& languages = _gamePreferences->LanguageSettings;
  std::vector<engine::LocalizedString> names;
  // The names follow the order of the locales, because the chosen index is handed to
  // SwitchLocaleSetting as it is.
  for (const core::SettingsBoolValue& locale : languages.Locales())
    names.push_back(core::LocalizationUtils::CreateLocalizedString(locale.LocalizedName));
  _rows.AddChoice(*_localePreferenceContainer, languages.LocalizedName(), names, languages.SelectedLanguageValue(),
                  [&languages](int32_t index) { languages.SwitchLocaleSetting(index); });
}

}  // namespace ui
