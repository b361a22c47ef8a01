/*
 * Counts down one interaction at a time on a HUD button and tells its starter when the time is up.
 * OnCreate connects the countdown to OnCountdownFinished, so it has to run before the first
 * StartInteraction. The stored callback is then either taken and called once at the end, or
 * dropped by ResetInteraction.
 */
#include "ui/hud/InteractionProgressButtonController.h"

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"

namespace ui {

void InteractionProgressButtonController::Describe(engine::TypeBuilder<InteractionProgressButtonController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &InteractionProgressButtonController::_view);
  t.Field("_progress", &InteractionProgressButtonController::_progress);
  t.Field("_cancelButtonView", &InteractionProgressButtonController::_cancelButtonView);
  t.Field("_wantsToInteract", &InteractionProgressButtonController::_wantsToInteract);
}

void InteractionProgressButtonController::OnCreate() {
  _progress->SetOnCountdownFinishedCallback([this] { OnCountdownFinished(); });
}

void InteractionProgressButtonController::StartInteraction(float timeLeft, bool canBeCanceled,
                                                           std::function<void()> onCountdownFinished) {
  SetWantsToInteractVisible(false);
  _cancelButtonView->SetVisible(canBeCanceled);
  _progress->SetVisible(true);
  _progress->StartCountdown(timeLeft, timeLeft);
  SetVisible(true);
  _onCountdownFinished = std::move(onCountdownFinished);
}

void InteractionProgressButtonController::ResetInteraction() {
  SetWantsToInteractVisible(true);
  _progress->SetProgress(false);
  _cancelButtonView->SetVisible(false);
  SetVisible(false);
  _onCountdownFinished = nullptr;
}

void InteractionProgressButtonController::SetWantsToInteractVisible(bool value) const {
  if (BaseView* view = _wantsToInteract.Get()) view->SetVisible(value);
}

// Unlike ResetInteraction, this leaves the button itself visible.
void InteractionProgressButtonController::OnCountdownFinished() {
  _progress->SetVisible(false);
  SetWantsToInteractVisible(true);
  // The member is emptied before the call, so that a callback which starts the next interaction
  // doesn't lose the callback it has just set.
  if (const auto callback = std::exchange(_onCountdownFinished, nullptr)) callback();
}

}  // namespace ui
