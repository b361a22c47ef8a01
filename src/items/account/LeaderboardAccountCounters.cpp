/*
 * Keeps counters that are valid for one week, and empties them once that week is over. Each write
 * stamps the current time, and the reset compares the clock with the first Monday after that
 * stamp. Call ResetCountersIfNeeded before reading or adding: a write moves the stamp into the new
 * week, and old values would then survive.
 */
#include "items/account/LeaderboardAccountCounters.h"

#include "core/time/CronScheduler.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("LeaderboardAccountCountersUtils");

static constexpr std::string_view kEveryMonday = "0 0 * * 1";

void LeaderboardAccountCounters::Describe(engine::TypeBuilder<LeaderboardAccountCounters>& t) {
  t.TypeId("LeaderboardAccountCounters").Implements<IAccountCounters>();
  t.Field("All", &LeaderboardAccountCounters::All);
  t.Field("LastSetAtUtc", &LeaderboardAccountCounters::LastSetAtUtc);
}

int64_t LeaderboardAccountCounters::GetValue(CounterType counterType) const {
  const int64_t* value = All.Find(counterType);
  return value ? *value : 0;
}

void LeaderboardAccountCounters::SetValue(CounterType counterType, int64_t value) {
  All.Set(counterType, value);
  LastSetAtUtc = core::DateTimeUtils::UtcNow();
}

void LeaderboardAccountCountersUtils::ResetCountersIfNeeded(LeaderboardAccountCounters& counters) {
  if (!counters.LastSetAtUtc) return;
  // Counters last set on a Wednesday expire at 0:00 on the following Monday.
  const auto nextWeek = core::CronUtils::GetNextOccurrence(kEveryMonday, *counters.LastSetAtUtc);
  if (!nextWeek) {
    kLog.Error("Can't compute next occurrence (cron={cron};dateTime={dateTime})", kEveryMonday, *counters.LastSetAtUtc);
    return;
  }
  // The stamp stays as it was, so further calls clear an already empty map until the next
  // SetValue.
  if (core::DateTimeUtils::UtcNow() >= *nextWeek) counters.All.Clear();
}

}  // namespace items
