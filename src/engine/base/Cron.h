#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace engine {

// A repeating moment in UTC, to the minute: "minute hour day-of-month month day-of-week". Fields take *, lists, ranges,
// steps and English three-letter names; Sunday is 0 or 7. When both day fields are restricted, a day that matches one
// of them is enough.
class CronExpression {
 public:
  // None for a bad expression; `error` then says what is wrong.
  static std::optional<CronExpression> Parse(std::string_view text, std::string* error = nullptr);

  // The first moment after t, or the last one at or before t. None when there is none within 8 years.
  std::optional<UtcTime> NextAfter(UtcTime t) const;
  std::optional<UtcTime> LatestAt(UtcTime t) const;

 private:
  bool MatchesDay(const CalendarTime& day) const;
  std::optional<UtcTime> Search(int64_t minute, int direction) const;

  // One bit for each value that matches.
  uint64_t _minutes = 0, _hours = 0, _days = 0, _months = 0, _weekdays = 0;
};

}  // namespace engine
