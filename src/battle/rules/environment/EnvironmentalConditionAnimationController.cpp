/*
 * Drives an animator so that a short animation stretches over the whole growth of a condition.
 * SetDegradationDuration starts it, also in the middle of the growth, and enables the updates;
 * OnUpdate moves the time on and disables itself at the end.
 */
#include "battle/rules/environment/EnvironmentalConditionAnimationController.h"

#include "battle/stage/animation/AnimatorLink.h"
#include "engine/anim/Animator.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void EnvironmentalConditionAnimationController::Describe(
    engine::TypeBuilder<EnvironmentalConditionAnimationController>& t) {
  t.Base<Component>().Mark(engine::Steps::kUpdate);
  t.Field("_animator", &EnvironmentalConditionAnimationController::_animator);
  t.Field("_degradationAnimationDuration", &EnvironmentalConditionAnimationController::_degradationAnimationDuration);
}

void EnvironmentalConditionAnimationController::OnFieldsSet() {
  if (!_animator) _animator = Find<engine::Animator>();
}

void EnvironmentalConditionAnimationController::SetDegradationDuration(float degradationDuration,
                                                                       float degradationCurrentTime) {
  engine::Animator* animator = _animator.Get();
  // A duration of zero or less is refused because it is divided by below.
  if (degradationDuration <= 0 || !animator) return;
  _degradationDuration = degradationDuration;
  _degradationTime = degradationCurrentTime;
  // With an animation of 0.5 seconds and a growth of 50, the speed is 0.01. Time is a fraction: 20
  // seconds passed give 0.4.
  animator->SetFloat(Utils::StringToHash("Speed"), _degradationAnimationDuration / degradationDuration);
  animator->SetFloat(Utils::StringToHash("Time"), _degradationTime / degradationDuration);
  SetEnabled(true);
}

void EnvironmentalConditionAnimationController::OnUpdate() {
  if (_degradationDuration <= 0) return SetEnabled(false);
  _degradationTime += engine::FrameClock::Get().UnscaledDelta();
  if (_degradationTime > _degradationDuration) {
    // Clamped before the animator is written below, so the last update still sets exactly 1.
    _degradationTime = _degradationDuration;
    SetEnabled(false);
  }
  if (engine::Animator* animator = _animator.Get())
    animator->SetFloat(Utils::StringToHash("Time"), _degradationTime / _degradationDuration);
}

}  // namespace battle
