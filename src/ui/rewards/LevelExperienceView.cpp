/*
 * Draws the level bar and runs its two animations: the text of the current points appears, and the
 * bright part for new points shrinks to nothing. Setters stop a running animation of their element
 * before they change it, so the last call wins. The view remembers the last earned share and
 * whether a new level was reached, which lets it rewind the bar and bring back the glow when it is
 * shown again.
 */
#include "ui/rewards/LevelExperienceView.h"

#include "engine/scene/SceneObject.h"
#include "engine/tween/TransformTweens.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "ui/controllers/progress/ProgressBarController.h"

namespace ui {

void LevelExperienceView::Describe(engine::TypeBuilder<LevelExperienceView>& t) {
  t.Base<BaseView>();
  t.Field("_levelProgress", &LevelExperienceView::_levelProgress);
  t.Field("_newLevelGlow", &LevelExperienceView::_newLevelGlow);
  t.Field("_currentLevelLocalizedEvent", &LevelExperienceView::_currentLevelLocalizedEvent);
  t.Field("_nextLevelLocalizedEvent", &LevelExperienceView::_nextLevelLocalizedEvent);
  t.Field("_currentExperiencePointsLabel", &LevelExperienceView::_currentExperiencePointsLabel);
  t.Field("_nextExperiencePointsLabel", &LevelExperienceView::_nextExperiencePointsLabel);
  t.Field("_earnedExperiencePointsLabel", &LevelExperienceView::_earnedExperiencePointsLabel);
  t.Field("_earnedExpProgressRect", &LevelExperienceView::_earnedExpProgressRect);
  t.Field("_textAnimationDuration", &LevelExperienceView::_textAnimationDuration);
  t.Field("_progressAnimationDuration", &LevelExperienceView::_progressAnimationDuration);
  t.Method("StartGlowIfNewLevelReached", &LevelExperienceView::StartGlowIfNewLevelReached);
  t.Method("StopGlowIfNewLevelReached", &LevelExperienceView::StopGlowIfNewLevelReached);
}

void LevelExperienceView::OnCreate() {
  // The variables are attached to the texts once; later SetCurrentLevel and SetNextLevel change
  // just their values. Both texts use the same variable name, but each has its own variable. A
  // text that isn't set is skipped.
  if (engine::LocalizedText* text = _currentLevelLocalizedEvent.Get())
    text->GetString().Variables().Set("version", _currentLevelVariable);
  if (engine::LocalizedText* text = _nextLevelLocalizedEvent.Get())
    text->GetString().Variables().Set("version", _nextLevelVariable);
}

void LevelExperienceView::SetVisible(bool value) {
  BaseView::SetVisible(value);
  // Hiding the view turns the glow off but keeps the flag, so the glow returns with the view.
  SetGlow(value && _isNewLevelReached);
}

void LevelExperienceView::SetNewLevelReached(bool isNewLevelReached) {
  _isNewLevelReached = isNewLevelReached;
  // On a hidden view the call is just remembered, and SetVisible applies it later.
  SetGlow(IsVisible() && isNewLevelReached);
}

void LevelExperienceView::SetGlow(bool visible) const {
  if (engine::SceneObject* glow = _newLevelGlow.Get()) glow->SetActive(visible);
}

void LevelExperienceView::SetCurrentExperiencePoints(int64_t currentLevelExperiencePoints, bool animate,
                                                     float animationDelay) {
  engine::Label* label = _currentExperiencePointsLabel.Get();
  if (!label) return;
  // An animation that is still running would go on writing its old text over the new one.
  engine::KillAll(label);
  std::string text = std::to_string(currentLevelExperiencePoints);
  if (!animate) return label->SetText(std::move(text));
  // The label is emptied at once, so the final number isn't visible during the delay.
  label->SetText({});
  engine::TextTo(*label, std::move(text), _textAnimationDuration).SetDelay(animationDelay);
}

void LevelExperienceView::SetNextLevelExperiencePoints(int64_t nextLevelExperiencePoints) const {
  engine::SetText(_nextExperiencePointsLabel, std::to_string(nextLevelExperiencePoints));
}

void LevelExperienceView::SetLevelProgress(float levelProgress) const {
  _levelProgress->SetProgress(levelProgress, false);
}

void LevelExperienceView::SetEarnedExperience(int64_t earnedExperience) const {
  engine::Label* label = _earnedExperiencePointsLabel.Get();
  if (!label) return;
  label->SetText("+" + std::to_string(earnedExperience));
  // Zero earned points hide the whole label, so "+0" is not seen.
  label->Object().SetActive(earnedExperience > 0);
}

void LevelExperienceView::SetEarnedScale(float scale) const {
  engine::RectTransform& bar = *_earnedExpProgressRect;
  // Stops the shrinking first, which would otherwise overwrite the scale set below. Unlike the
  // labels, the bar is used without a null check and has to be assigned.
  engine::KillAll(&bar);
  engine::Vec3 scales = bar.LocalScale();
  // Just the width changes; the height and depth of the bar are kept.
  scales.x = scale;
  bar.SetLocalScale(scales);
}

void LevelExperienceView::SetEarnedExperienceProgress(float earnedExperienceProgress, bool animate,
                                                      float animationDelay) {
  // Kept as the start value for StopAnimation, since the scale of the bar itself changes during
  // the animation.
  _lastEarnedExperienceProgress = earnedExperienceProgress;
  SetEarnedScale(earnedExperienceProgress);
  if (!animate) return;
  engine::RectTransform& bar = *_earnedExpProgressRect;
  const engine::Vec3 scales = bar.LocalScale();
  // A share of 0.25 stays at a quarter of the width during the delay, and then shrinks to 0 within
  // the animation's duration.
  engine::ScaleTo(bar, {0, scales.y, scales.z}, _progressAnimationDuration).SetDelay(animationDelay);
}

void LevelExperienceView::StopAnimation() {
  if (engine::Label* label = _currentExperiencePointsLabel.Get()) {
    engine::KillAll(label);
    // The beginning of the text animation is an empty label. The points stay invisible after this
    // call until SetCurrentExperiencePoints is called again.
    label->SetText({});
  }
  SetEarnedScale(_lastEarnedExperienceProgress);
}

}  // namespace ui
