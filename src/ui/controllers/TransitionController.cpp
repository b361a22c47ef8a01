/*
 * Fades a canvas group in and out in real time. Both directions share the tween in _fade and kill
 * the running one first, so that two fades never pull at the alpha together.
 */
#include "ui/controllers/TransitionController.h"

#include <utility>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

void TransitionController::Describe(engine::TypeBuilder<TransitionController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &TransitionController::_view);
  t.Field("_canvasGroup", &TransitionController::_canvasGroup);
  t.Field("_fadeInDuration", &TransitionController::_fadeInDuration);
  t.Field("_fadeOutDuration", &TransitionController::_fadeOutDuration);
}

void TransitionController::FadeIn(std::function<void()> onFinished) {
  _fade.Kill();
  SetVisible(true);
  _fade = FadeTo(*_canvasGroup, 1, _fadeInDuration).SetRealTime().OnDone(std::move(onFinished));
}

void TransitionController::FadeOut(std::function<void()> onFinished) {
  _fade.Kill();
  // Hiding waits for the end of the tween, as it would cut the fade short here.
  _fade = FadeTo(*_canvasGroup, 0, _fadeOutDuration).SetRealTime().OnDone([this, f = std::move(onFinished)] {
    SetVisible(false);
    if (f) f();
  });
}

void TransitionController::Stop() {
  _fade.Kill();
  // Killing leaves the alpha where it was, so it is reset.
  _canvasGroup->SetAlpha(0);
  SetVisible(false);
}

}  // namespace ui
