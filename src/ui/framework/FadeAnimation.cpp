/*
 * Runs hide, change and show as one sequence on a canvas group's alpha, held in a single tween so
 * that a later Play or ForceShow can end it.
 */
#include "ui/framework/FadeAnimation.h"

#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

void FadeAnimation::Describe(engine::TypeBuilder<FadeAnimation>& t) {
  t.Field("_canvasGroup", &FadeAnimation::_canvasGroup);
  t.Field("_delay", &FadeAnimation::_delay);
  t.Field("_fadeTime", &FadeAnimation::_fadeTime);
  t.Field("_hideEase", &FadeAnimation::_hideEase);
  t.Field("_showEase", &FadeAnimation::_showEase);
}

void FadeAnimation::Play(std::function<void()> change) {
  _tween.Kill();
  engine::CanvasGroup* group = _canvasGroup.Get();
  if (!group) return change();
  engine::Sequence sequence(group);
  // With the defaults, no delay and 0.3 s for each fade, the change is called at 0.3 s, at alpha
  // 0, and the part is back at 0.6 s.
  sequence.Wait(_delay).Append(FadeTo(*group, 0, _fadeTime).SetEase(_hideEase));
  sequence.Call(std::move(change)).Append(FadeTo(*group, 1, _fadeTime).SetEase(_showEase));
  _tween = sequence.Play();
}

void FadeAnimation::ForceShow() {
  _tween.Kill();
  if (engine::CanvasGroup* group = _canvasGroup.Get()) group->SetAlpha(1);
}

}  // namespace ui
