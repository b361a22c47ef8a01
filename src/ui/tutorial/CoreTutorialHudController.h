#pragma once

#include <functional>

#include "ui/controllers/HintBoxController.h"

namespace core {
struct LocalizedReference;
}

namespace ui {

class PinnedNotificationController;
class ProgressBarController;

// The additional parts of the screen that only the tutorial has.
class CoreTutorialHudController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CoreTutorialHudController)

  void PrepareHudForTutorial();
  void HideTutorialCrosshair() const;
  // Also drops all callbacks.
  void StopAnimations() const;

  HintBoxController& ShowHintBox(const engine::LocalizedString& message,
                                 const HintBoxController::Configuration& configuration) const;

  // Shows the title and the description on two lines, with a tick if `isToggle` is true. Calls back after
  // `overridePauseTime` seconds, or after the usual time for -1.
  void PushQuestNotification(const core::LocalizedReference& title, const engine::LocalizedString& description,
                             bool isToggle, std::function<void()> callback, bool isPinned,
                             float overridePauseTime) const;
  PinnedNotificationController& GetNotificationController() const;

  // Shows how long the player has already looked at a target.
  void ShowProgress(bool visible) const;
  void SetProgress(float progress) const;

 private:
  engine::Ref<engine::SceneObject> _tutorialCrosshair;
  engine::Ref<HintBoxController> _hintBoxController;
  engine::Ref<ProgressBarController> _calibrationProgressBar;
  engine::Ref<PinnedNotificationController> _pinnedNotificationController;
};

}  // namespace ui
