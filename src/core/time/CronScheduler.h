#pragma once

#include <optional>
#include <string_view>

#include "engine/base/Cron.h"
#include "engine/base/Time.h"

namespace core {

// A window that opens again and again, such as the visit of a trader: a cron expression tells the starts. The owner
// keeps the last start, and makes a new object for the next.
class CronScheduler {
 public:
  // An expression that can't be read is logged: the window is never open then, and has no starts.
  CronScheduler(std::string_view cronExpression, engine::UtcTime lastStartTime, engine::Duration duration);

  // From the last start on, the end excluded.
  bool InTime(engine::UtcTime now) const;
  engine::UtcTime GetEndTime() const { return _lastStartTime + _duration; }
  // The first start whose window may still be open at the last start.
  std::optional<engine::UtcTime> GetFirstStartTime() const;
  std::optional<engine::UtcTime> GetNextStartTime() const;

 private:
  std::optional<engine::UtcTime> NextAfter(engine::UtcTime time) const;

  const std::optional<engine::CronExpression> _cronExpression;
  const engine::UtcTime _lastStartTime;
  const engine::Duration _duration;
};

namespace CronUtils {

// The first moment after that time, if there is one. Throws for a bad expression.
std::optional<engine::UtcTime> GetNextOccurrence(std::string_view cronString, engine::UtcTime dateTime);

}  // namespace CronUtils
}  // namespace core
