#pragma once

#include <cstdint>
#include <memory>

#include "engine/locale/Variables.h"
#include "ui/framework/BaseView.h"

namespace engine {
class Label;
class LocalizedText;
class RectTransform;
}  // namespace engine

namespace ui {

class ProgressBarController;

// How far the player is: his level, the next one, and the points between them. What he has just earned lies bright on
// the bar, and goes while his points count up.
class LevelExperienceView final : public BaseView {
 public:
  ENGINE_TYPE(LevelExperienceView)
  using BaseView::SetVisible;
  void SetVisible(bool value) override;

  void SetCurrentLevel(int32_t level) { _currentLevelVariable->Set(level); }
  void SetNextLevel(int32_t level) { _nextLevelVariable->Set(level); }
  // Animated, they are written after so many seconds; until then there are none.
  void SetCurrentExperiencePoints(int64_t currentLevelExperiencePoints, bool animate, float animationDelay = 0);
  void SetNextLevelExperiencePoints(int64_t nextLevelExperiencePoints) const;
  void SetLevelProgress(float levelProgress) const;  // in percent
  void SetEarnedExperience(int64_t earnedExperience) const;
  // The part of the bar that is new, 0 to 1. Animated, it shrinks to nothing after so many seconds.
  void SetEarnedExperienceProgress(float earnedExperienceProgress, bool animate, float animationDelay = 0);
  // Back to how the animations begin.
  void StopAnimation();

  // Has it glow, as long as no animation of the screen stops that.
  void SetNewLevelReached(bool isNewLevelReached = true);
  void StartGlowIfNewLevelReached() { SetGlow(_isNewLevelReached); }
  void StopGlowIfNewLevelReached() { SetGlow(false); }

  void OnCreate() override;

 private:
  void SetGlow(bool visible) const;
  void SetEarnedScale(float scale) const;

  engine::Ref<ProgressBarController> _levelProgress;
  engine::Ref<engine::SceneObject> _newLevelGlow;
  engine::Ref<engine::LocalizedText> _currentLevelLocalizedEvent;  // both know {version}
  engine::Ref<engine::LocalizedText> _nextLevelLocalizedEvent;
  engine::Ref<engine::Label> _currentExperiencePointsLabel;
  engine::Ref<engine::Label> _nextExperiencePointsLabel;
  engine::Ref<engine::Label> _earnedExperiencePointsLabel;
  engine::Ref<engine::RectTransform> _earnedExpProgressRect;  // is scaled horizontally
  float _textAnimationDuration = 3;                           // seconds, as the next
  float _progressAnimationDuration = 3;

  const std::shared_ptr<engine::IntVariable> _currentLevelVariable = std::make_shared<engine::IntVariable>();
  const std::shared_ptr<engine::IntVariable> _nextLevelVariable = std::make_shared<engine::IntVariable>();
  bool _isNewLevelReached = false;
  float _lastEarnedExperienceProgress = 0;
};

}  // namespace ui
