#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Cron.h"
#include "engine/base/Time.h"

namespace core {

// A repeated period of time, such as the visit of a trader. A cron expression defines the start times. The owner stores
// the last start time, and makes a new object for the next one.
class CronScheduler {
 public:
  // Logs an invalid expression: then InTime is always false, and there are no start times.
  CronScheduler(std::string_view cronExpression, engine::UtcTime lastStartTime, engine::Duration duration);

  // Whether the time is within the current period. Includes the start, but not the end.
  bool InTime(engine::UtcTime now) const;
  engine::UtcTime GetEndTime() const { return _lastStartTime + _duration; }
  // The first start time whose period may still be running at the last start time.
  std::optional<engine::UtcTime> GetFirstStartTime() const;
  std::optional<engine::UtcTime> GetNextStartTime() const;

 private:
  std::optional<engine::UtcTime> NextAfter(engine::UtcTime time) const;

  const std::optional<engine::CronExpression> _cronExpression;
  const engine::UtcTime _lastStartTime;
  const engine::Duration _duration;
};

namespace CronUtils {

// The first matching time after `dateTime`, if there is one. Throws for an invalid expression.
std::optional<engine::UtcTime> GetNextOccurrence(std::string_view cronString, engine::UtcTime dateTime);

}  // namespace CronUtils
}  // namespace core
