/*
 * Checks times and durations, which count ticks of 100 ns, at the limits of their ranges. Sums
 * stop at the smallest and largest values instead of overflowing, each day of the years 1 to 9999
 * is converted both ways, and texts must read back unchanged.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "engine/base/Error.h"
#include "engine/base/Time.h"

namespace engine {

TEST(UtcTime, SumsStayBetweenTheSentinels) {
  EXPECT_EQ(UtcTime::Min() - 1.0, UtcTime::Min());
  EXPECT_EQ(UtcTime::Max() + Duration::Max(), UtcTime::Max());
  EXPECT_EQ(UtcTime::Min() + (UtcTime::Max() - UtcTime::Min()), UtcTime::Max());
  EXPECT_EQ(Duration::Min() - Duration::FromTicks(1), Duration::Min());
  EXPECT_EQ(-Duration::Min(), Duration::Max());
  EXPECT_EQ(Duration::FromSeconds(1e300), Duration::Max());
  EXPECT_EQ(Duration::FromSeconds(NAN), Duration());
  // These are 10'000'000.5 ticks: the half tick is rounded up, not cut off.
  EXPECT_EQ(Duration::FromSeconds(1.00000005).Ticks(), 10'000'001);
}

TEST(CalendarTime, KnowsEveryDay) {
  int64_t days = 0;
  for (int year = 1; year <= 9999; ++year)
    for (int month = 1; month <= 12; ++month)
      for (int day = 1; day <= CalendarTime::DaysInMonth(year, month); ++day, ++days) {
        // Days are counted independently of the calendar code, so a wrong leap year would shift
        // each later date and be noticed.
        const int64_t ticks = days * 864'000'000'000;
        const CalendarTime c = CalendarTime::From(ticks);
        ASSERT_TRUE(c.year == year && c.month == month && c.day == day) << year << '-' << month << '-' << day;
        ASSERT_EQ(c.ToTicks(), ticks);
      }
  // After the loops, days is the total number of days, and the last valid tick lies one before the
  // day that would follow.
  EXPECT_EQ(days * 864'000'000'000 - 1, UtcTime::kMaxTicks);
  EXPECT_EQ(UtcTime::FromDate(1970, 1, 1).Ticks(), UtcTime::kUnixEpochTicks);
  EXPECT_EQ(CalendarTime::From(UtcTime::FromDate(2026, 12, 22).Ticks()).dayOfWeek, 2);
  EXPECT_THROW(UtcTime::FromDate(2026, 2, 29), Error);
}

TEST(UtcTime, TextsReadBack) {
  for (const char* text : {"0001-01-01T00:00:00Z", "1969-12-31T23:59:59.5Z", "2026-12-22T17:40:37.1234567Z",
                           "9999-12-31T23:59:59.9999999Z"})
    EXPECT_EQ(UtcTime::Parse(text).value().ToString(), text);
  // 01:30 minus 5:30 falls on the day before.
  EXPECT_EQ(UtcTime::Parse("2026-12-22T01:30:00+05:30").value().ToString(), "2026-12-21T20:00:00Z");
  EXPECT_EQ(UtcTime::Parse("2026-12-22").value(), UtcTime::FromDate(2026, 12, 22));
  EXPECT_EQ(LocalTime::Parse("2026-12-22T01:30:00-03:30").value().ToString(), "2026-12-22T01:30:00-03:30");
  for (const char* text :
       {"", "2026-12-22T", "2026-13-01", "2026-02-29", "2026-12-22T24:00:00Z", "2026-12-22T10:00:00Zx"})
    EXPECT_FALSE(UtcTime::Parse(text)) << text;
}

TEST(Duration, TextsReadBack) {
  for (const char* text : {"00:00:00", "-00:00:01.5000000", "3.04:05:06", "-10675199.02:48:05.4775808"})
    EXPECT_EQ(Duration::Parse(text).value().ToString(), text);
  // Hours must stay below 24 when days have their own place. The positive limit ends in 5807, so
  // 5808 is one tick too many, though it fits with a minus sign.
  for (const char* text : {"", "5", "24:00:00", "10675199.02:48:05.4775808", "99999999.00:00:00"})
    EXPECT_FALSE(Duration::Parse(text)) << text;
}

}  // namespace engine
