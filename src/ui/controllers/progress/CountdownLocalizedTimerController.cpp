/*
 * Turns a duration into an end time on the scene's clock and shows what is left in each frame.
 * Keeping the end, instead of subtracting frame times, stops rounding errors from adding up.
 */
#include "ui/controllers/progress/CountdownLocalizedTimerController.h"

#include <algorithm>

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void CountdownLocalizedTimerController::Describe(engine::TypeBuilder<CountdownLocalizedTimerController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CountdownLocalizedTimerController::_view);
}

void CountdownLocalizedTimerController::StartCountdown(float seconds) {
  _timeWhenTimerEnds = engine::FrameClock::Get().SinceSceneLoad() + seconds;
  _isCounting = true;
  OnUpdate();
}

void CountdownLocalizedTimerController::OnUpdate() {
  if (!_isCounting) return;
  const double left = std::max(_timeWhenTimerEnds - engine::FrameClock::Get().SinceSceneLoad(), 0.0);
  // Cleared before the last SetTime, so zero is still shown once.
  _isCounting = left > 0;
  View().SetTime(left);
}

}  // namespace ui
