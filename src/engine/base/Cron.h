#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace engine {

// A repeating time in UTC, in minutes: "minute hour day-of-month month day-of-week". Fields accept *, lists, ranges,
// steps and English three-letter names; Sunday is 0 or 7. When both day fields are restricted, a day only has to match
// one of them.
class CronExpression {
 public:
  // Nothing for an invalid expression; `error` then has the reason.
  static std::optional<CronExpression> Parse(std::string_view text, std::string* error = nullptr);

  // The first matching time after t, and the last one at or before t. Nothing when there is none within 8 years.
  std::optional<UtcTime> NextAfter(UtcTime t) const;
  std::optional<UtcTime> LatestAt(UtcTime t) const;

 private:
  bool MatchesDay(const CalendarTime& day) const;
  std::optional<UtcTime> Search(int64_t minute, int direction) const;

  // Bit masks of the matching values.
  uint64_t _minutes = 0, _hours = 0, _days = 0, _months = 0, _weekdays = 0;
};

}  // namespace engine
