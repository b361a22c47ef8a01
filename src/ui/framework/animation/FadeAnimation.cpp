/*
 * Builds each fade as one sequence: the delay, the way out, the callback, the way in. The callback
 * has to stand between the two fades, where the part is invisible. Fades and forced values alike
 * go through SetAlpha, which keeps the nested groups in step.
 */
#include "ui/framework/animation/FadeAnimation.h"

#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace ui {

void FadeAnimation::Describe(engine::TypeBuilder<FadeAnimation>& t) {
  t.Field("_canvasGroup", &FadeAnimation::_canvasGroup);
  t.Field("_delay", &FadeAnimation::_delay);
  t.Field("_fadeTime", &FadeAnimation::_fadeTime);
  t.Field("_hideEase", &FadeAnimation::_hideEase);
  t.Field("_showEase", &FadeAnimation::_showEase);
  t.Field("_minValueAlphaForScripHideAnimation", &FadeAnimation::_minValueAlphaForScripHideAnimation);
}

bool FadeAnimation::CanAnimate() const {
  return _canvasGroup.Get() != nullptr;
}

void FadeAnimation::Play(std::function<void()> change, bool skipHideAnimation) {
  Stop();
  const engine::CanvasGroup* group = _canvasGroup.Get();
  if (!group) {
    if (change) change();
    return;
  }
  engine::Sequence sequence(group);
  sequence.Wait(_delay);
  // Hides the part right now, before the delay, whereas the fade out would begin after it. The
  // last check catches an invisible part even if the limit is negative.
  if (skipHideAnimation || group->Alpha() <= _minValueAlphaForScripHideAnimation || group->Alpha() <= 0)
    SetAlpha(0);
  else
    sequence.Append(Fade(0, _hideEase));
  if (change) sequence.Call(std::move(change));
  _tween = sequence.Append(Fade(1, _showEase)).Play();
}

void FadeAnimation::Play() {
  if (CanAnimate()) Play({}, true);
}

void FadeAnimation::AddNestedCanvasGroups(std::span<engine::CanvasGroup* const> groups) {
  for (engine::CanvasGroup* group : groups)
    if (group) _nestedCanvasGroups.emplace_back(group);
}

void FadeAnimation::Force(float alpha) {
  Stop();
  if (CanAnimate()) SetAlpha(alpha);
}

// Needs the main group, so callers check for it first.
void FadeAnimation::SetAlpha(float alpha) const {
  _canvasGroup->SetAlpha(alpha);
  for (const engine::Ref<engine::CanvasGroup>& nested : _nestedCanvasGroups)
    if (engine::CanvasGroup* group = nested.Get()) group->SetAlpha(alpha);
}

engine::Tween FadeAnimation::Fade(float alpha, engine::Ease ease) const {
  const engine::CanvasGroup* group = _canvasGroup.Get();
  // Starts from the opacity of the main group; nested groups that differ jump to its value at the
  // first step.
  auto fade = engine::TweenTo<float>(
      group, [group] { return group->Alpha(); }, [this](float a) { SetAlpha(a); }, alpha, _fadeTime);
  return fade.SetEase(ease);
}

}  // namespace ui
