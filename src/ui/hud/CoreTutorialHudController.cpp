/*
 * Fits the HUD to a tutorial and gives access to the parts that the tutorial uses: hints,
 * notifications, a progress bar and a crosshair. InitializeFrom supplies the two objects that
 * OnUpdate reads, and until then the update does nothing. PrepareHudForTutorial makes the switch
 * in one go, and the remaining methods act directly on the referenced parts, which is why they can
 * be const.
 */
#include "ui/hud/CoreTutorialHudController.h"

#include "battle/client/localization/LocalizedTexts.h"
#include "battle/rules/input/TouchControls.h"
#include "engine/anim/Animator.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/InGameHudController.h"
#include "ui/notifications/PinnedNotificationController.h"
#include "ui/screens/UiManager.h"

namespace ui {

void CoreTutorialHudController::Describe(engine::TypeBuilder<CoreTutorialHudController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CoreTutorialHudController::_view);
  t.Field("_hideInTutorial", &CoreTutorialHudController::_hideInTutorial);
  t.Field("_damageOverlayController", &CoreTutorialHudController::_damageOverlayController);
  t.Field("_tutorialCrosshair", &CoreTutorialHudController::_tutorialCrosshair);
  t.Field("_sprintController", &CoreTutorialHudController::_sprintController);
  t.Field("_hintBoxController", &CoreTutorialHudController::_hintBoxController);
  t.Field("_calibrationProgressBar", &CoreTutorialHudController::_calibrationProgressBar);
  t.Field("_pinnedNotificationController", &CoreTutorialHudController::_pinnedNotificationController);
  t.Field("_texts", &CoreTutorialHudController::_texts);
  t.Field("_walking", &CoreTutorialHudController::_walking);
  t.Field("_firing", &CoreTutorialHudController::_firing);
}

// Only the addresses are kept, so both objects have to outlive the updates of this controller.
void CoreTutorialHudController::InitializeFrom(const UiManager& uiManager, InGameHudController& inGameHudController) {
  _uiManager = &uiManager;
  _inGameHudController = &inGameHudController;
}

void CoreTutorialHudController::OnUpdate() {
  // Stands for both pointers, as InitializeFrom sets them together.
  if (!_uiManager) return;
  // Repeated on each update, so interaction comes back by itself once the modal canvas is gone.
  _inGameHudController->SetInteractionDisabled(_uiManager->IsModalCanvasVisible());
  // Hidden through alpha and not by deactivating, so the texts stay active and follow the HUD's
  // visibility in both directions.
  _texts->SetAlpha(_inGameHudController->IsVisible() ? 1 : 0);
}

void CoreTutorialHudController::PrepareHudForTutorial() {
  _damageOverlayController->DisableForTutorial();
  _sprintController->SetEnabled(true);
  // The list may have empty entries, which are skipped.
  for (const auto& part : _hideInTutorial)
    if (part) part->SetActive(false);
  _tutorialCrosshair->SetActive(true);
  // Comes last, so the HUD is shown with its parts already switched.
  SetVisible(true);
}

void CoreTutorialHudController::HideTutorialCrosshair() const {
  _tutorialCrosshair->SetActive(false);
}

// Hides neither of the two; HideHintBox and HideQuestNotification do that.
void CoreTutorialHudController::StopAnimations() const {
  engine::KillAll(_hintBoxController.Get());
  engine::KillAll(_pinnedNotificationController.Get());
}

HintBoxController& CoreTutorialHudController::ShowHintBox(const engine::LocalizedString& message,
                                                          const HintBoxController::Configuration& configuration) const {
  // The box is returned after the hint is shown, so the caller can go on working with it.
  HintBoxController& hintBox = *_hintBoxController;
  hintBox.ShowHint(message, configuration);
  return hintBox;
}

void CoreTutorialHudController::HideHintBox() const {
  _hintBoxController->SetVisible(false);
}

void CoreTutorialHudController::PushQuestNotification(const core::LocalizedReference& title,
                                                      const engine::LocalizedString& description, bool isToggle,
                                                      std::function<void()> callback, bool isPinned,
                                                      float overridePauseTime) const {
  using State = NotificationController::State;
  PinnedNotificationController::Callback onFinished;
  // Wrapped only if there is a callback, because calling an empty std::function throws. Without
  // one, onFinished stays empty too. The wrapper drops the argument that the notification passes.
  if (callback) onFinished = [callback = std::move(callback)](const auto&) { callback(); };
  // The title and the description become one text with a line break between them. `isToggle`
  // decides both the colour and the behaviour: yellow for a toggle, otherwise green.
  GetNotificationController().ShowNotification({.State = isToggle ? State::Yellow : State::Green,
                                                .Description = battle::TextOf(title) + "\n" + description.Text(),
                                                .IsToggle = isToggle},
                                               {.IsPinned = isPinned, .PauseTime = overridePauseTime}, onFinished);
}

PinnedNotificationController& CoreTutorialHudController::GetNotificationController() const {
  return *_pinnedNotificationController;
}

void CoreTutorialHudController::HideQuestNotification() const {
  _pinnedNotificationController->HideNotification();
}

void CoreTutorialHudController::ShowProgress(bool visible) const {
  _calibrationProgressBar->SetVisible(visible);
}

void CoreTutorialHudController::SetProgress(float progress) const {
  _calibrationProgressBar->SetProgress(progress, false);
}

// Controls that can't be used are dimmed to an alpha of 0.3 and stay visible. Only their look
// changes here; nothing is disabled.
void CoreTutorialHudController::ShowUsableControls(bool canWalk, bool canFire) const {
  for (const auto& group : _walking) group->SetAlpha(canWalk ? 1 : 0.3f);
  for (const auto& group : _firing) group->SetAlpha(canFire ? 1 : 0.3f);
}

void CoreTutorialHudController::ShowTutorial(engine::SceneObject& tutorial, bool visible) const {
  // Calling it again with the same value changes nothing, so a tutorial that is already shown
  // doesn't start its animations over.
  if (tutorial.IsActiveSelf() == visible) return;
  if (visible) {
    for (engine::Animator* animator : Object().FindAllBelow<engine::Animator>()) {
      // Rebind resets the animator, and evaluating with a step of zero applies the starting pose
      // at once. Done before the activation below, so no pose left from an earlier showing appears
      // first.
      animator->Rebind();
      animator->Evaluate(0);
    }
  }
  tutorial.SetActive(visible);
}

}  // namespace ui
