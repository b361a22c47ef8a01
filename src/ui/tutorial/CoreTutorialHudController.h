#pragma once

#include <functional>

#include "ui/controllers/HintBoxController.h"

namespace core {
struct LocalizedReference;
}

namespace ui {

class PinnedNotificationController;
class ProgressBarController;

// What the tutorial shows on the screen beside what every raid does.
class CoreTutorialHudController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CoreTutorialHudController)

  void PrepareHudForTutorial();
  void HideTutorialCrosshair() const;
  // Nobody is called back any more.
  void StopAnimations() const;

  HintBoxController& ShowHintBox(const engine::LocalizedString& message,
                                 const HintBoxController::Configuration& configuration) const;

  // Title and description on two lines, ticked off with `isToggle`. The callback comes when it has been shown, for as
  // long as `overridePauseTime` says, or -1.
  void PushQuestNotification(const core::LocalizedReference& title, const engine::LocalizedString& description,
                             bool isToggle, std::function<void()> callback, bool isPinned,
                             float overridePauseTime) const;
  PinnedNotificationController& GetNotificationController() const;

  // How long the player has looked at something already.
  void ShowProgress(bool visible) const;
  void SetProgress(float progress) const;

 private:
  engine::Ref<engine::SceneObject> _tutorialCrosshair;
  engine::Ref<HintBoxController> _hintBoxController;
  engine::Ref<ProgressBarController> _calibrationProgressBar;
  engine::Ref<PinnedNotificationController> _pinnedNotificationController;
};

}  // namespace ui
