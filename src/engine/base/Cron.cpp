/*
 * Turns a cron expression into five bit masks and looks for minutes whose bits are set in them.
 * Parse splits the text at blanks, and each field passes through ParseField, ParseElement and
 * ParseValue, where a null result rejects the whole expression. NextAfter and LatestAt both use
 * Search, which walks forwards or backwards from a starting minute and asks MatchesDay about each
 * day.
 */
#include "engine/base/Cron.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr int64_t kMinute = 60 * Duration::kTicksPerSecond;
constexpr int kMinutesPerDay = 24 * 60;

struct Field {
  std::string_view name;
  int first, last;
  std::string_view names;  // of the values, three letters each, from the first value on
};

// In the order of the masks in Parse. The day of week goes up to 7 so that both numbers of Sunday
// can be read.
constexpr Field kFields[] = {
    {"minute", 0, 59, ""},
    {"hour", 0, 23, ""},
    {"day of month", 1, 31, ""},
    {"month", 1, 12, "JANFEBMARAPRMAYJUNJULAUGSEPOCTNOVDEC"},
    {"day of week", 0, 7, "SUNMONTUEWEDTHUFRISAT"},
};

// Sets the bits from first to last, both included: Bits(1, 3) is 15 & ~1 = 14.
constexpr uint64_t Bits(int first, int last) {
  return ((uint64_t{2} << last) - 1) & ~((uint64_t{1} << first) - 1);
}

// Returns the text before the first separator, and leaves the text after it: null when there is no separator.
std::string_view TakeUntil(std::optional<std::string_view>& text, char separator) {
  const std::string_view all = *text;
  const size_t at = all.find(separator);
  text = at == all.npos ? std::nullopt : std::optional(all.substr(at + 1));
  return all.substr(0, at);
}

std::optional<int> ParseValue(std::string_view text, const Field& field) {
  // The position has to be a multiple of 3, or "ANF" would be found inside "JANFEB". "MAR" is at
  // 6, which gives 1 + 6 / 3 = 3.
  if (text.size() == 3)
    if (const size_t at = field.names.find(ToUpperInvariant(text)); at != field.names.npos && at % 3 == 0)
      return field.first + static_cast<int>(at / 3);
  if (text.empty() || text.find_first_not_of("0123456789") != text.npos) return std::nullopt;
  const auto value = ParseInt32(text);
  return value && *value >= field.first && *value <= field.last ? value : std::nullopt;
}

// Parses one element of a list: "*", "5" or "1-5", each with an optional "/step". Returns a bit for each value.
std::optional<uint64_t> ParseElement(std::string_view text, const Field& field) {
  // For "1-30/5", the first call leaves "5" in step, and the second splits "1-30" into begin "1"
  // and end "30". A part that is absent becomes null, which differs from an empty one: "5/" is an
  // error.
  std::optional<std::string_view> step = text;
  std::optional<std::string_view> end = TakeUntil(step, '/');
  const std::string_view begin = TakeUntil(end, '-');

  std::optional<int> first = field.first, last = field.last;
  if (begin != "*") {
    first = ParseValue(begin, field);
    // A single value with a step runs to the end of the field: "5/15" as minutes gives 5, 20, 35
    // and 50.
    last = end ? ParseValue(*end, field) : step ? field.last : first;
    if (end && last == 0 && field.last == 7) last = 7;  // Sunday may end a range: FRI-SUN
  } else if (end) {
    return std::nullopt;
  }
  // Ranges don't wrap around, so "22-2" is invalid as hours.
  if (!first || !last || *first > *last) return std::nullopt;

  int width = 1;
  if (step) {
    const auto parsed = ParseInt32(*step);
    if (!parsed || *parsed < 1) return std::nullopt;
    // A step of 60 already leaves just the first value in any field, so the cap changes no result
    // and keeps the addition below from overflowing.
    width = std::min(*parsed, 60);
  }
  uint64_t bits = 0;
  for (int value = *first; value <= *last; value += width) bits |= uint64_t{1} << value;
  return bits;
}

std::optional<uint64_t> ParseField(std::string_view text, const Field& field) {
  uint64_t bits = 0;
  // TakeUntil sets rest to null after the last element. After a trailing comma rest is empty
  // instead, and the empty element fails.
  for (std::optional<std::string_view> rest = text; rest;) {
    const auto element = ParseElement(TakeUntil(rest, ','), field);
    if (!element) return std::nullopt;
    bits |= *element;
  }
  return bits;
}

}  // namespace

std::optional<CronExpression> CronExpression::Parse(std::string_view text, std::string* error) {
  const auto fail = [error](std::string_view what) {
    if (error) *error = what;
    return std::nullopt;
  };
  CronExpression cron;
  uint64_t* const masks[] = {&cron._minutes, &cron._hours, &cron._days, &cron._months, &cron._weekdays};
  std::string_view rest = TrimBlanks(text);
  for (size_t i = 0; i < std::size(kFields); ++i) {
    if (rest.empty()) return fail("A cron expression has 5 fields.");
    const std::string_view field = rest.substr(0, rest.find_first_of(" \t"));
    const auto mask = ParseField(field, kFields[i]);
    if (!mask) return fail("Bad " + std::string(kFields[i].name) + " '" + std::string(field) + "'.");
    *masks[i] = *mask;
    rest = TrimBlanks(rest.substr(field.size()));
  }
  if (!rest.empty()) return fail("A cron expression has 5 fields.");
  // Moves Sunday from bit 7 to bit 0, then drops bit 7. This way "1-7" equals Bits(0, 6), which
  // MatchesDay takes for unrestricted.
  if (cron._weekdays >> 7) cron._weekdays |= 1;
  cron._weekdays &= Bits(0, 6);
  return cron;
}

std::optional<UtcTime> CronExpression::NextAfter(UtcTime t) const {
  // Starts one minute later, so that a t of exactly 10:30 yields 10:31 at the earliest.
  return Search(t.Ticks() / kMinute + 1, 1);
}

std::optional<UtcTime> CronExpression::LatestAt(UtcTime t) const {
  return Search(t.Ticks() / kMinute, -1);
}

bool CronExpression::MatchesDay(const CalendarTime& day) const {
  // An unrestricted field has all its bits set, so the "and" below leaves the decision to the
  // other one. With "0 0 13 * FRI" both are restricted, and each 13th matches as well as each
  // Friday.
  const bool isDay = _days >> day.day & 1, isWeekday = _weekdays >> day.dayOfWeek & 1;
  const bool areBothRestricted = _days != Bits(1, 31) && _weekdays != Bits(0, 6);
  return (_months >> day.month & 1) && (areBothRestricted ? isDay || isWeekday : isDay && isWeekday);
}

// Returns the nearest time that matches, beginning with the given minute, which is counted from the year 1. Goes from
// day to day, and through the minutes of days that match.
std::optional<UtcTime> CronExpression::Search(int64_t minute, int direction) const {
  // February 29 can be eight years away, as from 1896 to 1904, because 1900 was no leap year.
  constexpr int kMostDays = 8 * 366;
  int64_t day = minute / kMinutesPerDay;
  int ofDay = static_cast<int>(minute % kMinutesPerDay);
  // The given minute applies to the first day; further days start at their first minute, or at
  // their last when going back.
  for (int i = 0; i <= kMostDays; ++i, day += direction, ofDay = direction > 0 ? 0 : kMinutesPerDay - 1) {
    const int64_t ticks = day * kMinutesPerDay * kMinute;
    if (ticks < 0 || ticks > UtcTime::kMaxTicks) return std::nullopt;
    if (!MatchesDay(CalendarTime::From(ticks))) continue;
    for (; ofDay >= 0 && ofDay < kMinutesPerDay; ofDay += direction)
      if ((_hours >> (ofDay / 60) & 1) && (_minutes >> (ofDay % 60) & 1))
        return UtcTime::FromTicks(ticks + ofDay * kMinute);
  }
  return std::nullopt;
}

}  // namespace engine
