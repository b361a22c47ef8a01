#pragma once

#include <functional>

#include "ui/framework/Timers.h"

namespace ui {

// Counts down to zero. Uses the time of the scene: the timer pauses with the game.
class CountdownTimerController final : public engine::Component {
 public:
  ENGINE_TYPE(CountdownTimerController)
  using OnTimeChanged = std::function<void(double seconds)>;

  void StartCountdown(double seconds);
  void SetTime(double seconds) const;
  // The callback is called with each time that the timer shows.
  void SetOnTimeChangedCallback(OnTimeChanged callback) { _onTimeChanged = std::move(callback); }
  bool IsVisible() const { return _view->IsVisible(); }
  void SetVisible(bool visible) const { _view->SetVisible(visible); }

  void OnUpdate() override;

 private:
  engine::Ref<AbstractTimerView> _view;
  double _targetTime = 0;
  bool _isCounting = false;
  OnTimeChanged _onTimeChanged;
};

}  // namespace ui
