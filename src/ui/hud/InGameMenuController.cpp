/*
 * Connects the three buttons of the raid menu to closing it, opening the settings and leaving the
 * raid. The settings are a separate controller that lies in front of the menu, so going back and
 * closing both have to look at whether it is visible. Leaving takes a confirmation, after which an
 * event tells the rest of the game.
 */
#include "ui/hud/InGameMenuController.h"

#include "battle/client/loading/SceneManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/GamePreferencesController.h"

namespace ui {

void InGameMenuController::Describe(engine::TypeBuilder<InGameMenuController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &InGameMenuController::_view);
  t.Field("_closeButton", &InGameMenuController::_closeButton);
  t.Field("_settingsButton", &InGameMenuController::_settingsButton);
  t.Field("_leaveButton", &InGameMenuController::_leaveButton);
  t.Field("_leaveMessageConfiguration", &InGameMenuController::_leaveMessageConfiguration);
}

void InGameMenuController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventPublisher, _uiManager, _gamePreferencesController, _analyticManager, _sceneManager);
}

void InGameMenuController::InitializeFrom(CustomLayoutController& hudLayoutController) const {
  _gamePreferencesController->InitializeFrom(true, true, &hudLayoutController);
}

void InGameMenuController::GoBack() {
  if (!_gamePreferencesController->IsVisible()) SetVisible(false);
}

void InGameMenuController::OnAfterClose() {
  // The settings don't belong to this view, so they would stay on the screen after the menu has
  // gone.
  if (_gamePreferencesController->IsVisible()) _gamePreferencesController->SetVisible(false);
}

void InGameMenuController::OnCreate() {
  _settingsButton->OnClick().Add(this, [this] {
    _analyticManager->OpenSettings(_sceneManager->CurrentSceneName());
    _gamePreferencesController->SetVisible(true);
  });
  _closeButton->OnClick().Add(this, [this] { SetVisible(false); });
  _leaveButton->OnClick().Add(this, [this] { AskWhetherToLeave(); });
}

void InGameMenuController::AskWhetherToLeave() {
  // The message box can be answered after the menu has been destroyed, so the callback holds a
  // checked reference instead of a bare this. It closes the menu before it publishes, so
  // subscribers find it closed.
  const auto leave = [self = engine::Ref<InGameMenuController>(this)] {
    if (!self) return;
    self->SetVisible(false);
    self->_eventPublisher->Publish(battle::LeaveSessionClickedEventArgs());
  };
  _uiManager->ShowMessageBox(_leaveMessageConfiguration, leave, true);
}

}  // namespace ui
