#pragma once

namespace meta {
class RelativeTimeObjective;
}

namespace ui {

class CountdownTimerController;

// Counts down to the end of the objective's time. Hidden when it is over.
void ShowTimeLeft(CountdownTimerController& timer, const meta::RelativeTimeObjective& objective);

}  // namespace ui
