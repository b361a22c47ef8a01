#pragma once

#include <functional>
#include <vector>

#include "ui/controllers/HintBoxController.h"

namespace battle {
class JoystickOverloadSwitchController;
}
namespace core {
struct LocalizedReference;
}
namespace engine {
class CanvasGroup;
}

namespace ui {

class DamageOverlayController;
class InGameHudController;
class PinnedNotificationController;
class ProgressBarController;
class UiManager;

// The screen of the first raid: has additional parts, and hides those of the HUD that a new player doesn't need yet.
class CoreTutorialHudController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CoreTutorialHudController)

  // While a modal screen is open, the HUD offers no actions. Both arguments have to outlive this object.
  void InitializeFrom(const UiManager& uiManager, InGameHudController& inGameHudController);
  void PrepareHudForTutorial();
  void HideTutorialCrosshair() const;
  // Also drops all callbacks.
  void StopAnimations() const;

  HintBoxController& ShowHintBox(const engine::LocalizedString& message,
                                 const HintBoxController::Configuration& configuration) const;
  void HideHintBox() const;

  // Shows the title and the description on two lines, with a tick if `isToggle` is true. Calls back after
  // `overridePauseTime` seconds, or after the usual time for -1.
  void PushQuestNotification(const core::LocalizedReference& title, const engine::LocalizedString& description,
                             bool isToggle, std::function<void()> callback, bool isPinned,
                             float overridePauseTime) const;
  void HideQuestNotification() const;
  PinnedNotificationController& GetNotificationController() const;

  // Shows how long the player has already looked at a target.
  void ShowProgress(bool visible) const;
  void SetProgress(float progress) const;

  // Dims the keys for walking and firing in the list of controls while they do nothing.
  void ShowUsableControls(bool canWalk, bool canFire) const;

  // Shows or hides an animated explanation, which begins anew.
  void ShowTutorial(engine::SceneObject& tutorial, bool visible) const;

  void OnUpdate() override;

 private:
  std::vector<engine::Ref<engine::SceneObject>> _hideInTutorial;
  engine::Ref<DamageOverlayController> _damageOverlayController;
  engine::Ref<engine::SceneObject> _tutorialCrosshair;
  engine::Ref<battle::JoystickOverloadSwitchController> _sprintController;
  engine::Ref<HintBoxController> _hintBoxController;
  engine::Ref<ProgressBarController> _calibrationProgressBar;
  engine::Ref<PinnedNotificationController> _pinnedNotificationController;
  engine::Ref<engine::CanvasGroup> _texts;  // invisible while another screen hides the HUD
  std::vector<engine::Ref<engine::CanvasGroup>> _walking;
  std::vector<engine::Ref<engine::CanvasGroup>> _firing;
  const UiManager* _uiManager = nullptr;
  InGameHudController* _inGameHudController = nullptr;
};

}  // namespace ui
