/*
 * Shows and hides small marks for the state of a character. The base class turns a request for
 * visibility into the activity of a scene object, optionally inverted and with a new place among
 * its siblings. The two derived views decide when to make that request: one compares body part
 * statuses with its own, the other shows weight against a limit and remembers the last values to
 * animate the difference. References to scene elements may be unset in many places, in which case
 * that element is skipped.
 */
#include "ui/repair/StatusEffectViews.h"

#include <algorithm>
#include <string>

#include "engine/base/Error.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "items/damage/IHealthDataProvider.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/Timers.h"
#include "ui/framework/animation/UiTextTweens.h"

namespace ui {

using items::BodyPartStatus;

// --- AbstractStatusEffectElementView

void AbstractStatusEffectElementView::Describe(engine::TypeBuilder<AbstractStatusEffectElementView>& t) {
  t.Base<BaseView>();
  t.Field("_inverseVisible", &AbstractStatusEffectElementView::_inverseVisible);
  t.Field("_view", &AbstractStatusEffectElementView::_view);
  t.Field("_setSibling", &AbstractStatusEffectElementView::_setSibling);
  t.Field("_asLastSibling", &AbstractStatusEffectElementView::_asLastSibling);
}

void AbstractStatusEffectElementView::SetVisible(bool value) {
  engine::SceneObject* view = _view.Get();
  // With `_inverseVisible` set, SetVisible(false) activates the object and SetVisible(true) hides
  // it.
  const bool isShown = value != _inverseVisible;
  // An unchanged state ends here, so a mark moves among its siblings only when it goes from hidden
  // to shown, and not on each refresh.
  if (!view || view->IsActiveSelf() == isShown) return;
  if (isShown && _setSibling) _asLastSibling ? view->SetLastSibling() : view->SetFirstSibling();
  view->SetActive(isShown);
}

// --- BodyPartStatusEffectElementView

void BodyPartStatusEffectElementView::Describe(engine::TypeBuilder<BodyPartStatusEffectElementView>& t) {
  t.Base<AbstractStatusEffectElementView>();
  t.Field("_dimOverlay", &BodyPartStatusEffectElementView::_dimOverlay);
  t.Field("_ignoredBodyPartIds", &BodyPartStatusEffectElementView::_ignoredBodyPartIds);
  t.Field("_status", &BodyPartStatusEffectElementView::_status);
  t.Field("_anyBodyPart", &BodyPartStatusEffectElementView::_anyBodyPart);
  t.Field("_bodyPartId", &BodyPartStatusEffectElementView::_bodyPartId);
  t.Field("_timer", &BodyPartStatusEffectElementView::_timer);
  t.Field("_fadeAnimation", &BodyPartStatusEffectElementView::_fadeAnimation);
  t.Field("_fadeCanvas", &BodyPartStatusEffectElementView::_fadeCanvas);
}

// The ignored ids win over the other conditions: with the default list, body part 6 gives false
// even if the mark stands for any body part.
bool BodyPartStatusEffectElementView::ContainsStatus(int32_t bodyPartId, BodyPartStatus status) const {
  return (_anyBodyPart || bodyPartId == _bodyPartId) && HasStatus(status, _status) &&
         std::ranges::find(_ignoredBodyPartIds, bodyPartId) == _ignoredBodyPartIds.end();
}

// Shows the mark if one of the body parts has its status. Body parts that can't be repaired count as destroyed.
void BodyPartStatusEffectElementView::UpdateView(const items::IHealthDataProvider& healthDataProvider,
                                                 std::span<const int32_t> bodyPartIds) {
  // An empty list of body parts counts as no match and requests a hidden mark, which an inverted
  // mark answers by appearing.
  SetVisible(std::ranges::any_of(bodyPartIds, [&](int32_t bodyPartId) {
    const auto state = healthDataProvider.CanRepairBodyPart(bodyPartId);
    return ContainsStatus(bodyPartId, state ? state->Status : BodyPartStatus::Destroyed);
  }));
}

void BodyPartStatusEffectElementView::SetBodyPartId(int32_t id) {
  _anyBodyPart = false;
  _bodyPartId = id;
}

// The id is not looked at while `_anyBodyPart` is set; 0 merely replaces the former one.
void BodyPartStatusEffectElementView::SetAnyBodyPartId() {
  _anyBodyPart = true;
  _bodyPartId = 0;
}

void BodyPartStatusEffectElementView::SetDim(bool value) const {
  if (engine::SceneObject* overlay = _dimOverlay.Get()) overlay->SetActive(value);
}

void BodyPartStatusEffectElementView::PlayFadeAnimation() const {
  if (engine::SequencePlayer* animation = _fadeAnimation.Get()) animation->Play();
}

void BodyPartStatusEffectElementView::StopFadeAnimation() const {
  // The animation may stop halfway through a fade, so full opacity is restored explicitly.
  if (engine::CanvasGroup* group = _fadeCanvas.Get()) group->SetAlpha(1);
  if (engine::SequencePlayer* animation = _fadeAnimation.Get()) animation->Pause();
}

void BodyPartStatusEffectElementView::UpdateTimer(float seconds) const {
  if (SecondsTimerLocalizedView* timer = _timer.Get()) timer->SetTime(seconds);
}

// --- OverloadStatusEffectElementView

void OverloadStatusEffectElementView::Colors::Describe(engine::TypeBuilder<Colors>& t) {
  t.Field("Normal", &Colors::Normal);
  t.Field("Level1", &Colors::Level1);
  t.Field("Level2", &Colors::Level2);
  t.Field("Level3", &Colors::Level3);
}

void OverloadStatusEffectElementView::Describe(engine::TypeBuilder<OverloadStatusEffectElementView>& t) {
  t.Base<AbstractStatusEffectElementView>();
  t.Field("_colorGraphics", &OverloadStatusEffectElementView::_colorGraphics);
  t.Field("_colors", &OverloadStatusEffectElementView::_colors);
  t.Field("_notificationAnimations", &OverloadStatusEffectElementView::_notificationAnimations);
  t.Field("_format", &OverloadStatusEffectElementView::_format);
  t.Field("_overallWeight", &OverloadStatusEffectElementView::_overallWeight);
  t.Field("_progressBar", &OverloadStatusEffectElementView::_progressBar);
}

void OverloadStatusEffectElementView::OnShutdown() {
  // -1 stands for "nothing shown yet". The next UpdateView then neither counts up from an old
  // weight nor plays the notification.
  _lastWeight = _lastLevel = -1;
  SetVisible(false);
}

// Accepts -1 to 3; a level such as 4 throws. UpdateView calls this before it changes anything, so
// a bad level leaves the view as it was.
const engine::Color& OverloadStatusEffectElementView::GetColor(int32_t level) const {
  switch (level) {
    case -1:
    case 0:
      return _colors.Normal;
    case 1:
      return _colors.Level1;
    case 2:
      return _colors.Level2;
    case 3:
      return _colors.Level3;
    default:
      throw engine::Argument("level");
  }
}

void OverloadStatusEffectElementView::UpdateView(int32_t weight, int32_t limit, int32_t level) {
  if (weight == _lastWeight && level == _lastLevel) return;
  const engine::Color& color = GetColor(level);
  if (engine::Label* label = _overallWeight.Get()) {
    // After 30, a weight of 45 counts from 30 to 45. After -1 or 0, it starts at 45 at once.
    const int32_t from = _lastWeight > 0 ? _lastWeight : weight;  // the first weight is shown without counting
    // Stops a count that is still running, or two tweens would write to the same label.
    _counting.Kill();
    _counting = UiTextTweens::DoPartialCounter(*label, from, weight, _format, std::to_string(limit), true);
    label->SetColor(color);
  }
  // Going from level 1 to 2 plays the animations; going from 2 to 1 doesn't, nor does the first
  // update, whatever its level.
  if (level > _lastLevel && _lastLevel != -1)
    for (const auto& animation : _notificationAnimations) {
      // Activating an object that is already active has no effect, so it is switched off first to
      // start again.
      animation->SetActive(false);
      animation->SetActive(true);
    }
  _lastWeight = weight;
  _lastLevel = level;
  SetVisible(true);
  for (const auto& graphic : _colorGraphics) graphic->SetColor(color);
  // The bar takes percent: 30 of 40 gives 75, and 50 of 40 gives 125, as nothing is capped here. A
  // limit of 0 or less gives 0 instead of a division by zero.
  if (AbstractProgressBarView* bar = _progressBar.Get())
    bar->SetProgress(limit > 0 ? static_cast<float>(weight) * 100 / static_cast<float>(limit) : 0);
}

}  // namespace ui
