#pragma once

#include <functional>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"

namespace ui {

// Counts down something that takes its time, with a bar. All times are in seconds.
class CountdownWithProgressController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CountdownWithProgressController)

  enum class UpdateType {
    Continuous = 0,           // by itself
    ManualWithAnimation = 1,  // runs towards the time that it was told last
    Manual = 2                // shows the time that it was told last
  };

  void StartCountdown(float duration, float timeLeft);
  void SetTimePassed(float timePassed);
  // Shows it; `stop` also ends the countdown.
  void SetTime(double time, bool stop);
  // Ends the countdown with a bar that is full, or empty.
  void SetProgress(bool max);
  // Null: the usual one.
  void SetInProgressLabel(const engine::LocalizedString* text) const;
  std::string ConvertTime(double seconds) const;
  // Called when a continuous countdown is over.
  void SetOnCountdownFinishedCallback(std::function<void()> callback) { _onCountdownFinished = std::move(callback); }

 private:
  std::function<void()> _onCountdownFinished;
};

}  // namespace ui
