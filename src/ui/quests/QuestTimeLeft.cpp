/*
 * Reads the objective's remaining time once, against the current UTC time, and gives it to the
 * timer in seconds.
 */
#include "ui/quests/QuestTimeLeft.h"

#include "core/time/DateTimeUtils.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/progress/CountdownTimerController.h"

namespace ui {

void ShowTimeLeft(CountdownTimerController& timer, const meta::RelativeTimeObjective& objective) {
  timer.SetVisible(!objective.IsCompleted());
  // Ends here so that no countdown starts on the hidden timer.
  if (objective.IsCompleted()) return;
  timer.StartCountdown(engine::Duration::FromTicks(objective.GetTimeLeft(core::DateTimeUtils::UtcNow())).Seconds());
}

}  // namespace ui
