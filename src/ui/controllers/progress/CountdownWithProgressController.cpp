/*
 * Shows the time left of an operation in a timer and a bar, both optional. StartCountdown sets the
 * duration and the end time, and the update type decides what moves the display afterwards: the
 * clock in OnUpdate, calls of SetTimePassed, or both, where SetTimePassed sets a target that
 * OnUpdate approaches. Show turns the time left into the bar's progress.
 */
#include "ui/controllers/progress/CountdownWithProgressController.h"

#include <algorithm>

#include "engine/base/TextFormat.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/framework/ProgressBars.h"
#include "ui/framework/Timers.h"

namespace ui {

void Describe(engine::TypeBuilder<CountdownWithProgressController::UpdateType>& t) {
  using U = CountdownWithProgressController::UpdateType;
  t.Value("Continuous", U::Continuous).Value("ManualWithAnimation", U::ManualWithAnimation).Value("Manual", U::Manual);
}

void CountdownWithProgressController::Describe(engine::TypeBuilder<CountdownWithProgressController>& t) {
  using C = CountdownWithProgressController;
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &C::_view);
  t.Field("_progressBar", &C::_progressBar);
  t.Field("_timerView", &C::_timerView);
  t.Field("_inProgressTextFallback", &C::_inProgressTextFallback);
  t.Field("_inProgressLabel", &C::_inProgressLabel);
  t.Field("_updateType", &C::_updateType);
}

// The two times differ when an operation is joined midway: with a duration of 10 and 4 left, the
// timer begins at 4 and the bar at 6 of 10.
void CountdownWithProgressController::StartCountdown(float duration, float timeLeft) {
  _duration = duration;
  _timeWhenTimerEnds = engine::FrameClock::Get().SinceStart() + timeLeft;
  _manualTimePassed = _manualCurrentTime = 0;
  _isCounting = true;
  if (_progressBar) _progressBar->SetMaxProgress(duration);
  Show(std::max(timeLeft, 0.0f));
}

void CountdownWithProgressController::SetTimePassed(float timePassed) {
  _manualTimePassed = timePassed;
  _timeWhenTimerEnds = engine::FrameClock::Get().SinceStart() + _duration - timePassed;
  // With animation, showing the time here would jump to the target that OnUpdate is to approach.
  if (_updateType != UpdateType::ManualWithAnimation) Show(_duration - timePassed);
}

void CountdownWithProgressController::SetTime(double time, bool stop) {
  if (stop) _isCounting = false;
  if (_timerView) _timerView->SetTime(time);
}

void CountdownWithProgressController::SetProgress(bool max) {
  _isCounting = false;
  AbstractProgressBarView* bar = _progressBar.Get();
  if (!bar) return;
  // A maximum of 1 makes full and empty independent of the duration; the next StartCountdown sets
  // the maximum again.
  bar->SetMaxProgress(1);
  bar->SetProgress(max ? 1 : 0);
}

void CountdownWithProgressController::SetInProgressLabel(const engine::LocalizedString* text) const {
  if (_inProgressLabel) _inProgressLabel->SetString(text ? *text : _inProgressTextFallback);
}

std::string CountdownWithProgressController::ConvertTime(double seconds) const {
  return _timerView ? _timerView->ConvertTime(seconds) : engine::Format("{0}", seconds);
}

void CountdownWithProgressController::OnUpdate() {
  if (!_isCounting) return;
  if (_updateType == UpdateType::Continuous) {
    const double timeLeft = std::max(_timeWhenTimerEnds - engine::FrameClock::Get().SinceStart(), 0.0);
    Show(timeLeft);
    if (timeLeft > 0) return;
    // Cleared before the callback, which may start the next countdown.
    _isCounting = false;
    if (const auto callback = _onCountdownFinished) callback();
  } else if (_updateType == UpdateType::ManualWithAnimation && _manualTimePassed > _manualCurrentTime) {
    // Advances by the frame's time, but not beyond the target: from 2.9 towards 3, a frame of 0.2
    // gives 3. A target below the shown time leaves the display as it is.
    _manualCurrentTime = std::min(_manualCurrentTime + engine::FrameClock::Get().Delta(), _manualTimePassed);
    Show(_duration - _manualCurrentTime);
  }
}

void CountdownWithProgressController::Show(double timeLeft) const {
  if (_timerView) _timerView->SetTime(timeLeft);
  if (_progressBar) _progressBar->SetProgress(_duration - static_cast<float>(timeLeft));
}

}  // namespace ui
