#pragma once

#include <cstdint>
#include <memory>

#include "engine/locale/Variables.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class Label;
class LocalizedText;
class RectTransform;
}  // namespace engine

namespace ui {

class ProgressBarController;

// The player's level, the next level, and the experience points between them. New points are a bright part of the bar,
// which shrinks while the points are counted up.
class LevelExperienceView final : public BaseView {
 public:
  ENGINE_TYPE(LevelExperienceView)
  using BaseView::SetVisible;
  void SetVisible(bool value) override;

  void SetCurrentLevel(int32_t level) { _currentLevelVariable->Set(level); }
  void SetNextLevel(int32_t level) { _nextLevelVariable->Set(level); }
  // With `animate`, the points appear after the delay in seconds.
  void SetCurrentExperiencePoints(int64_t currentLevelExperiencePoints, bool animate, float animationDelay = 0);
  void SetNextLevelExperiencePoints(int64_t nextLevelExperiencePoints) const;
  void SetLevelProgress(float levelProgress) const;  // in percent
  void SetEarnedExperience(int64_t earnedExperience) const;
  // Sets the new part of the bar, from 0 to 1. With `animate`, it shrinks to zero after the delay in seconds.
  void SetEarnedExperienceProgress(float earnedExperienceProgress, bool animate, float animationDelay = 0);
  // Stops the animations, and returns to their beginning.
  void StopAnimation();

  // Lets the level glow until an animation of the screen stops this.
  void SetNewLevelReached(bool isNewLevelReached = true);
  void StartGlowIfNewLevelReached() { SetGlow(_isNewLevelReached); }
  void StopGlowIfNewLevelReached() { SetGlow(false); }

  void OnCreate() override;

 private:
  void SetGlow(bool visible) const;
  void SetEarnedScale(float scale) const;

  engine::Ref<ProgressBarController> _levelProgress;
  engine::Ref<engine::SceneObject> _newLevelGlow;
  engine::Ref<engine::LocalizedText> _currentLevelLocalizedEvent;  // contains {version}, like the next text
  engine::Ref<engine::LocalizedText> _nextLevelLocalizedEvent;
  engine::Ref<engine::Label> _currentExperiencePointsLabel;
  engine::Ref<engine::Label> _nextExperiencePointsLabel;
  engine::Ref<engine::Label> _earnedExperiencePointsLabel;
  engine::Ref<engine::RectTransform> _earnedExpProgressRect;  // scaled horizontally
  float _textAnimationDuration = 3;                           // seconds, like the next field
  float _progressAnimationDuration = 3;

  const std::shared_ptr<engine::IntVariable> _currentLevelVariable = std::make_shared<engine::IntVariable>();
  const std::shared_ptr<engine::IntVariable> _nextLevelVariable = std::make_shared<engine::IntVariable>();
  bool _isNewLevelReached = false;
  float _lastEarnedExperienceProgress = 0;
};

}  // namespace ui
