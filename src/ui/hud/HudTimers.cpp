/*
 * Shows the time left in a session and the countdown of an exit. SessionTimerController asks the
 * game mode manager for the time in its updates, starts the countdown as soon as a duration is
 * known, and then periodically refreshes SessionTimerView, replays its glow and announces the
 * notifications that have come due. ExitTimerController hands its calls to a countdown controller
 * and to an optional second timer.
 */
#include "ui/hud/HudTimers.h"

#include <algorithm>

#include "battle/rules/modes/GameModeManager.h"
#include "engine/locale/Variables.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/PopupNotificationConfiguration.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/framework/Timers.h"
#include "ui/framework/style/HighlightingView.h"
#include "ui/framework/style/Switchers.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

// --- SessionTimerView

void SessionTimerView::Describe(engine::TypeBuilder<SessionTimerView>& t) {
  t.Base<BaseView>();
  t.Field("_timerView", &SessionTimerView::_timerView);
  t.Field("_progressBar", &SessionTimerView::_progressBar);
  t.Field("_blinkAnimationStart", &SessionTimerView::_blinkAnimationStart);
  t.Field("_blinkAnimationSwitcher", &SessionTimerView::_blinkAnimationSwitcher);
  t.Field("_highlightingView", &SessionTimerView::_highlightingView);
  t.Field("_glowView", &SessionTimerView::_glowView);
  t.Field("_timeIsUpView", &SessionTimerView::_timeIsUpView);
  t.Field("_glowOnFirstShowEnabled", &SessionTimerView::_glowOnFirstShowEnabled);
}

void SessionTimerView::SetMaxProgress(float duration) const {
  _progressBar->SetMaxProgress(duration);
}

// Needs SetMaxProgress beforehand, since the blinking depends on the share of the whole duration.
void SessionTimerView::UpdateView(double time) const {
  _timerView->SetTime(time);
  _progressBar->SetProgress(static_cast<float>(time), false);
  // Read after SetProgress, so that it reflects the new time. With a maximum of 600 and
  // _blinkAnimationStart at 10, 30 seconds left are 5 percent, and the blinking state is set.
  const bool isNormal = _progressBar->GetProgressPercent() * 100 > _blinkAnimationStart;
  _blinkAnimationSwitcher->SetState(isNormal);
  _highlightingView->SetHighlighting(isNormal ? HighlightingView::Highlighting::Normal
                                              : HighlightingView::Highlighting::NotAvailable);
  if (BaseView* view = _timeIsUpView.Get()) view->SetVisible(time == 0);
}

void SessionTimerView::SetVisible(bool value) {
  BaseView::SetVisible(value);
  if (!_glowOnFirstShowEnabled) return;
  // The glow needs a hiding before it: a view that is shown without having been hidden doesn't
  // start it here.
  if (!value) _wasHiddenForGlow = true;
  if (value && _wasHiddenForGlow) SetGlowVisible(true);
}

void SessionTimerView::SetGlowVisible(bool value) const {
  // A glow that is still visible is hidden first, because showing it again would otherwise change
  // nothing and not replay it.
  if (value && _glowView->IsVisible()) _glowView->SetVisible(false);
  _glowView->SetVisible(value);
}

// A glow that has faded would play again when the HUD returns after a screen.
void SessionTimerView::OnDisable() {
  if (BaseView* glow = _glowView.Get()) glow->SetVisible(false);
}

// --- SessionTimerController

void SessionTimerController::TimeNotification::Describe(engine::TypeBuilder<TimeNotification>& t) {
  t.Field("Time", &TimeNotification::Time);
  t.Field("Color", &TimeNotification::Color);
  t.Field("_message", &TimeNotification::_message);
  t.Field("_timeFormat", &TimeNotification::_timeFormat);
}

void SessionTimerController::Describe(engine::TypeBuilder<SessionTimerController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &SessionTimerController::_view);
  t.Field("_notifications", &SessionTimerController::_notifications);
  t.Field("_animationSecondsInterval", &SessionTimerController::_animationSecondsInterval);
}

void SessionTimerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_gameModeManager, _popupNotificationController);
}

bool SessionTimerController::StartCountdown() {
  _isRunning = true;
  // The first refresh of the view comes after a full period.
  _updateTimer = _updatePeriod;
  const int32_t duration = _gameModeManager->GetSessionDurationSeconds();
  // The duration isn't known yet. _isRunning stays true, so OnUpdate tries again at the next
  // update.
  if (duration == 0) return false;
  View().SetMaxProgress(static_cast<float>(duration));
  _notificationQueue.clear();
  // The queue points into _notifications, which therefore must not change while the countdown
  // runs.
  for (const TimeNotification& notification : _notifications) _notificationQueue.push_back(&notification);
  // The time runs down, so the largest comes first: 60, 300 and 10 become 300, 60 and 10. Announce
  // relies on this order and looks just at the front.
  std::ranges::stable_sort(_notificationQueue, std::greater(), &TimeNotification::Time);
  _isCountDownStarted = true;
  PlayGlowAnimation();
  return true;
}

void SessionTimerController::StopCountdown() {
  // With both flags cleared, OnUpdate does nothing until StartCountdown is called again, which
  // also refills the queue.
  _isRunning = _isCountDownStarted = false;
}

void SessionTimerController::PlayGlowAnimation() {
  View().SetGlowVisible(true);
  // Counted from the latest glow, so one that comes with an announcement postpones the periodic
  // one.
  _nextGlowAnimationTime = engine::FrameClock::Get().SinceSceneLoad() + _animationSecondsInterval;
}

void SessionTimerController::OnUpdate() {
  if (!_isRunning) return;
  const int32_t time = _gameModeManager->GetSecondsToSessionEnds();
  if (time == -1) {
    _isRunning = false;  // the session has no time limit
    return;
  }
  if (!_isCountDownStarted && !StartCountdown()) return;
  if (_updateTimer > 0) {
    _updateTimer -= engine::FrameClock::Get().Delta();
    return;
  }
  // Adding the period instead of assigning it carries the overshoot along: with a period of 1, a
  // timer at -0.02 continues at 0.98, and the refreshes don't drift.
  _updateTimer += _updatePeriod;
  if (engine::FrameClock::Get().SinceSceneLoad() > _nextGlowAnimationTime) PlayGlowAnimation();
  View().UpdateView(time);
  Announce(time);
  // Comes last, so that 0 is still shown and a notification for it still announced before the
  // updates stop.
  if (time == 0) _isRunning = false;
}

// Announces how much time is left, when a notification is due. Of several that are due at once, shows only the last.
void SessionTimerController::Announce(double time) {
  const TimeNotification* reached = nullptr;
  // With 300, 60 and 10 in the queue and 55 seconds left, 300 and 60 are removed and 60 is
  // announced. What is removed isn't announced again in this countdown.
  for (; !_notificationQueue.empty() && _notificationQueue.front()->Time >= time; _notificationQueue.pop_front())
    reached = _notificationQueue.front();
  if (!reached) return;
  PlayGlowAnimation();
  // The stored notification is const, so the variable is set on a copy of its message.
  engine::LocalizedString message = reached->_message;
  // The text names the time of the notification, not the time left: at 55 seconds it still says
  // 60.
  message.Variables().Set("time", std::make_shared<engine::StringVariable>(engine::FormatDuration(
                                      engine::Duration::FromSeconds(reached->Time), reached->_timeFormat)));
  _popupNotificationController->ShowMessage(message, false);
}

// --- ExitTimerController

void ExitTimerController::Describe(engine::TypeBuilder<ExitTimerController>& t) {
  t.Base<engine::Component>();
  t.Field("_view", &ExitTimerController::_view);
  t.Field("_timerController", &ExitTimerController::_timerController);
  t.Field("_onScreens", &ExitTimerController::_onScreens);
}

void ExitTimerController::SetVisible(bool value) {
  _view->SetVisible(value);
  // The second timer is optional and passes the call on to its own. The chain must not lead back
  // to this object, or the calls wouldn't end.
  if (ExitTimerController* timer = _onScreens.Get()) timer->SetVisible(value);
}

void ExitTimerController::StarCountdown(float duration, float timeLeft) {
  _timerController->StartCountdown(duration, timeLeft);
  // Gets the same values, so that both timers run alike.
  if (ExitTimerController* timer = _onScreens.Get()) timer->StarCountdown(duration, timeLeft);
}

}  // namespace ui
