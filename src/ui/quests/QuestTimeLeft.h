#pragma once

namespace meta {
class RelativeTimeObjective;
}

namespace ui {

class CountdownTimerController;

// Counts down to the end of the objective's time. Hides the timer when the time is over.
void ShowTimeLeft(CountdownTimerController& timer, const meta::RelativeTimeObjective& objective);

}  // namespace ui
