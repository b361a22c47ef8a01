#pragma once

#include <functional>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class LocalizedText;
}

namespace ui {

class AbstractProgressBarView;
class AbstractTimerView;

// Counts down the time that is left of an operation, with a progress bar. All times are in seconds, and go on while the
// game is paused.
class CountdownWithProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CountdownWithProgressController)

  enum class UpdateType {
    Continuous = 0,           // runs by itself
    ManualWithAnimation = 1,  // runs towards the time that was set last
    Manual = 2                // shows the time that was set last
  };

  void StartCountdown(float duration, float timeLeft);
  void SetTimePassed(float timePassed);
  // Shows the time; `stop` also ends the countdown.
  void SetTime(double time, bool stop);
  // Ends the countdown. The bar is full with `max`, else empty.
  void SetProgress(bool max);
  // Null restores the usual text.
  void SetInProgressLabel(const engine::LocalizedString* text) const;
  std::string ConvertTime(double seconds) const;
  // Called when a continuous countdown is over.
  void SetOnCountdownFinishedCallback(std::function<void()> callback) { _onCountdownFinished = std::move(callback); }

  void OnUpdate() override;

 private:
  void Show(double timeLeft) const;

  engine::Ref<AbstractProgressBarView> _progressBar;
  engine::Ref<AbstractTimerView> _timerView;
  engine::LocalizedString _inProgressTextFallback;
  engine::Ref<engine::LocalizedText> _inProgressLabel;
  UpdateType _updateType = UpdateType::Continuous;

  std::function<void()> _onCountdownFinished;
  float _duration = 0;
  double _timeWhenTimerEnds = 0;
  float _manualTimePassed = 0;   // the time that was set last
  float _manualCurrentTime = 0;  // the time that is shown
  bool _isCounting = false;
};
void Describe(engine::TypeBuilder<CountdownWithProgressController::UpdateType>& t);

}  // namespace ui
