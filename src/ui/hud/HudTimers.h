#pragma once

#include <deque>
#include <string>
#include <vector>

#include "battle/rules/modes/GameModeManager.h"
#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace meta {
enum class PopupNotificationColor : int32_t;
}

namespace ui {

class AbstractSwitcher;
class AbstractTimerView;
class CountdownWithProgressController;
class HighlightingView;
class PopupNotificationController;
class ProgressBarController;

// The time that is left of a raid. In the last part of it the clock blinks.
class SessionTimerView final : public BaseView {
 public:
  ENGINE_TYPE(SessionTimerView)

  void SetMaxProgress(float duration) const;  // seconds
  void UpdateView(double time) const;         // seconds that are left
  void SetVisible(bool value) override;
  void SetGlowVisible(bool value) const;  // restarts a glow that is already shown
  void OnDisable() override;

 private:
  engine::Ref<AbstractTimerView> _timerView;
  engine::Ref<ProgressBarController> _progressBar;
  float _blinkAnimationStart = 25;  // percent of the raid's duration
  engine::Ref<AbstractSwitcher> _blinkAnimationSwitcher;
  engine::Ref<HighlightingView> _highlightingView;
  engine::Ref<BaseView> _glowView;
  engine::Ref<BaseView> _timeIsUpView;
  bool _glowOnFirstShowEnabled = false;  // the clock glows when it comes back
  bool _wasHiddenForGlow = false;
};

// Counts the raid's time down, and announces when little is left.
class SessionTimerController final : public GenericController<SessionTimerView> {
 public:
  ENGINE_TYPE(SessionTimerController)

  struct TimeNotification {
    ENGINE_RECORD(TimeNotification)
    float Time = 0;  // seconds that are left
    meta::PopupNotificationColor Color{};
    engine::LocalizedString _message{"Notifications", {"NOTIFICATIONS_INTERCOM_REMAINING_TIME"}};
    std::string _timeFormat = R"(mm\:ss)";
  };

  void InjectFrom(engine::Scope& scope) override;

  // Returns false while the server hasn't sent the raid's duration: the countdown then starts by itself.
  bool StartCountdown();
  void StopCountdown();
  void PlayGlowAnimation();
  void SetVisibleProgressBar(bool value) const { View().SetVisible(value); }

  void OnUpdate() override;

 private:
  void Announce(double time);

  std::vector<TimeNotification> _notifications;
  float _animationSecondsInterval = 120;
  std::deque<const TimeNotification*> _notificationQueue;  // the announcements that are left, the earliest first
  const battle::GameModeManager* _gameModeManager = nullptr;
  PopupNotificationController* _popupNotificationController = nullptr;
  bool _isRunning = false;
  bool _isCountDownStarted = false;
  float _updatePeriod = 0.5f;  // seconds
  float _updateTimer = 0;
  double _nextGlowAnimationTime = 0;  // in seconds since the scene was loaded
};

// How long the player still has to stay in an exit.
class ExitTimerController final : public engine::Component, public battle::IExitTimer {
 public:
  ENGINE_TYPE(ExitTimerController)

  bool IsVisible() const override { return _view->IsVisible(); }
  void SetVisible(bool value) override;
  void StarCountdown(float duration, float timeLeft) override;

 private:
  engine::Ref<BaseView> _view;
  engine::Ref<CountdownWithProgressController> _timerController;
  engine::Ref<ExitTimerController> _onScreens;  // shows the same on another screen, which hides this one; may be null
};

}  // namespace ui
