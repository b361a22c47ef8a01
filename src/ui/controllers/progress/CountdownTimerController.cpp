/*
 * Counts down to an end time on the scene's clock, passing each time to the view and then to the
 * callback.
 */
#include "ui/controllers/progress/CountdownTimerController.h"

#include <algorithm>

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void CountdownTimerController::Describe(engine::TypeBuilder<CountdownTimerController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CountdownTimerController::_view);
}

void CountdownTimerController::StartCountdown(double seconds) {
  _targetTime = engine::FrameClock::Get().SinceSceneLoad() + seconds;
  _isCounting = true;
  SetTime(seconds);
}

void CountdownTimerController::SetTime(double seconds) const {
  _view->SetTime(seconds);
  if (const auto callback = _onTimeChanged) callback(seconds);
}

void CountdownTimerController::OnUpdate() {
  if (!_isCounting) return;
  const double left = std::max(_targetTime - engine::FrameClock::Get().SinceSceneLoad(), 0.0);
  // Set before SetTime, because the callback may start the next countdown when it gets zero, and
  // that one has to stay running.
  _isCounting = left > 0;
  SetTime(left);
}

}  // namespace ui
