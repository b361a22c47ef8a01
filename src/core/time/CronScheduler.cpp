/*
 * Answers when a scheduled period runs and when the next one starts, from a cron expression, the
 * last start and a duration. A bad expression leaves the scheduler without periods, while
 * CronUtils throws.
 */
#include "core/time/CronScheduler.h"

#include <string>

#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace core {

CronScheduler::CronScheduler(std::string_view cronExpression, engine::UtcTime lastStartTime, engine::Duration duration)
    : _cronExpression(engine::CronExpression::Parse(cronExpression)),
      _lastStartTime(lastStartTime),
      _duration(duration) {
  static const engine::Logger kLog = engine::Logger::Get("CronScheduler");
  if (!_cronExpression) kLog.Error("Can't parse cron expression (Expression={Expression})", cronExpression);
}

bool CronScheduler::InTime(engine::UtcTime now) const {
  // The start belongs to the period, the end doesn't.
  return _cronExpression && _lastStartTime <= now && now < GetEndTime();
}

std::optional<engine::UtcTime> CronScheduler::GetFirstStartTime() const {
  // Searches from before the last start: for a start at 100 and a duration of 30, from 69.
  // GetNextStartTime searches from 101.
  return NextAfter(_lastStartTime - _duration - 1);
}

std::optional<engine::UtcTime> CronScheduler::GetNextStartTime() const {
  return NextAfter(_lastStartTime + 1);
}

std::optional<engine::UtcTime> CronScheduler::NextAfter(engine::UtcTime time) const {
  return _cronExpression ? _cronExpression->NextAfter(time) : std::nullopt;
}

std::optional<engine::UtcTime> CronUtils::GetNextOccurrence(std::string_view cronString, engine::UtcTime dateTime) {
  std::string reason;
  const std::optional<engine::CronExpression> expression = engine::CronExpression::Parse(cronString, &reason);
  // Passes on the parser's reason.
  if (!expression) throw engine::Argument(reason, "cronString");
  return expression->NextAfter(dateTime);
}

}  // namespace core
