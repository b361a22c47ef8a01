#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/framework/Timers.h"

namespace ui {

// Counts up in real time, also while the game is paused. Runs while the component is enabled.
class StopwatchController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(StopwatchController)

  // Starts at that number of seconds.
  void StartStopwatch(double timePassed = 0);
  // Stops the time, which stays visible.
  void Stop() { SetEnabled(false); }
  // Shows another time. Unless `stop` is true, a running stopwatch returns to its own time in the next frame.
  void SetTime(double time, bool stop);
  // Returns the text that the view shows for the time.
  std::string ConvertTime(double seconds) const;
  // Moves the start by that number of seconds: a positive step makes the shown time shorter.
  void AddTime(double step) { _startedAt += step; }

  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  engine::Ref<AbstractTimerView> _timerView;
  double _startedAt = 0;
};

}  // namespace ui
