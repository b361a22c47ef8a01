#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class AnalyticManager;
class SceneManager;
}  // namespace battle
namespace core {
class EventManager;
}

namespace ui {

class ButtonController;
class CustomLayoutController;
class GamePreferencesController;
class UiManager;

// The menu of a raid: settings, and the way out.
class InGameMenuController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InGameMenuController)

  void InjectFrom(engine::Scope& scope) override;
  // Call it when the player's character has come. The player can arrange the HUD in the settings.
  void InitializeFrom(CustomLayoutController& hudLayoutController) const;
  // Closes the menu, unless the settings lie in front of it: these close themselves.
  void GoBack();

  void OnCreate() override;

 protected:
  void OnAfterClose() override;

 private:
  void AskWhetherToLeave();

  engine::Ref<ButtonController> _closeButton;
  engine::Ref<ButtonController> _settingsButton;
  engine::Ref<ButtonController> _leaveButton;
  battle::MessageBoxConfiguration _leaveMessageConfiguration;
  core::EventManager* _eventPublisher = nullptr;
  UiManager* _uiManager = nullptr;
  GamePreferencesController* _gamePreferencesController = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  const battle::SceneManager* _sceneManager = nullptr;
};

}  // namespace ui
