/*
 * Keeps the moment of the start and shows its distance from the clock in each frame, with the
 * component's enabled state as the running flag.
 */
#include "ui/controllers/progress/StopwatchController.h"

#include <algorithm>

#include "engine/base/TextFormat.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void StopwatchController::Describe(engine::TypeBuilder<StopwatchController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &StopwatchController::_view);
  t.Field("_timerView", &StopwatchController::_timerView);
}

void StopwatchController::StartStopwatch(double timePassed) {
  // With the clock at 100 and 30 seconds passed, the start is 70.
  _startedAt = engine::FrameClock::Get().SinceStart() - timePassed;
  SetEnabled(true);
  OnUpdate();
}

void StopwatchController::SetTime(double time, bool stop) {
  if (stop) Stop();
  if (_timerView) _timerView->SetTime(time);
}

std::string StopwatchController::ConvertTime(double seconds) const {
  return _timerView ? _timerView->ConvertTime(seconds) : engine::Format("{0}", seconds);
}

void StopwatchController::OnUpdate() {
  // AddTime can move the start into the future; zero is shown until the clock reaches it.
  SetTime(std::max(engine::FrameClock::Get().SinceStart() - _startedAt, 0.0), false);
}

}  // namespace ui
