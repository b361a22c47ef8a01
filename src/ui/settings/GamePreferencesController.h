#pragma once

#include <vector>

#include "core/prefs/GamePreferences.h"
#include "ui/controllers/AbstractController.h"
#include "ui/settings/SettingsRows.h"

namespace battle {
class GraphicsQuality;
class InputManager;
}  // namespace battle
namespace cheats {
class CheatingManager;
}
namespace core {
class EventManager;
}

namespace ui {

class AccountSettingsController;
class ButtonController;
class CheatHubController;
class CustomLayoutController;
class CustomLayoutEditorController;
class EmptyController;
class SecretButtonController;
class TabBarController;

// The functions that apply the player's settings.
core::GamePreferences::Appliers MakeAppliers(battle::GraphicsQuality& graphicsQuality);

// The settings screen: a tab for each group of the player's preferences, and one for the account. The preferences
// change at once. Sounds and language are also applied at once, everything else when the screen closes, which saves the
// changes, too. The layout of the HUD has an editor, which saves it separately.
class GamePreferencesController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(GamePreferencesController)

  void InjectFrom(engine::Scope& scope) override;
  // Prepares the screen for the place that opens it. The first call makes the rows, which stay: later calls only change
  // what the button to leave does. `hudLayoutController` is the HUD of a running raid, which changes with the layout.
  void InitializeFrom(bool showLeaveButton, bool isSession, CustomLayoutController* hudLayoutController = nullptr);

  // Lets testers use cheats from this screen, if cheating.enabled is set. The manager has to outlive the screen.
  void InitializeCheats(cheats::CheatingManager& cheatingManager) const;

  // Opens the screen at its first tab, or closes it.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnUpdate() override;

 protected:
  void OnAfterOpen() override;
  void OnAfterClose() override;

 private:
  void SaveChanges();
  void InitializeTabs();
  void OpenLayoutEditor(int32_t tab);
  void SaveLayout(const core::LayoutSettings& layout);
  void AddRows(bool showLeaveButton, bool isSession);
  void AddControls();
  void AddGraphics();
  void AddSounds();
  void AddLanguages();

  SettingsRows _rows;
  std::vector<core::InputSettings::CameraType> _inputSettingsToConfigure;  // those with a sensitivity of their own
  engine::Ref<TabBarController> _tabBarController;
  engine::Ref<ButtonController> _tabBarCloseButton;
  // Each tab and the object that gets its rows.
  engine::Ref<EmptyController> _controlsPreferenceController;
  engine::Ref<engine::SceneObject> _controlsPreferenceContainer;
  engine::Ref<EmptyController> _graphicsPreferenceController;
  engine::Ref<engine::SceneObject> _graphicsPreferenceContainer;
  engine::Ref<EmptyController> _soundsPreferenceController;
  engine::Ref<engine::SceneObject> _soundsPreferenceContainer;
  engine::Ref<EmptyController> _localePreferenceController;
  engine::Ref<engine::SceneObject> _localePreferenceContainer;
  engine::Ref<CustomLayoutEditorController> _customLayoutEditorController;
  engine::Ref<AccountSettingsController> _accountPreferenceController;
  engine::Ref<CheatHubController> _cheatHubController;
  engine::Ref<SecretButtonController> _enableDebugInfoSecretButton;

  engine::Scope* _container = nullptr;
  core::GamePreferences* _gamePreferences = nullptr;
  battle::GraphicsQuality* _graphicsQuality = nullptr;
  core::EventManager* _eventManager = nullptr;
  const core::ILayoutPresetRepository* _layoutPresetRepository = nullptr;
  battle::InputManager* _input = nullptr;
  engine::Ref<CustomLayoutController> _hudLayoutController;  // null outside of raids
  ToggleSettingsController* _aimAssistToggle = nullptr;
  ToggleSettingsController* _aimOnFireToggle = nullptr;
  SliderSettingsController* _renderScaleController = nullptr;
  bool _initialized = false;
  bool _isDirty = false;
};

}  // namespace ui
