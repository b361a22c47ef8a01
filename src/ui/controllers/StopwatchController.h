#pragma once

#include "ui/framework/Timers.h"

namespace ui {

// Counts up in real time, also while the game stands still. It runs as long as it is enabled.
class StopwatchController final : public engine::Component {
 public:
  ENGINE_TYPE(StopwatchController)

  // From that many seconds on.
  void StartStopwatch(double timePassed = 0);
  // What it shows stays.
  void Stop() { SetEnabled(false); }

  void OnUpdate() override;

 private:
  engine::Ref<AbstractTimerView> _timerView;
  double _startedAt = 0;
};

}  // namespace ui
