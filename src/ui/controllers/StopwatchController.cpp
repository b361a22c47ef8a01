/*
 * Shows the time since a stored start, worked out anew at each update instead of being added up.
 */
#include "ui/controllers/StopwatchController.h"

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void StopwatchController::Describe(engine::TypeBuilder<StopwatchController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_timerView", &StopwatchController::_timerView);
}

void StopwatchController::StartStopwatch(double timePassed) {
  // With the clock at 100 and 30 already passed, the start is 70, so it shows 30.
  _startedAt = engine::FrameClock::Get().SinceStart() - timePassed;
  SetEnabled(true);
  OnUpdate();
}

void StopwatchController::OnUpdate() {
  _timerView.Get()->SetTime(engine::FrameClock::Get().SinceStart() - _startedAt);
}

}  // namespace ui
