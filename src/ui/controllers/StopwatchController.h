#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/framework/Timers.h"

namespace ui {

// Counts up in real time, also while the game stands still. It runs as long as it is enabled.
class StopwatchController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(StopwatchController)

  // From that many seconds on.
  void StartStopwatch(double timePassed = 0);
  // What it shows stays.
  void Stop() { SetEnabled(false); }
  // Shows another time; one that runs goes on from its own in the next frame.
  void SetTime(double time, bool stop);
  // As its view writes it.
  std::string ConvertTime(double seconds) const;
  // Has it begin so many seconds later.
  void AddTime(double step) { _startedAt += step; }

  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;

 private:
  engine::Ref<AbstractTimerView> _timerView;
  double _startedAt = 0;
};

}  // namespace ui
