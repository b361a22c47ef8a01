/*
 * Passes the tutorial's requests on to the crosshair, hint box, progress bar and pinned
 * notification it refers to. Its own fields are just these references, so what the player sees is
 * held by those widgets, and the const methods still change the screen. The references are used
 * without a null test and have to be set before the first call.
 */
#include "ui/tutorial/CoreTutorialHudController.h"

#include "battle/client/localization/LocalizedTexts.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/ProgressBarController.h"
#include "ui/notifications/PinnedNotificationController.h"

namespace ui {

void CoreTutorialHudController::Describe(engine::TypeBuilder<CoreTutorialHudController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &CoreTutorialHudController::_view);
  t.Field("_tutorialCrosshair", &CoreTutorialHudController::_tutorialCrosshair);
  t.Field("_hintBoxController", &CoreTutorialHudController::_hintBoxController);
  t.Field("_calibrationProgressBar", &CoreTutorialHudController::_calibrationProgressBar);
  t.Field("_pinnedNotificationController", &CoreTutorialHudController::_pinnedNotificationController);
}

// The crosshair is switched apart from the view, so HideTutorialCrosshair can take it away later
// without touching the hint box or the notes.
void CoreTutorialHudController::PrepareHudForTutorial() {
  _tutorialCrosshair->SetActive(true);
  SetVisible(true);
}

void CoreTutorialHudController::HideTutorialCrosshair() const {
  _tutorialCrosshair->SetActive(false);
}

// After this, a step that waits for the callback given to PushQuestNotification must not count on
// it.
void CoreTutorialHudController::StopAnimations() const {
  engine::KillAll(_hintBoxController.Get());
  engine::KillAll(_pinnedNotificationController.Get());
}

// Each call returns the same hint box, so a reference kept from an earlier call now refers to the
// box with the newer hint.
HintBoxController& CoreTutorialHudController::ShowHintBox(const engine::LocalizedString& message,
                                                          const HintBoxController::Configuration& configuration) const {
  HintBoxController& hintBox = *_hintBoxController;
  hintBox.ShowHint(message, configuration);
  return hintBox;
}

void CoreTutorialHudController::PushQuestNotification(const core::LocalizedReference& title,
                                                      const engine::LocalizedString& description, bool isToggle,
                                                      std::function<void()> callback, bool isPinned,
                                                      float overridePauseTime) const {
  using State = NotificationController::State;
  PinnedNotificationController::Callback onFinished;
  // An empty callback leaves onFinished empty instead of wrapping it: calling an empty
  // std::function would throw. The wrapper drops the argument that the notification passes,
  // because callers here take none.
  if (callback) onFinished = [callback = std::move(callback)](const auto&) { callback(); };
  GetNotificationController().ShowNotification({.State = isToggle ? State::Yellow : State::Green,
                                                .Description = battle::TextOf(title) + "\n" + description.Text(),
                                                .IsToggle = isToggle},
                                               {.IsPinned = isPinned, .PauseTime = overridePauseTime}, onFinished);
}

PinnedNotificationController& CoreTutorialHudController::GetNotificationController() const {
  return *_pinnedNotificationController;
}

void CoreTutorialHudController::ShowProgress(bool visible) const {
  _calibrationProgressBar->SetVisible(visible);
}

void CoreTutorialHudController::SetProgress(float progress) const {
  _calibrationProgressBar->SetProgress(progress, false);
}

}  // namespace ui
