/*
 * Shows the loading screen at once and hides it either at once or through a fade. An animated exit
 * covers the screen, removes the picture and the tips behind that cover, uncovers the screen again
 * and finally hides the controller. _isLeaving marks this whole exit, during which the controller
 * still counts as visible.
 */
#include "ui/controllers/LoadingTransitionController.h"

#include "engine/scene/Routine.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "ui/controllers/LoadingHintController.h"

namespace ui {

void LoadingTransitionController::Describe(engine::TypeBuilder<LoadingTransitionController>& t) {
  using Self = LoadingTransitionController;
  t.Base<AbstractController>().Implements<battle::ILoadingTransitionController>();
  t.Field("_view", &Self::_view);
  t.Field("_loadingTransitionView", &Self::_loadingTransitionView);
  t.Field("_fadeTransition", &Self::_fadeTransition);
  t.Field("_hintController", &Self::_hintController);
  t.Field("_raycastBlock", &Self::_raycastBlock);
  t.Field("_unlockInputDelay", &Self::_unlockInputDelay);
}

void LoadingTransitionController::SetVisible(bool visible, bool animated, bool shouldUnlockInput) {
  // A further animated request during the exit changes nothing, including its choice about
  // unlocking input.
  if (animated && !visible && IsVisible()) {
    if (!_isLeaving) Leave(shouldUnlockInput);
    return;
  }
  // The next loading may begin while this screen is still fading out.
  if (visible == IsVisible() && !_isLeaving) return;
  // Showing again cancels the exit and its pending unlock, and blocks input again. The exit's last
  // step also comes through here, which restores the block for the next loading.
  _isLeaving = false;
  _unlocking.Stop();
  _raycastBlock->SetCanBeHit(true);
  _fadeTransition->Stop();
  ShowContent(visible);
  SetVisible(visible);
}

void LoadingTransitionController::ShowContent(bool visible) const {
  _loadingTransitionView->SetVisible(visible);
  _hintController->SetVisible(visible);
}

void LoadingTransitionController::Leave(bool shouldUnlockInput) {
  _isLeaving = true;
  _fadeTransition->FadeIn([this, shouldUnlockInput] {
    if (shouldUnlockInput) _unlocking = StartRoutine(UnlockInput());
    ShowContent(false);
    _fadeTransition->FadeOut([this] { SetVisible(false, false, false); });
  });
}

engine::Task<> LoadingTransitionController::UnlockInput() {
  co_await engine::Seconds(_unlockInputDelay);
  _raycastBlock->SetCanBeHit(false);
}

}  // namespace ui
