#pragma once

#include "ui/controllers/AbstractController.h"
#include "ui/framework/Timers.h"

namespace ui {

// Counts down to zero within a sentence. Uses the time of the scene: the timer pauses with the game.
class CountdownLocalizedTimerController final : public GenericController<SecondsTimerLocalizedView> {
 public:
  ENGINE_TYPE(CountdownLocalizedTimerController)

  void StartCountdown(float seconds);

  void OnUpdate() override;

 private:
  double _timeWhenTimerEnds = 0;
  bool _isCounting = false;
};

}  // namespace ui
