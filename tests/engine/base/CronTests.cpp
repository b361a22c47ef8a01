/*
 * Tests the search for the times that a cron expression names, forwards and backwards, and the
 * refusal of malformed expressions. NextAfter() looks strictly after the given time, while
 * LatestAt() may return that time itself.
 */
#include <gtest/gtest.h>

#include "engine/base/Cron.h"

namespace engine {

TEST(CronExpression, FindsTheNextAndTheLatestTime) {
  struct Case {
    const char *cron, *at, *next, *latest;
  };
  // The first case starts on a matching Monday, so it is the latest time but not the next. 9-17/4
  // means the hours 9, 13 and 17. When both the day of the month and the weekday are limited,
  // either is enough: "1 * FRI-SUN" finds Friday the 25th. 7 is Sunday.
  const Case cases[] = {
      {"0 0 * * 1", "2026-12-21T00:00:00Z", "2026-12-28T00:00:00Z", "2026-12-21T00:00:00Z"},
      {"*/20 9-17/4 * * *", "2026-12-22T13:40:00.5Z", "2026-12-22T17:00:00Z", "2026-12-22T13:40:00Z"},
      {"30 12 29 feb *", "2026-12-22T00:00:00Z", "2028-02-29T12:30:00Z", "2024-02-29T12:30:00Z"},
      {"0 0 1 * FRI-SUN", "2026-12-22T00:00:00Z", "2026-12-25T00:00:00Z", "2026-12-20T00:00:00Z"},
      {"0 0 1 * 7", "2026-12-28T00:00:00Z", "2027-01-01T00:00:00Z", "2026-12-27T00:00:00Z"},
      {" 5,10  0 13 * * ", "2026-12-13T00:07:00Z", "2026-12-13T00:10:00Z", "2026-12-13T00:05:00Z"},
      {"59 23 31 12 *", "9999-12-31T23:58:00Z", "9999-12-31T23:59:00Z", "9998-12-31T23:59:00Z"},
  };
  for (const Case& c : cases) {
    const CronExpression cron = CronExpression::Parse(c.cron).value();
    const UtcTime at = UtcTime::Parse(c.at).value();
    EXPECT_EQ(cron.NextAfter(at).value().ToString(), c.next) << c.cron;
    EXPECT_EQ(cron.LatestAt(at).value().ToString(), c.latest) << c.cron;
  }
  // February never has 30 days, so the search must give up and return nothing.
  const CronExpression never = CronExpression::Parse("0 0 30 2 *").value();
  EXPECT_FALSE(never.NextAfter(UtcTime::FromDate(2026, 1, 1)));
  EXPECT_FALSE(never.LatestAt(UtcTime::FromDate(2, 1, 1)));
  EXPECT_FALSE(CronExpression::Parse("* * * * *").value().NextAfter(UtcTime::Max()));
}

TEST(CronExpression, RefusesBadExpressionsWithAReason) {
  std::string error;
  // The reason names the field and the part that doesn't fit, as hours end at 23.
  EXPECT_FALSE(CronExpression::Parse("0 24 * * *", &error));
  EXPECT_EQ(error, "Bad hour '24'.");
  for (const char* bad : {"", "* * * *", "* * * * * *", "60 * * * *", "5-1 * * * *", "*/0 * * * *", "1,,2 * * * *",
                          "*-5 * * * *", "* * 0 * *", "* * * ANF *", "* * * * 8", "+1 * * * *", "1/ * * * *"})
    EXPECT_FALSE(CronExpression::Parse(bad, &error)) << bad;
}

}  // namespace engine
