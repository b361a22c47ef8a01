/*
 * Sets the progress of a bar directly or through a single tween.
 */
#include "ui/controllers/progress/ProgressBarController.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ProgressBarController::Describe(engine::TypeBuilder<ProgressBarController>& t) {
  t.Base<engine::Component>();
  t.Field("_view", &ProgressBarController::_view);
  t.Field("_animationTime", &ProgressBarController::_animationTime);
  t.Field("_animationEase", &ProgressBarController::_animationEase);
}

void ProgressBarController::SetProgress(float value, bool animate, std::optional<float> animationTime) {
  // Needed for a direct change too, or the old tween would overwrite the value.
  _valueAnimation.Kill();
  AbstractProgressBarView& view = *_view;
  const float seconds = animationTime.value_or(_animationTime);
  if (!animate || seconds <= 0) return view.SetProgress(value);
  // Starts from what the bar shows: a move to 1 that is interrupted at 0.4 by a target of 0.2 goes
  // back from 0.4.
  _valueAnimation = engine::TweenTo<float>(
      &view, [&view] { return view.GetProgress(); }, [&view](float progress) { view.SetProgress(progress); }, value,
      seconds);
  _valueAnimation.SetEase(_animationEase);
}

}  // namespace ui
