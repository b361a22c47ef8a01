#pragma once

#include <functional>

#include "core/prefs/GamePreferences.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class GraphicsQuality;
}
namespace core {
class EventManager;
}
namespace engine {
class Slider;
class Toggle;
}  // namespace engine

namespace ui {

class ButtonController;

// The functions that apply the player's settings.
core::GamePreferences::Appliers MakeAppliers(battle::GraphicsQuality& graphicsQuality);

// The settings screen. Sound settings apply at once; all others apply when the screen closes, which also saves them.
class GamePreferencesController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(GamePreferencesController)

  void InjectFrom(engine::Scope& scope) override;

  // Opens the screen in front of all others.
  void Open();

 protected:
  void OnAfterOpen() override;
  void OnAfterClose() override;

 private:
  void Connect(const engine::Ref<engine::Toggle>& toggle, core::SettingsBoolValue& value,
               std::function<void(bool)> onChanged = {});
  void Connect(const engine::Ref<engine::Slider>& slider, core::SettingsRangeValue& value,
               std::function<void()> onChanged = {});
  void Close();

  engine::Ref<ButtonController> _closeButton;
  engine::Ref<engine::Toggle> _autoShoot;
  engine::Ref<engine::Toggle> _sprintStopsAiming;
  engine::Ref<engine::Toggle> _aimOnRightFireButton;
  engine::Ref<engine::Toggle> _aimAssist;
  engine::Ref<engine::SceneObject> _aimAssistName;
  engine::Ref<engine::Toggle> _displayDebugInfo;
  engine::Ref<engine::Slider> _shadowDistance;
  engine::Ref<engine::Slider> _musicVolume;
  engine::Ref<engine::Slider> _soundsVolume;

  core::GamePreferences* _gamePreferences = nullptr;
  battle::GraphicsQuality* _graphicsQuality = nullptr;
  core::EventManager* _eventManager = nullptr;
  bool _isDirty = false;
};

}  // namespace ui
