#pragma once

#include <optional>

#include "engine/tween/Tween.h"
#include "ui/framework/ProgressBars.h"

namespace ui {

// Moves a progress bar, at once or animated.
class ProgressBarController final : public engine::Component {
 public:
  ENGINE_TYPE(ProgressBarController)

  // `animationTime` is in seconds; nothing for the usual time. A running animation ends at its current value.
  void SetProgress(float value, bool animate, std::optional<float> animationTime = {});
  void AddProgress(float value, bool animate, std::optional<float> animationTime = {}) {
    SetProgress(GetProgress() + value, animate, animationTime);
  }
  void SetMaxProgress(float maxProgress) const { _view->SetMaxProgress(maxProgress); }
  float GetProgress() const { return _view->GetProgress(); }
  float GetMaxProgress() const { return _view->GetMaxProgress(); }
  float GetProgressPercent() const { return _view->GetProgressPercent(); }
  void SetVisible(bool visible) const { _view->SetVisible(visible); }

 private:
  engine::Ref<AbstractProgressBarView> _view;
  float _animationTime = 1;
  engine::Ease _animationEase = engine::Ease::Linear;
  engine::Tween _valueAnimation;
};

}  // namespace ui
